import { readFile } from 'node:fs/promises';
import { strFromU8, unzlibSync } from 'fflate';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { buildPdf } from '.';
import { breakableParts, fromLeftToRight, joinLetters } from './writing-order';

beforeEach(() => {
  const root = process.cwd();
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (address) => {
    const path = String(address).replace(/^\/@fs/, '');
    return new Response(await readFile(path.startsWith(root) ? path : root + path));
  });
});
afterEach(() => vi.restoreAllMocks());

interface Read {
  /** The file, a character for each byte. */
  text: string;
  objects: string[];
  /** What the pages draw. */
  pages: string[];
}

/** Reads a file as a reader does: from its end to the table, and from there to each object. */
async function build(markdown: string, title = 'Plan'): Promise<Read> {
  const file = await buildPdf({ title, markdown });
  // With one character for each byte, the offsets written in the file can be used as indexes into
  // the text.
  const text = strFromU8(new Uint8Array(await file.arrayBuffer()), true);
  const table = Number(/startxref\n(\d+)\n%%EOF$/.exec(text)?.[1]);
  expect(text.slice(table, table + 5)).toBe('xref\n');
  // Entries in use end in "n", so the free entry at the head of the table is passed over and the
  // nth match belongs to object n.
  const offsets = [...text.slice(table).matchAll(/^(\d{10}) 00000 n $/gm)].map(([, offset]) =>
    Number(offset),
  );
  const objects = offsets.map((offset, n) => {
    const start = `${n + 1} 0 obj\n`;
    expect(text.slice(offset, offset + start.length)).toBe(start);
    // A stream is cut by its stated length, not by searching for its end, as packed bytes may hold
    // any sequence.
    const length = /^<< [^\n]*\/Length (\d+) >>\nstream\n/.exec(text.slice(offset + start.length));
    const begin = offset + start.length;
    if (!length) return text.slice(begin, text.indexOf('\nendobj', begin));
    const end = begin + length[0].length + Number(length[1]);
    expect(text.slice(end, end + 17)).toBe('\nendstream\nendobj');
    return text.slice(begin + length[0].length, end);
  });
  const count = Number(/\/Count (\d+)/.exec(objects[1] ?? '')?.[1]);
  // Index 5 is object 6, the content of the first page; the page itself follows it, hence the
  // steps of two.
  return { text, objects, pages: Array.from({ length: count }, (_, n) => objects[5 + 2 * n] as string) };
}

it('writes text in the standard fonts byte by byte', async () => {
  const { text, pages, objects } = await build('Café – “new” • 5 €', 'Q3 (final)');
  // The title is 30 below the top of 785.89. The paragraph comes after a gap of 8 and a line of
  // 14.7, at 733.19.
  expect(pages[0]?.split('\n')).toEqual([
    'BT 0.07 0.44 0.36 rg /F2 20 Tf 56.00 755.89 Td (Q3 \\(final\\)) Tj ET',
    'BT 0 0 0 rg /F1 10.5 Tf 56.00 733.19 Td (Caf\xE9 \x96 \x93new\x94 \x95 5 \x80) Tj ET',
    'BT 0.6 0.6 0.6 rg /F1 8 Tf 287.64 30 Td (1 / 1) Tj ET',
  ]);
  // The catalogue, the list of pages, three standard fonts, and the content and page of a single
  // sheet.
  expect(objects).toHaveLength(7);
  expect(text).not.toContain('FontFile');
  expect(fetch).not.toHaveBeenCalled();
});

it('leaves the lines of an address where they are, also in a table', async () => {
  const { pages } = await build('Tower Lane 3\nKessock\n\n|Tower Lane 3<br>Kessock|\n|--|');
  // Two lines, once in the paragraph and once in the cell.
  expect(pages[0]?.match(/\((Tower Lane 3|Kessock)\) Tj/g)).toHaveLength(4);
});

