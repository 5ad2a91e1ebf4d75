import { isRightToLeft } from '../direction';
import type { Fonts, Glyph, Style } from './fonts';
import { standardFontOf } from './standard-fonts';
import { breakableParts, charactersOf, fromLeftToRight, joinLetters } from './writing-order';

const TYPED: Record<string, string> = {
  '\u2018': "'",
  '\u2019': "'",
  '\u201C': '"',
  '\u201D': '"',
  '\u2013': '-',
  '\u2014': '-',
  '\u2026': '...',
  '\u2022': '-',
};

const prepare = (text: string): string =>
  joinLetters(
    text
      .normalize('NFC')
      .replace(/[\u2018\u2019\u201C\u201D\u2013\u2014\u2026\u2022]/g, (sign) => TYPED[sign] ?? sign),
  );

export interface TextForm {
  style: Style;
  size: number;
  /** Red, green and blue, from 0 to 1. */
  colour: string;
}

/** A line as it is drawn, from left to right. */
export interface Line {
  glyphs: Glyph[];
  width: number;
  rightToLeft: boolean;
}

const widthOf = (glyphs: readonly Glyph[], size: number): number =>
  glyphs.reduce((sum, { width }) => sum + width, 0) * (size / 1000);

/** One line, however long it gets. */
export function lineOf(fonts: Fonts, text: string, { style, size }: TextForm, rightToLeft = false): Line {
  const glyphs = fromLeftToRight(text, rightToLeft).flatMap((character) => fonts.glyphsOf(character, style));
  return { glyphs, width: widthOf(glyphs, size), rightToLeft };
}

export const codeLine = (fonts: Fonts, text: string, form: TextForm): Line =>
  lineOf(fonts, prepare(text), form);

/** Breaks a text into lines. A word that is wider than the limit stands alone. */
export function wrapPdfLines(fonts: Fonts, text: string, limit: number, form: TextForm): Line[] {
  const widthOfText = (part: string) =>
    widthOf(
      charactersOf(part).flatMap((character) => fonts.glyphsOf(character, form.style)),
      form.size,
    );
  const lines: string[] = [];
  let line = '';
  let width = 0;
  for (const part of breakableParts(prepare(text.trim().replace(/\s+/g, ' ')))) {
    if (line && width + widthOfText(part.trimEnd()) > limit) {
      lines.push(line);
      line = '';
      width = 0;
    }
    line += part;
    width += widthOfText(part);
  }
  lines.push(line);
  const rightToLeft = isRightToLeft(text);
  return lines.map((one) => lineOf(fonts, one.trimEnd(), form, rightToLeft));
}

/** The command that draws a line. Glyphs of one font go together; the reader puts each group after the last one. */
export function textCommand(
  { glyphs }: Line,
  x: number,
  y: number,
  { style, size, colour }: TextForm,
): string {
  const groups: { font: string; codes: string }[] = [];
  for (const { font, code } of glyphs) {
    const last = groups.at(-1);
    if (last?.font === font) last.codes += code;
    else groups.push({ font, codes: code });
  }
  const place = `${x.toFixed(2)} ${y.toFixed(2)} Td`;
  if (!groups.length) groups.push({ font: standardFontOf(style), codes: '' });
  const shown = groups.map(({ font, codes }, n) => {
    const string = /^F[123]$/.test(font) ? `(${codes})` : `<${codes}>`;
    return `/${font} ${size} Tf ${n ? '' : `${place} `}${string} Tj`;
  });
  return `BT ${colour} rg ${shown.join(' ')} ET`;
}
