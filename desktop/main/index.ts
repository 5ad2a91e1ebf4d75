/*
 * Starts the main process: it settles the name, the data folder and the Windows id, then the
 * single run and the Chromium switches, and last the handlers for the pages' requests. Chromium
 * reads the switches as it starts, so they have to be set before Electron is ready.
 */
import { mkdirSync } from 'node:fs';
import { resolve } from 'node:path';
import { app } from 'electron';
import { registerScheme } from '../pages/scheme';
import { setupCallHandlers } from './calls';
import { setupClipboardHandlers } from './clipboard';
import { setupAppHandlers } from './device-info';
import { setupBadgeHandlers } from './notifications';
import { setupChatWindowHandler } from './other-windows';
import { setupQuitting } from './quit';
import { runOnlyOnce } from './run-only-once';
import { start } from './start';
import { setupUpdateHandlers } from './updates';

app.setName('Rivive');
// A relative folder is resolved against the working directory, and an existing one is no error.
// This comes before runOnlyOnce because Electron keeps the single-instance lock per data folder.
if (process.env.RIVIVE_USER_DATA) {
  const folder = resolve(process.env.RIVIVE_USER_DATA);
  mkdirSync(folder, { recursive: true });
  app.setPath('userData', folder);
}
if (process.platform === 'win32') {
  // With its first notification, Electron has the Start menu's entry of this name start the running program.
  if (!app.isPackaged) app.setName('Rivive Development');
  app.setAppUserModelId(app.isPackaged ? 'com.rivive.app' : 'com.rivive.development');
}
runOnlyOnce();
registerScheme();

// Hidden pages still ring, remind and count the work time.
app.commandLine.appendSwitch('disable-renderer-backgrounding');
app.commandLine.appendSwitch('disable-background-timer-throttling');
app.commandLine.appendSwitch('enable-gpu-rasterization');
app.commandLine.appendSwitch('enable-zero-copy');
app.commandLine.appendSwitch('enable-features', 'SharedArrayBuffer');

// start runs in a later turn, so the handlers below are registered before it opens anything.
void app.whenReady().then(start);
setupQuitting();

setupAppHandlers();
setupBadgeHandlers();
setupCallHandlers();
setupUpdateHandlers();
setupChatWindowHandler();
setupClipboardHandlers();
