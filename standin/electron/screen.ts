/*
 * Holds the list of displays that the shell reports. It begins with one display of 1440 by 900,
 * and `learnDisplays` replaces the whole list with what a page reports. The getters read the
 * variable at each call, so callers see the new list.
 */
import type * as Electron from 'electron';
import type { Session } from './chromium/connection';
import { strict } from './strict-object';

const area = (x: number, y: number, width: number, height: number): Electron.Rectangle => ({
  x,
  y,
  width,
  height,
});

const toDisplay = (
  id: number,
  bounds: Electron.Rectangle,
  workArea: Electron.Rectangle,
  scaleFactor: number,
) => strict('display', { id, bounds, workArea, scaleFactor }) as Electron.Display;

/** A default until Chromium has its first page and can report the real screens. */
let displays = [toDisplay(1, area(0, 0, 1440, 900), area(0, 0, 1440, 900), 1)];

export async function learnDisplays(page: Session): Promise<void> {
  const { screenInfos } = await page.send('Emulation.getScreenInfos');
  // The primary display has to come first, as `getPrimaryDisplay` takes entry 0.
  displays = screenInfos
    .sort((a, b) => Number(b.isPrimary) - Number(a.isPrimary))
    .map((info) =>
      toDisplay(
        Number(info.id),
        area(info.left, info.top, info.width, info.height),
        area(info.availLeft, info.availTop, info.availWidth, info.availHeight),
        info.devicePixelRatio,
      ),
    );
}

export const screen = strict('screen', {
  getAllDisplays: () => displays,
  getPrimaryDisplay: () => displays[0] as Electron.Display,
} satisfies Partial<Electron.Screen>);
