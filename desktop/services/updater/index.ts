/*
 * Builds the update service on the first request and connects it to Electron, the windows and the
 * platform's updater. Its log and flag file lie in the user data folder.
 */
import { join } from 'node:path';
import { app } from 'electron';
import { closeIfAllowed } from '../../pages/close-guard';
import { sendEvent } from '../../pages/ipc';
import { firstWindow } from '../../pages/windows';
import { AutoUpdaterService, type Dependencies } from './AutoUpdaterService';
import { loadPlatformUpdater } from './platform-updater';
import { openUpdateLog } from './update-log';

let service: AutoUpdaterService | undefined;

export function getAutoUpdater(): AutoUpdaterService {
  // There must be one instance: its constructor removes the flag file, so a second would not know
  // of the update.
  service ??= createService();
  return service;
}

function createService(): AutoUpdaterService {
  const folder = app.getPath('userData');
  const log = openUpdateLog(join(folder, 'updates.log'));
  return new AutoUpdaterService({
    version: app.getVersion(),
    flagFile: join(folder, '.just-updated'),
    log,
    loadUpdater: () => loadPlatformUpdater(log),
    firstWindow,
    sendEvent: sendEvent as Dependencies['sendEvent'],
    closeIfAllowed,
    quit: () => app.quit(),
  });
}
