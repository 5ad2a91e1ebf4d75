import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

/** Without a display, or on request, the windows are not shown. */
export const isHeadless =
  process.env.RIVIVE_HEADLESS === '1' || (process.platform === 'linux' && !process.env.DISPLAY);

/** Debian's programs themselves. The scripts on the PATH add unwanted switches. */
const DEBIAN_FOLDER = '/usr/lib/chromium';

/** The program that `CHROMIUM` names, else the fastest one that is installed. */
export function findChromium(): string | undefined {
  if (process.env.CHROMIUM) return [process.env.CHROMIUM].find(existsSync);
  const names = isHeadless ? ['chromium-headless-shell', 'chromium'] : ['chromium'];
  const folders = [DEBIAN_FOLDER, ...(process.env.PATH ?? '').split(delimiter)];
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).find(existsSync);
}
