/** Unread counts on the application's icon. */
import { app, BrowserWindow, nativeImage, type WebContents } from 'electron';
import { firstWindow } from '../pages/windows';

function badgeText(count: unknown): string {
  if (typeof count !== 'number' || !(count >= 1)) return '';
  return count > 9 ? '9+' : String(count);
}

/** Shows the unread messages on the macOS dock, or on the taskbar button of the page's window on Windows. */
export async function setUnreadBadge(count: unknown, page: WebContents): Promise<void> {
  const text = badgeText(count);
  if (process.platform === 'darwin') app.dock?.setBadge(text);
  if (process.platform !== 'win32') return;
  // Also for no badge, so that an earlier, slower drawing cannot replace a later one.
  const picture: string = await page.executeJavaScript(drawBadge(text));
  const overlay = picture ? nativeImage.createFromDataURL(picture) : null;
  BrowserWindow.fromWebContents(page)?.setOverlayIcon(overlay, overlay ? `${count} unread messages` : '');
}

/** Windows wants a picture, so the page draws one. */
const drawBadge = (text: string): string => `(() => {
  if (!${JSON.stringify(text)}) return '';
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = 32;
  const pen = canvas.getContext('2d');
  pen.scale(2, 2);
  pen.fillStyle = '#e5484d';
  pen.arc(8, 8, 8, 0, 2 * Math.PI);
  pen.fill();
  pen.fillStyle = '#fff';
  pen.font = 'bold 10px "Inter Variable", sans-serif';
  pen.textAlign = 'center';
  pen.fillText(${JSON.stringify(text)}, 8, 12);
  return canvas.toDataURL();
})()`;

/** Sets the launcher's number; on Windows the taskbar button flashes instead. */
export function setAttentionBadge(count: number): void {
  if (process.platform !== 'win32') {
    app.setBadgeCount(count);
    return;
  }
  const window = firstWindow();
  window?.flashFrame(count > 0);
  if (count > 0) window?.setProgressBar(Math.min(count / 10, 1), { mode: 'indeterminate' });
  else window?.setProgressBar(-1);
}