it('writes a number of two digits beside its entry', async () => {
  const { pages } = await build('10. Ropes');
  const leftOf = (text: string) => Number(RegExp(`(\\S+) \\S+ Td \\(${text}`).exec(pages[0] ?? '')?.[1]);
  // The number is 14.6 points wide.
  expect(leftOf('Ropes') - leftOf('10')).toBeGreaterThan(15);
});

it('goes on over pages, with a table too, and with a row that is higher than a page', async () => {
  const words = await build('word '.repeat(3000));
  expect(words.pages.length).toBeGreaterThan(2);
  expect(words.pages.at(-1)).toContain(`(${words.pages.length} / ${words.pages.length}) Tj`);

  const rows = Array.from({ length: 90 }, (_, n) => `| ${n} | ${n === 40 ? 'word '.repeat(3000) : 'x'} |`);
  const { pages } = await build(`| a | b |\n|--|--|\n${rows.join('\n')}`);
  // Only the frame of a row yields a number, its lower edge. A match of "Td" captures nothing and
  // is skipped below.
  const lowest = pages.join('\n').matchAll(/Td|[\d.]+ ([\d.-]+) 483\.28 [\d.]+ re S/g);
  for (const [, bottom] of lowest) if (bottom) expect(Number(bottom)).toBeGreaterThanOrEqual(56);
  // No word may be lost or drawn twice where the long row is split.
  expect(pages.join('').match(/word/g)).toHaveLength(3000);
  expect(pages.at(-1)).toContain('(89) Tj');
});

it('breaks what is wider than its place: code under its indentation, a long word anywhere', async () => {
  const { pages } = await build(
    `\`\`\`\n\t\treturn ${'argument, '.repeat(20)}\n\`\`\`\n\n${'w'.repeat(200)}\n\n|${'cell|'.repeat(30)}\n|--|`,
  );
  const linesIn = (font: string) =>
    [...(pages[0] ?? '').matchAll(RegExp(`/${font} .* Td \\((.*)\\) Tj`, 'g'))].map(([, text = '']) => text);
  const code = linesIn('F3 9');
  // Two tabs count as eight blanks, and what is carried over begins four further in.
  expect(code.map((line) => line.search(/\S/))).toEqual([8, 12, 12]);
  expect(code.join('').match(/argument,/g)).toHaveLength(20);
  expect(Math.max(...code.map(({ length }) => length))).toBeLessThanOrEqual(88);
  // A "w" takes 7.58 points at this size, so 63 fit into 483.28, and 200 leave 11 for the last
  // line.
  expect(linesIn('F1 10.5').map(({ length }) => length)).toEqual([63, 63, 63, 11]);
  // Thirty columns leave 8.1 points for text. "ce" would take 10.5 in bold, while "el" takes 7.8
  // and stays together.
  expect(linesIn('F2 9.5').slice(0, 3)).toEqual(['c', 'el', 'l']);
});

it('prints what the standard fonts lack in fonts of its own, cut to what is used', async () => {
  const { text, pages, objects } = await build('Żółć, Ελλάδα, ✓\n\nلاہور شہر\n\n```\n\té → ł\n```');
  expect(pages[0]).not.toContain('?');
  // The tab has become four blanks, and é stays in the standard font. The string ends before the
  // arrow, which needs another one.
  expect(pages[0]).toContain('(    \xE9 ) Tj');
  expect(text.length).toBeLessThan(80_000);
  // Packed data begins with the byte 0x78, an "x", which tells the font files from the other
  // objects.
  const meanings = objects
    .filter((object) => object.startsWith('x'))
    .map((object) => {
      const bytes = Uint8Array.from(object, (character) => character.charCodeAt(0));
      return new DataView(unzlibSync(bytes).buffer).getUint32(0);
    });
  // Each is a TrueType font.
  expect(new Set(meanings)).toEqual(new Set([0x00010000]));
  // These maps lead from glyphs back to text for searching. They must name the plain letter,
  // <06C1> for ہ, even where a joined form is drawn.
  const known = objects.filter((object) => object.includes('beginbfchar')).join('');
  for (const character of 'ŻΕ✓ہشł→')
    expect(known).toContain(`<${character.charCodeAt(0).toString(16).toUpperCase().padStart(4, '0')}>`);
});

