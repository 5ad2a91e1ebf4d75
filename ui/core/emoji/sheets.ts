/**
 * The picker shows two hundred emoji at once, and as many files would keep the page busy for half a second. So the build
 * draws those of each group on one sheet, in rows as long as the picker's.
 */
export const COLUMNS = 10;

/** Pixels of an emoji in the picker. */
export const SIZE = 22;

/** Draws one emoji of a sheet as a background. */
export const fromSheet = (url: string, place: number) => ({
  width: SIZE,
  height: SIZE,
  background: `url("${url}") ${-SIZE * (place % COLUMNS)}px ${-SIZE * Math.floor(place / COLUMNS)}px / ${SIZE * COLUMNS}px`,
});
