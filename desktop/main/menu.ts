/*
 * Builds the application menu, which differs by platform: Windows gets none, the others get the
 * template below. The About item opens nothing itself but sends an event to a page, which is to
 * show the dialog.
 */
import { app, BrowserWindow, Menu, type MenuItemConstructorOptions } from 'electron';
import { sendEvent } from '../pages/ipc';
import { isDevelopment } from '../utils/environment';
import { historyEntries } from './edit-menu';
import { getLoginWindow, getMainWindow } from './session-windows';

/**
 * On macOS the Edit items are what makes Cmd+C and Cmd+V work in the pages. On Windows, Chromium
 * handles these keys without a menu.
 */
export function setupApplicationMenu(): void {
  // Returning early leaves Electron's default menu in place, with its items for reloading and the
  // developer tools.
  if (isDevelopment) return;
  Menu.setApplicationMenu(
    process.platform === 'win32' ? null : Menu.buildFromTemplate(menuTemplate(showAbout)),
  );
}

function showAbout(): void {
  // The login window serves only when there is no main window. With neither, as on macOS after the
  // last window was closed, the click just logs a warning.
  const window = getMainWindow() ?? getLoginWindow();
  if (window) sendEvent(window, 'app:show-about');
  else console.warn('No window can show the About dialog');
}

const separator: MenuItemConstructorOptions = { type: 'separator' };

/** No item reloads a page, as that would lose what the page holds in memory. */
const menuTemplate = (showAbout: () => void): MenuItemConstructorOptions[] => [
  {
    label: app.name,
    submenu: [
      { label: `About ${app.name}`, click: showAbout },
      separator,
      { role: 'services' },
      separator,
      { role: 'hide' },
      { role: 'hideOthers' },
      { role: 'unhide' },
      separator,
      { role: 'quit' },
    ],
  },
  {
    label: 'Edit',
    submenu: [
      ...historyEntries(() => BrowserWindow.getFocusedWindow()?.webContents),
      separator,
      { role: 'cut' },
      { role: 'copy' },
      { role: 'paste' },
      { role: 'selectAll' },
    ],
  },
  {
    label: 'View',
    submenu: [
      { role: 'resetZoom' },
      { role: 'zoomIn' },
      { role: 'zoomOut' },
      separator,
      { role: 'togglefullscreen' },
    ],
  },
  {
    // macOS adds the list of open windows to the menu with this role.
    role: 'window',
    label: 'Window',
    submenu: [{ role: 'minimize' }, { role: 'zoom' }, separator, { role: 'front' }, separator],
  },
];
