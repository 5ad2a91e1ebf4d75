import { zlibSync } from 'fflate';
import { hasRightToLeft } from '../direction';
import { type PdfObject, toBytes } from './file';
import type { FontFile } from './font-file';
import type { Glyph } from './fonts';

const hex = (value: number, digits = 4): string => value.toString(16).toUpperCase().padStart(digits, '0');

const LONGEST_TABLE = 100;

/** Tells a reader which text the codes of a font stand for: it can be searched and copied then. */
export function unicodeMap(meanings: readonly [code: string, text: string][]): PdfObject {
  const digits = meanings[0]?.[0].length ?? 4;
  const lines = meanings.map(
    ([code, text]) =>
      `<${code}> <${Array.from({ length: text.length }, (_, n) => hex(text.charCodeAt(n))).join('')}>`,
  );
  const tables: string[] = [];
  for (let n = 0; n < lines.length; n += LONGEST_TABLE) {
    const table = lines.slice(n, n + LONGEST_TABLE);
    tables.push(`${table.length} beginbfchar`, ...table, 'endbfchar');
  }
  const map = [
    '/CIDInit /ProcSet findresource begin 12 dict begin begincmap',
    '/CIDSystemInfo << /Registry (Adobe) /Ordering (UCS) /Supplement 0 >> def',
    '/CMapName /Text def /CMapType 2 def',
    `1 begincodespacerange <${'0'.repeat(digits)}> <${'F'.repeat(digits)}> endcodespacerange`,
    ...tables,
    'endcmap CMapName currentdict /CMap defineresource pop end end',
  ];
  return { content: toBytes(map.join('\n')) };
}

export const packed = (content: Uint8Array, entries = ''): PdfObject => ({
  entries: `${entries}/Filter /FlateDecode `,
  content: zlibSync(content),
});

/** A font that the file brings along, with the glyphs that its text uses. */
export class EmbeddedFont {
  /** The text for which each used glyph stands. */
  readonly #used = new Map<number, string>();

  constructor(
    readonly name: string,
    readonly file: FontFile,
    readonly family: string,
  ) {}

  get isUsed(): boolean {
    return this.#used.size > 0;
  }

  /** Nothing where the font lacks a part of the character, unless it shall show its box for that. */
  glyphsOf(character: string, otherwise?: 'box'): Glyph[] | undefined {
    const parts = [...character.replace(/\p{Default_Ignorable_Code_Point}/gu, '')];
    const glyphs = parts.map((part) => (part > '\uFFFF' ? 0 : this.file.glyphOf(part.charCodeAt(0))));
    if (glyphs.includes(0) && !otherwise) return undefined;
    const written = glyphs.map((glyph, n) => {
      const part = parts[n] as string;
      // The shapes of an Arabic letter stand for the letter.
      this.#used.set(glyph, hasRightToLeft(part) ? part.normalize('NFKC') : part);
      return { font: this.name, code: hex(glyph), width: this.file.advanceOf(glyph) };
    });
    // Marks take no room: those of Latin reach back over their letter, those of Arabic forward.
    return hasRightToLeft(character) ? written.reverse() : written;
  }

  /** The font first, then what it refers to. */
  objects(first: number): PdfObject[] {
    const used = [...this.#used].sort(([a], [b]) => a - b);
    const glyphs = used.map(([glyph]) => glyph);
    const name = `/RIVIVE+${this.family}`;
    const { box, ascent, descent } = this.file.measures;
    const file = this.file.subset(glyphs);
    return [
      `<< /Type /Font /Subtype /Type0 /BaseFont ${name} /Encoding /Identity-H /DescendantFonts [${first + 1} 0 R] /ToUnicode ${first + 2} 0 R >>`,
      `<< /Type /Font /Subtype /CIDFontType2 /BaseFont ${name} /CIDSystemInfo << /Registry (Adobe) /Ordering (Identity) /Supplement 0 >> ` +
        `/FontDescriptor ${first + 3} 0 R /CIDToGIDMap /Identity /W [${glyphs.map((glyph) => `${glyph} [${this.file.advanceOf(glyph)}]`).join(' ')}] >>`,
      unicodeMap(used.map(([glyph, text]) => [hex(glyph), text])),
      `<< /Type /FontDescriptor /FontName ${name} /Flags 4 /FontBBox [${box.join(' ')}] /ItalicAngle 0 ` +
        `/Ascent ${ascent} /Descent ${descent} /CapHeight ${ascent} /StemV 80 /FontFile2 ${first + 4} 0 R >>`,
      packed(file, `/Length1 ${file.length} `),
    ];
  }
}
