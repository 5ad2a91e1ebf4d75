import { setupLinkMetadataHandler } from './link-metadata';
import { setupTranscriptionHandler } from './transcription';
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
  );
  setupLinkMetadataHandler();
  setupTranscriptionHandler();
}
