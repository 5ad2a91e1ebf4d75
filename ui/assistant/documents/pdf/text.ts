import { isRightToLeft } from '../direction';
import type { Fonts, Glyph, Style } from './fonts';
import { standardFontOf } from './standard-fonts';
import { breakableParts, charactersOf, fromLeftToRight, joinLetters } from './writing-order';

const prepare = (text: string): string => joinLetters(text.normalize('NFC'));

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

export function lineOf(fonts: Fonts, text: string, { style, size }: TextForm, rightToLeft = false): Line {
  const glyphs = fromLeftToRight(text, rightToLeft).flatMap((character) => fonts.glyphsOf(character, style));
  return { glyphs, width: widthOf(glyphs, size), rightToLeft };
}

/** Breaks a text between its words, and within a word that is wider than the limit. */
function breakText(fonts: Fonts, text: string, limit: number, { style, size }: TextForm): string[] {
  const widthOfText = (part: string) =>
    widthOf(
      charactersOf(part).flatMap((character) => fonts.glyphsOf(character, style)),
      size,
    );
  const measured = (part: string) => {
    const shown = part.trimEnd();
    const width = widthOfText(shown);
    return { part, width, withBlanks: shown === part ? width : widthOfText(part) };
  };
  const parts = breakableParts(text)
    .map(measured)
    .flatMap((one) => (one.width > limit ? charactersOf(one.part).map(measured) : one));
  const lines: string[] = [];
  let line = '';
  let filled = 0;
  for (const { part, width, withBlanks } of parts) {
    if (line && filled + width > limit) {
      lines.push(line.trimEnd());
      line = '';
      filled = 0;
    }
    line += part;
    filled += withBlanks;
  }
  return [...lines, line.trimEnd()];
}

export function wrapPdfLines(fonts: Fonts, text: string, limit: number, form: TextForm): Line[] {
  const rightToLeft = isRightToLeft(text);
  return text
    .split('\n')
    .flatMap((line) => breakText(fonts, prepare(line.trim().replace(/\s+/g, ' ')), limit, form))
    .map((line) => lineOf(fonts, line, form, rightToLeft));
}

const FURTHER_IN = '    ';
/** A line that begins further right has too little room for the rest of it. */
const DEEPEST = 40;

/** One line where it fits. What does not fit goes on below, further in than the line begins. */
export function wrapCode(fonts: Fonts, text: string, limit: number, form: TextForm): Line[] {
  const code = prepare(text);
  const whole = lineOf(fonts, code, form);
  if (whole.width <= limit) return [whole];
  const start = (/^ */.exec(code)?.[0] ?? '').slice(0, DEEPEST);
  const room = limit - lineOf(fonts, start + FURTHER_IN, form).width;
  return breakText(fonts, code.trim(), room, form).map((line, n) =>
    lineOf(fonts, start + (n ? FURTHER_IN : '') + line, form),
  );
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
