/** What `import … from 'electron'` gives the desktop process on a machine without Electron's binary. */
import { dirname, join } from 'node:path';
import { version } from 'electron/package.json';
import { app } from './app';
import { offerControl } from './control';
import { clickMenuItem } from './menu';
import { actOnNotification } from './notification';
import { powerMonitor, setIdleTime } from './power-monitor';
import { callsOf, choose, record } from './records';
import { strictEmitter } from './strict-emitter';
import { strict } from './strict-object';

export { app } from './app';
export { BrowserWindow } from './browser-window';
export { ClipboardItem, clipboard } from './clipboard';
export { dialog } from './dialog';
export { ipcMain } from './ipc-main';
export { Menu } from './menu';
export { nativeImage } from './native-image';
export { net } from './net';
export { Notification } from './notification';
export { powerMonitor } from './power-monitor';
export { protocol } from './protocol';
export { screen } from './screen';
export { session } from './session';
export { utilityProcess } from './utility-process';

/**
 * Both members only record their argument; nothing is opened outside the application.
 */
export const shell = strict('shell', {
  openExternal: async (url: string) => record('shell.openExternal', url),
  showItemInFolder: (path: string) => record('shell.showItemInFolder', path),
});

/** The updater emits `before-quit-for-update` on it. */
export const autoUpdater = new (strictEmitter('autoUpdater'))();

// Used on macOS only.
export const desktopCapturer = strict('desktopCapturer', {});
export const powerSaveBlocker = strict('powerSaveBlocker', {});
export const systemPreferences = strict('systemPreferences', {});

// Electron sets this when an application is started by passing its path to the program. Defined
// this way, it cannot be reassigned.
Object.defineProperty(process, 'defaultApp', { value: true });
// For a program at `/opt/bin/node` this gives `/opt/bin/resources`.
Object.defineProperty(process, 'resourcesPath', { value: join(dirname(process.execPath), 'resources') });
// Code that detects Electron by `process.versions.electron` finds it here.
Object.defineProperty(process.versions, 'electron', { value: version, enumerable: true });

// As in Electron, an unhandled rejection does not end the application.
process.on('unhandledRejection', (error) => console.error('Unhandled rejection:', error));
// A handler replaces Node's default of ending at once, so these signals go through `app.exit` too.
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => app.exit());

// `process.send` exists only if the shell was started with an `ipc` channel. When the other end
// goes away, the shell exits instead of staying behind.
if (process.send) {
  process.on('disconnect', () => app.exit());
  offerControl({
    calls: async (member) => callsOf(member),
    choose: async (choices) => choose(choices),
    // This and `clickMenuItem` throw while their target does not exist, which makes `offerControl`
    // try again every 20 ms until its 30 seconds are over.
    actOnNotification: async (title, act) => actOnNotification(title, act),
    clickMenuItem: async (name) => clickMenuItem(name),
    power: async (event) => void powerMonitor.emit(event),
    setIdleTime: async (seconds) => setIdleTime(seconds),
    // Listeners get an empty object as the event, so it has no methods such as `preventDefault`.
    call: async (event) => void app.emit(event, {}),
  });
}