it('prints emoji in their colours and other scripts in that of the text, both to be searched', async () => {
  // Remembers the last sign drawn, so that the pixels can depend on it: black for 中, which is then
  // painted in the colour of the text, and a dark red for the emoji, which is kept as a picture.
  let drawn = '';
  const context = {
    measureText: () => ({
      width: 96,
      actualBoundingBoxLeft: 0,
      actualBoundingBoxRight: 9,
      actualBoundingBoxAscent: 1,
      actualBoundingBoxDescent: 0,
    }),
    clearRect() {},
    fillText: (text: string) => {
      drawn = text;
    },
    getImageData: (_x: number, _y: number, width: number, height: number) => ({
      data: new Uint8ClampedArray(
        Array.from({ length: width * height }, () => [drawn === '中' ? 0 : 90, 0, 0, 200]).flat(),
      ),
    }),
  };
  vi.stubGlobal(
    'OffscreenCanvas',
    class {
      getContext = () => context;
    },
  );
  const { pages, objects } = await build('👍🏽 中 👍🏽');
  // The second thumb takes code 00 again, so three signs need two glyphs. The blanks come from the
  // standard font.
  expect(pages[0]).toContain('/D1 10.5 Tf 56.00 733.19 Td <00> Tj /F1 10.5 Tf ( ) Tj /D1 10.5 Tf <01> Tj');
  const font = objects.find((object) => object.includes('/Type3')) ?? '';
  const objectOf = (name: string) => objects[Number(RegExp(`${name} (\\d+)`).exec(font)?.[1]) - 1] ?? '';
  expect(font).toContain('/Widths [1000 1000]');
  // One code stands for the whole emoji with its skin tone, which is four units of UTF-16.
  expect(objectOf('/ToUnicode')).toContain('<00> <D83DDC4DD83CDFFD>\n<01> <4E2D>');
  expect(objectOf('/CharProcs << /g0')).toBe('1000 0 d0 115 0 0 31 -10 -10 cm /g0 Do');
  // One bit for each pixel: the 11 of a row fill FF and the upper three bits of E0, and the rest
  // pads the second byte. The box of 9 by 1 has become 11 by 3.
  expect(objectOf('/g1')).toBe(
    `1000 0 -10 -10 105 21 d1 115 0 0 31 -10 -10 cm BI /W 11 /H 3 /IM true /D [1 0] ID ${'\xFF\xE0'.repeat(3)}\nEI`,
  );
});

it('ends lines of scripts without blanks between their words', () => {
  // Closing signs and blanks stay with the word before them, and an opening bracket with the one
  // after it.
  expect(breakableParts('one (two) 中文，文字。 x')).toEqual(['one ', '(two) ', '中文，', '文字。 ', 'x']);
});

// The expected forms are written as codes because they look alike in an editor. In the first, lam
// and alef melt into one sign, and the last letter stands alone since alef does not join onwards.
// In the third neither letter joins the next.
it.each([
  ['سلام', '\uFEB3\uFEFC\uFEE1'],
  ['ہے', '\uFBA8\uFBAF'],
  ['در', '\uFEA9\uFEAD'],
  ['abc', 'abc'],
])('joins the letters of %s', (text, joined) => {
  expect(joinLetters(text)).toBe(joined);
});

// Hebrew letters are reversed, while Latin words and numbers keep their inner order. Brackets are
// mirrored, so they still enclose the same text.
it.each([
  ['ab אבג (ד) 12', false, 'ab 12 (ד) גבא'],
  ['אב (ab 12) ג', true, 'ג (ab 12) בא'],
])('puts %s into the order of the eye', (text, rightToLeft, placed) => {
  expect(fromLeftToRight(text, rightToLeft).join('')).toBe(placed);
});
