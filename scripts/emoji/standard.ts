import { existsSync, readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';
import sharp from 'sharp';
import { COLUMNS, SIZE } from '../../ui/core/emoji/sheets.ts';

const require = createRequire(import.meta.url);
const pictures = dirname(require.resolve('@twemoji/svg/package.json'));

interface NamedEmoji {
  unicode: string;
  label: string;
  tags: string[];
  /** Its place in a picker; the letters of flags have none. */
  group?: number;
}

const SKIN_TONES = 2;
/** The few flags of one character stand among them. */
const SYMBOLS = 8;
const SIGNS_OF_WRITING = '©®™';

const codeOf = ({ unicode }: NamedEmoji): string => unicode.codePointAt(0)?.toString(16) ?? '';
const pictureOf = (emoji: NamedEmoji): string => join(pictures, `${codeOf(emoji)}.svg`);

/** The emoji of a single character that have a picture; the latest have none yet. */
const emoji = (require('emojibase-data/en/compact.json') as NamedEmoji[]).filter(
  (one) =>
    [...one.unicode.replace('\uFE0F', '')].length === 1 &&
    one.group !== undefined &&
    one.group !== SKIN_TONES &&
    !SIGNS_OF_WRITING.includes(one.unicode.charAt(0)) &&
    existsSync(pictureOf(one)),
);

const groupOf = ({ group = 0 }: NamedEmoji): number => Math.min(group, SYMBOLS);
const groups = [...new Set(emoji.map(groupOf))].map((group) => emoji.filter((one) => groupOf(one) === group));

/** A line for each emoji: the character, its name and further words by which it is found. An empty line parts groups. */
export function namesOfEmoji(): string {
  const lineOf = ({ unicode, label, tags }: NamedEmoji) => {
    const known = label.toLowerCase().split(/\W+/);
    return `${unicode} ${label}|${tags.filter((tag) => !known.includes(tag)).join(' ')}`;
  };
  return groups.map((group) => group.map(lineOf).join('\n')).join('\n\n');
}

/** The text of a regular expression for the emoji that have a picture. */
export function patternOfEmoji(): string {
  const ranges: [number, number][] = [];
  for (const code of emoji.map((one) => Number.parseInt(codeOf(one), 16)).sort((a, b) => a - b)) {
    const last = ranges.at(-1);
    if (last && last[1] === code - 1) last[1] = code;
    else ranges.push([code, code]);
  }
  const written = ranges.map(
    ([first, last]) => `${String.fromCodePoint(first)}-${String.fromCodePoint(last)}`,
  );
  return `/^[${written.join('')}]\\uFE0F?$/u`;
}

/** Names and contents of the pictures. */
export const picturesOfEmoji = (): [name: string, picture: Buffer][] =>
  emoji.map((one) => [`${codeOf(one)}.svg`, readFileSync(pictureOf(one))]);

/** Pixels of a picture on a sheet, for screens of twice the density. */
const FINE = 2 * SIZE;
/** Dots per inch at which a picture, 36 units wide, has that size. */
const DENSITY = (72 * FINE) / 36;

/** Names and contents of the sheets, one for each group. */
export const sheetsOfEmoji = (): Promise<[name: string, sheet: Buffer][]> =>
  Promise.all(
    groups.map(async (group, number) => {
      const height = FINE * Math.ceil(group.length / COLUMNS);
      const sheet = sharp({ create: { width: FINE * COLUMNS, height, channels: 4, background: '#0000' } });
      const pictures = group.map((one, n) => ({
        input: pictureOf(one),
        density: DENSITY,
        left: FINE * (n % COLUMNS),
        top: FINE * Math.floor(n / COLUMNS),
      }));
      return [`sheet-${number}.png`, await sheet.composite(pictures).png().toBuffer()];
    }),
  );
