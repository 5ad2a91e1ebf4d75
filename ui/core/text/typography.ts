/** Nobody sees them, and they turn the letters that follow: "exe.fdp" is read as "pdf.exe". */
const DIRECTION_OVERRIDES = /[\u202d\u202e]/g;

/** What a person sends, as it was written but for what deceives. Anything but a text gives the empty text. */
export const normalizeTypography = (text: unknown): string =>
  typeof text === 'string' ? text.replace(DIRECTION_OVERRIDES, '') : '';

/** What a reader sees of a text: without signs that have no width, and the right way round where one of them turns it. */
export const asSeen = (text: string): string =>
  text
    .replace(/\u202e([^\u202c]*)/g, (_, turned: string) => [...turned].reverse().join(''))
    .normalize('NFKC')
    .replace(/[\p{Default_Ignorable_Code_Point}\p{Cf}\u2800]/gu, '');
