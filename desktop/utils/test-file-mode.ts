import { statSync } from 'node:fs';
import { expect } from 'vitest';

/** Checks who may open a file or folder. Windows has no such modes. */
export function expectMode(path: string, mode: number): void {
  if (process.platform !== 'win32') expect(statSync(path).mode & 0o777).toBe(mode);
}
