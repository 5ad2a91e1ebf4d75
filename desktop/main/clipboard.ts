import { refuseRequests } from './unavailable';

export function setupClipboardHandlers(): void {
  refuseRequests(
    'clipboard:writeImage',
    'clipboard:writeImageFromUrl',
    'clipboard:writeImageBuffer',
    'contextMenu:showImageMenu',
    'contextMenu:showInputMenu',
  );
}
