/*
 * Lets pages copy pictures and open native context menus. The three copy requests pass their data
 * to the image clipboard service, one for each form a picture comes in. The menu requests bring
 * their own failure answer, menuFailure, and the image menu copies by the same service when its
 * copy item is chosen.
 */
import { BrowserWindow, Menu, type MenuItemConstructorOptions } from 'electron';
import type { Failure, ImageMenuRequest } from '../../bridge';
import { anything, args, record, text } from '../pages/checks';
import { onPlainRequest, onRequest } from '../pages/ipc';
import { copyBytes, copyDataUrl, copyFromAddress } from '../services/image-clipboard';

export function setupClipboardHandlers(): void {
  onRequest(
    'clipboard:writeImage',
    anything<[string]>,
    ([dataUrl]) => copyDataUrl(dataUrl),
    '❌ Failed to copy image to clipboard:',
  );
  onRequest(
    'clipboard:writeImageFromUrl',
    args(text),
    ([url]) => copyFromAddress(url),
    '❌ [CLIPBOARD-URL] Error:',
  );
  onRequest(
    'clipboard:writeImageBuffer',
    anything<[Uint8Array]>,
    ([image]) => copyBytes(image),
    '❌ [CLIPBOARD-BUFFER] Copy image from buffer error:',
  );
  onPlainRequest(
    'contextMenu:showImageMenu',
    args(record<ImageMenuRequest>),
    async ([menu]) => ({ success: true, action: await chooseFromImageMenu(menu) }),
    (error, [menu]) => menuFailure('❌ Failed to show image context menu:', error, menu),
  );
  onPlainRequest(
    'contextMenu:showInputMenu',
    args(record<{ hasSelection: boolean }>),
    ([{ hasSelection }]) => {
      // Without a focused window no menu opens, yet the answer is a success. It does not wait for
      // the menu to close, as the roles do the work.
      const window = BrowserWindow.getFocusedWindow();
      if (window) Menu.buildFromTemplate(inputMenu(hasSelection)).popup({ window });
      return { success: true };
    },
    (error, [menu]) => menuFailure('❌ Failed to show context menu:', error, menu),
  );
}

/** A request without its menu record is rejected. */
function menuFailure(logLine: string, error: Error, menu: unknown): Failure {
  if (!record(menu)) throw error;
  console.error(logLine, error);
  return { success: false, error: error.message };
}

/** Returns the action of the chosen item, or null. */
async function chooseFromImageMenu({ items, imageUrl }: ImageMenuRequest): Promise<string | null> {
  let chosen: string | null = null;
  const choose = (action: string) => {
    chosen = action;
    // The copying is not awaited: the page gets the action without learning whether the copy
    // succeeded.
    if (action === 'copy-image') void copyFromMenu(imageUrl);
  };
  const menu = Menu.buildFromTemplate(
    items.map(({ label, action }) => ({ label, click: () => choose(action) })),
  );
  const window = BrowserWindow.getFocusedWindow();
  // Waits until the menu has closed. Closing it without a choice leaves null, and so does having
  // no focused window, where no menu opens.
  if (window) await new Promise<void>((closed) => menu.popup({ window, callback: closed }));
  return chosen;
}

/**
 * Handles its own failure, because no caller waits for it and the rejection would go unhandled.
 */
const copyFromMenu = (imageUrl: string) =>
  copyFromAddress(imageUrl).then(
    () => console.log('✅ [CONTEXT-MENU] Image copied to clipboard'),
    (error) => console.error('❌ [CONTEXT-MENU] Failed to copy:', error),
  );

const inputMenu = (hasSelection: boolean): MenuItemConstructorOptions[] =>
  hasSelection
    ? [{ role: 'cut' }, { role: 'copy' }, { role: 'paste' }, { type: 'separator' }, { role: 'selectAll' }]
    : [{ role: 'paste' }];
