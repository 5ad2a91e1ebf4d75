import { app } from 'electron';
import { args, flag } from '../pages/checks';
import { onRequest } from '../pages/ipc';
import { isDevelopment } from '../utils/environment';

export function setupAutoLaunchHandlers(): void {
  onRequest(
    'app:getAutoLaunchStatus',
    args(),
    () => {
      const { openAtLogin, executableWillLaunchAtLogin } = app.getLoginItemSettings();
      // On Windows a login item with a custom name shows only in the second field.
      return { enabled: openAtLogin || executableWillLaunchAtLogin === true };
    },
    'Failed to get auto-launch status:',
  );
  onRequest(
    'app:setAutoLaunch',
    args(flag),
    ([enabled]) => {
      setOpenAtLogin(enabled);
      return { enabled };
    },
    'Failed to set auto-launch:',
  );
  console.log('✅ IPC handlers registered for auto-launch settings');
}

export function setOpenAtLogin(openAtLogin: boolean): void {
  // From its sources the program is Electron itself, which would start without the application.
  if (isDevelopment || process.defaultApp) return;
  app.setLoginItemSettings({ openAtLogin, name: 'Rivive', path: process.execPath });
  console.log(`✅ Auto-launch ${openAtLogin ? 'enabled' : 'disabled'}`);
}
