import { randomBytes } from 'node:crypto';
import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { app } from 'electron';
import { keptText } from './kept-text';

const file = () => join(app.getPath('userData'), 'storage-key');

/** With it, pages encrypt what opens something at the company before they keep it in local storage. */
export const storageKey = (): string =>
  keptText(file(), () => randomBytes(32).toString('hex'), 'The key of the storage was not kept:', 64);

/** Nobody can read any more what was encrypted until now, although Chromium may still have it on the disk. */
export function forgetStorageKey(): void {
  try {
    rmSync(file(), { force: true });
  } catch (error) {
    console.error('The key of the storage was not forgotten:', error);
  }
}
