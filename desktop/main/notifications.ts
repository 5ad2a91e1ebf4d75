import { refuseRequests } from './unavailable';

export function setupBadgeHandlers(): void {
  refuseRequests('app:setBadgeCount', 'app:flashFrame');
}

export function setupNotificationHandlers(): void {
  refuseRequests(
    'notification:setBadgeCount',
    'notification:show',
    'notification:clearAll',
    'notification:showDownload',
    'fetch:og-metadata',
    'audio:transcribe',
  );
}
