import { BrowserWindow, dialog, screen } from 'electron';

const [width, height] = [600, 400];

/** Holds the employee up with a message until they press its one button, and answers whether they did. */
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

/** The window that the box belongs to. It is never shown, and is none of the windows that pages and events know. */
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
