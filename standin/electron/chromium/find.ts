import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

/** Without a display, or on request, the windows exist without being seen. */
export const isHeadless =
  process.env.RIVIVE_HEADLESS === '1' || (process.platform === 'linux' && !process.env.DISPLAY);

/** Debian's own programs; the scripts of the same names on PATH only add settings that are not wanted here. */
const DEBIAN_FOLDER = '/usr/lib/chromium';

/** The program that shows the windows: the one that the setting CHROMIUM names, else the quickest one there is. */
export function findChromium(): string | undefined {
  if (process.env.CHROMIUM) return [process.env.CHROMIUM].find(existsSync);
  const names = isHeadless ? ['chromium-headless-shell', 'chromium'] : ['chromium'];
  const folders = [DEBIAN_FOLDER, ...(process.env.PATH ?? '').split(delimiter)];
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).find(existsSync);
}
