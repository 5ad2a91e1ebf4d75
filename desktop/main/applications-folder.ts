import { existsSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { app, dialog } from 'electron';
import { isTrial } from '../utils/environment';

/**
 * macOS runs an application from a disk image or the downloads folder where nothing can replace it, so it would never be
 * updated. Offers once to move it, and returns whether it has moved: it then starts again by itself.
 */
export async function offerToMove(): Promise<boolean> {
  if (process.platform !== 'darwin' || !app.isPackaged || isTrial() || app.isInApplicationsFolder())
    return false;
  const offered = join(app.getPath('userData'), '.move-offered');
  if (existsSync(offered)) return false;
  const { response } = await dialog.showMessageBox({
    type: 'question',
    message: 'Move Rivive to the Applications folder?',
    detail: 'Updates reach it only there.',
    buttons: ['Move to Applications', 'Not Now'],
    defaultId: 0,
    cancelId: 1,
  });
  try {
    writeFileSync(offered, '');
    return response === 0 && app.moveToApplicationsFolder();
  } catch (error) {
    console.error('The application was not moved:', error);
    return false;
  }
}
