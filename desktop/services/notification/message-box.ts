/*
 * Asks through the system's message box, with a hidden window as its parent. The window lives only
 * as long as the call: it is closed in `finally`, so a failing box leaves none behind.
 */
import { BrowserWindow, dialog, screen } from 'electron';

/**
 * Size of the hidden parent, used to centre it: on a display of 1920 by 1080 at the origin it sits
 * at 660, 340.
 */
const [width, height] = [600, 400];

/** Shows a message with an OK button, and returns whether that was pressed. */
export async function showMessageBox(title: string, message: string, type: string): Promise<boolean> {
  const host = openHost();
  try {
    const { response } = await dialog.showMessageBox(host, {
      type: type === 'warning' || type === 'error' ? type : 'info',
      buttons: ['OK'],
      defaultId: 0,
      title,
      message: title,
      detail: message,
      noLink: true,
      normalizeAccessKeys: true,
    });
    return response === 0;
  } finally {
    if (!host.isDestroyed()) host.close();
  }
}

/** The box's parent window, which is never shown. */
function openHost(): BrowserWindow {
  const { bounds } = screen.getPrimaryDisplay();
  return new BrowserWindow({
    width,
    height,
    x: Math.round(bounds.x + (bounds.width - width) / 2),
    y: Math.round(bounds.y + (bounds.height - height) / 2),
    show: false,
    frame: false,
    transparent: true,
    skipTaskbar: true,
    minimizable: false,
    fullscreenable: false,
    resizable: false,
  });
}
