import { args, text } from './checks';
import { onRequest } from './door';
import { openUrlWindow } from './other-windows';
import { refuseRequests } from './unavailable';

export function setupShellHandlers(): void {
  refuseRequests('shell:openExternal', 'shell:showItemInFolder');
  onRequest(
    'window:openUrl',
    args(text),
    ([url]) => openUrlWindow(url),
    '❌ [WINDOW] Open URL in window error:',
  );
}

export function setupFileSystemHandlers(): void {
  refuseRequests(
    'dialog:showSaveDialog',
    'video:convertMovToMp4',
    'fs:writeFile',
    'path:join',
    'path:basename',
  );
}
