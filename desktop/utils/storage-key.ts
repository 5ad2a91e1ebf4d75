import { randomBytes } from 'node:crypto';
import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { app } from 'electron';
import { keptText } from './kept-text';

const file = () => join(app.getPath('userData'), 'storage-key');

/** All windows need the same one, also where no file can be written. */
let present: string | undefined;

/** With it, pages encrypt what opens something at the company before they keep it in local storage. */
export function storageKey(): string {
  const make = () => randomBytes(32).toString('hex');
  present ??= keptText(file(), make, 'The key of the storage was not kept:', /^[0-9a-f]{64}$/);
  return present;
}

/** Nobody can read any more what was encrypted until now, although Chromium may still have it on the disk. */
export function forgetStorageKey(): void {
  present = undefined;
  try {
    rmSync(file(), { force: true });
  } catch (error) {
    console.error('The key of the storage was not forgotten:', error);
  }
}
