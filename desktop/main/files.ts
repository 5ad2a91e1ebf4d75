/*
 * Registers what pages may ask of the shell and the file system: opening links, revealing files,
 * choosing where to save, writing there, converting a video, and taking paths apart or together.
 * Each request passes a check of its arguments before its handler runs. The save dialog and the
 * write share one set of paths, so a page has to ask for the dialog first and can then write only
 * to a path that it gave.
 */
import { basename, join } from 'node:path';
import { BrowserWindow, dialog, shell } from 'electron';
import type { SaveDialogOptions } from '../../bridge';
import { anything, args, bytes, listOf, record, text } from '../pages/checks';
import { onPlainRequest, onRequest } from '../pages/ipc';
import { openOutside } from '../pages/links';
import { convertMovToMp4 } from '../services/video-converter';
import { toBytes } from '../utils/bytes';
import { markOfOrigin } from '../utils/mark-of-origin';
import { replaceFile } from '../utils/replace-file';
import { openUrlWindow } from './other-windows';

export function setupShellHandlers(): void {
  onRequest('shell:openExternal', args(text), ([url]) => openOutside(url), '❌ [SHELL] Open link error:');
  onRequest('shell:showItemInFolder', args(text), ([path]) => shell.showItemInFolder(path));
  onRequest(
    'window:openUrl',
    args(text),
    ([url]) => openUrlWindow(url),
    '❌ [WINDOW] Open URL in window error:',
  );
}

/** The paths that the employee chose in a save dialog. Pages cannot write anywhere else. */
const chosenPaths = new Set<string>();

export function setupFileSystemHandlers(): void {
  onPlainRequest(
    'dialog:showSaveDialog',
    args(record<SaveDialogOptions>),
    async ([options], page) => {
      const window = BrowserWindow.fromWebContents(page);
      const answer = await (window ? dialog.showSaveDialog(window, options) : dialog.showSaveDialog(options));
      // A path stays in the set until the process ends, so a page can save to the same file again
      // without a new dialog.
      if (!answer.canceled && answer.filePath) chosenPaths.add(answer.filePath);
      return answer;
    },
    (error) => {
      console.error('❌ [FILES] Save dialog error:', error);
      // A failed dialog answers like a cancelled one, with the message added, so a page that looks
      // only at canceled does not go on to write.
      return { canceled: true, error: error.message };
    },
  );
  onRequest(
    'fs:writeFile',
    args(text, anything<Uint8Array>),
    async ([path, data]) => {
      // The strings have to be identical: the same file spelled with other separators is refused.
      if (!chosenPaths.has(path)) throw new Error('The employee did not choose to save under this path');
      const content = toBytes(data);
      if (!content) throw new TypeError('There are no bytes to write');
      await replaceFile(path, content);
      await markOfOrigin(path);
      console.log('💾 [FILES] Saved', path);
    },
    '❌ [FILES] Write error:',
  );
  onRequest(
    'video:convertMovToMp4',
    args(bytes),
    async ([mov]) => ({ data: await convertMovToMp4(mov) }),
    '❌ [VIDEO] Conversion error:',
  );
  // join also normalises the result: 'a', '..' and 'b' give 'b'.
  onPlainRequest(
    'path:join',
    listOf(text),
    (pieces) => join(...pieces),
    () => null,
  );
  onPlainRequest(
    'path:basename',
    args(text),
    ([path]) => basename(path),
    (_, [path]) => path as string,
  );
}
