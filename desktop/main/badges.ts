/** Unread counts on the application's icon, of which every system has its own kind. */
import { app, BrowserWindow, nativeImage, type WebContents } from 'electron';
import { firstWindow } from '../pages/windows';

export function badgeText(count: unknown): string {
  if (typeof count !== 'number' || !(count >= 1)) return '';
  return count > 9 ? '9+' : String(count);
}

/** The count of unread messages: on the dock of macOS, or on the taskbar button of the page's own window on Windows. */
export async function setUnreadBadge(count: unknown, page: WebContents): Promise<void> {
  const text = badgeText(count);
  if (process.platform === 'darwin') app.dock?.setBadge(text);
  if (process.platform !== 'win32') return;
  // The page is asked for an empty badge as well: so the badges come in the order of the counts.
  const picture: string = await page.executeJavaScript(drawBadge(text));
  const overlay = picture ? nativeImage.createFromDataURL(picture) : null;
  BrowserWindow.fromWebContents(page)?.setOverlayIcon(overlay, overlay ? `${count} unread messages` : '');
}

/** Windows takes a picture for a badge, and a page knows how to draw letters. */
export const drawBadge = (text: string): string => `(() => {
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

/** The launcher's own number, or on Windows a taskbar button that calls for attention. */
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
