/*
 * Registers the requests by which pages set badges, show notifications and bring their window
 * forward. The badge handlers can be set up apart from the others, which also bring those for link
 * metadata and transcription. Messages go through showMessage and downloads through showDownload;
 * both end in showNotification, which receives what a click or a button should do.
 */
import { app, BrowserWindow, type NotificationConstructorOptions, shell } from 'electron';
import type { NativeNotificationOptions } from '../../bridge';
import { anything, args, flag, number, record, text } from '../pages/checks';
import { onRequest } from '../pages/ipc';
import { bringForward, firstWindow } from '../pages/windows';
import { mayNotify, showNotification } from '../utils/show-notification';
import { setAttentionBadge, setUnreadBadge } from './badges';
import { setupLinkMetadataHandler } from './link-metadata';
import { showMessage } from './message-notification';
import { setupTranscriptionHandler } from './transcription';

interface Download {
  fileName: string;
  filePath: string;
}

export function setupBadgeHandlers(): void {
  onRequest('app:setBadgeCount', args(number), ([count]) => {
    setAttentionBadge(count);
    return { count };
  });
  // Without a window there is nothing to flash, and the request still succeeds.
  onRequest('app:flashFrame', args(flag), ([on]) => firstWindow()?.flashFrame(on));
}

export function setupNotificationHandlers(): void {
  // Both fields have to be text, so a download without a path is refused before a notification
  // could offer to reveal it.
  const download = (value: unknown): value is Download =>
    record<Download>(value) && text(value.fileName) && text(value.filePath);

  // A count of the wrong type is not refused here but left to setUnreadBadge, for which 'many'
  // clears the badge.
  onRequest('notification:setBadgeCount', anything<[number]>, ([count], page) => setUnreadBadge(count, page));
  onRequest('notification:show', args(record<NativeNotificationOptions>), ([options]) =>
    showMessage(options),
  );
  // For a click on a notification that the page itself has shown.
  onRequest('window:focus', args(), (_, page) =>
    bringForward(BrowserWindow.fromWebContents(page) ?? undefined),
  );
  // app.dock exists only on macOS; elsewhere this does nothing.
  onRequest('notification:clearAll', args(), () => {
    app.dock?.setBadge('');
  });
  onRequest('notification:getPermission', args(), async () => ({ isAllowed: await mayNotify() }));
  onRequest('notification:showDownload', args(download), ([download]) => showDownload(download));
  setupLinkMetadataHandler();
  setupTranscriptionHandler();
}

/**
 * A platform without an entry gets no button, but a click on the notification itself still reveals
 * the file.
 */
const SHOW_FILE: Partial<Record<NodeJS.Platform, string>> = {
  darwin: 'Show in Finder',
  win32: 'Show in Explorer',
};

function showDownload({ fileName, filePath }: Download): void {
  const label = SHOW_FILE[process.platform];
  const actions: NotificationConstructorOptions['actions'] = label ? [{ type: 'button', text: label }] : [];
  const reveal = () => shell.showItemInFolder(filePath);
  showNotification(
    { title: 'Download Complete', body: fileName, silent: false, actions },
    { click: reveal, action: reveal },
  );
}
