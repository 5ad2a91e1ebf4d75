/*
 * Handles the three fonts that a PDF may name without containing them: it tells whether their
 * encoding has a character, and gives that character's code and width. A glyph should be asked for
 * only after that test has passed, as other characters would get a wrong code.
 */
import type { Glyph, Style } from './fonts';

/** Widths of Helvetica for the codes from 32 to 126, in thousandths of the font's size. */
const HELVETICA_WIDTHS = [
  278, 278, 355, 556, 556, 889, 667, 191, 333, 333, 389, 584, 278, 333, 278, 278, 556, 556, 556, 556, 556,
  556, 556, 556, 556, 556, 278, 278, 584, 584, 584, 556, 1015, 667, 667, 722, 722, 667, 611, 778, 722, 278,
  500, 667, 556, 833, 722, 778, 667, 778, 722, 667, 611, 722, 667, 944, 667, 667, 611, 278, 278, 278, 469,
  556, 333, 556, 556, 500, 556, 556, 278, 556, 556, 222, 222, 500, 222, 833, 556, 556, 556, 556, 333, 500,
  278, 556, 500, 722, 500, 500, 500, 334, 260, 334, 584,
];
/**
 * Taken for codes above 126, which the table does not reach.
 */
const OTHER_WIDTH = 556;
const COURIER_WIDTH = 600;
/**
 * Bold widths are estimated from the regular ones: 556 becomes 583.8.
 */
const BOLDER = 1.05;

/** Every reader has them. Their encoding is Latin-1, but for the codes from 128 to 159. */
const FONTS: Record<Style, [font: string, name: string]> = {
  regular: ['F1', 'Helvetica'],
  bold: ['F2', 'Helvetica-Bold'],
  code: ['F3', 'Courier'],
};
/**
 * The place in this string plus 128 is the code, so \0 has to fill the gaps: "–" is at 22 and
 * becomes 150.
 */
const FROM_128 = '€\0‚ƒ„…†‡ˆ‰Š‹Œ\0Ž\0\0‘’“”•–—˜™š›œ\0žŸ';

export const standardFontObjects = Object.values(FONTS).map(
  ([, name]) => `<< /Type /Font /Subtype /Type1 /BaseFont /${name} /Encoding /WinAnsiEncoding >>`,
);

/**
 * The comparison keeps out \0 and an empty text, which includes() would find.
 */
export const isStandard = (character: string): boolean =>
  /^[\x20-\x7E\xA0-\xFF]$/.test(character) || (character > '\xFF' && FROM_128.includes(character));

export function standardGlyph(character: string, style: Style): Glyph {
  const place = character > '\xFF' ? FROM_128.indexOf(character) : -1;
  const code = place < 0 ? character.charCodeAt(0) : 128 + place;
  const width =
    style === 'code'
      ? COURIER_WIDTH
      : (HELVETICA_WIDTHS[code - 32] ?? OTHER_WIDTH) * (style === 'bold' ? BOLDER : 1);
  // A bare bracket or backslash would be read as part of the syntax of a PDF string.
  return { font: FONTS[style][0], code: String.fromCharCode(code).replace(/[\\()]/, '\\$&'), width };
}

export const standardFontOf = (style: Style): string => FONTS[style][0];
