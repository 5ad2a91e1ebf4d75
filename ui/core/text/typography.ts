/** Nobody sees them, and they turn the letters that follow: "exe.fdp" is read as "pdf.exe". */
const DIRECTION_OVERRIDES = /[\u202d\u202e]/g;

/** What a person sends, as it was written but for what deceives. Anything but a text gives the empty text. */
export const normalizeTypography = (text: unknown): string =>
  typeof text === 'string' ? text.replace(DIRECTION_OVERRIDES, '') : '';
