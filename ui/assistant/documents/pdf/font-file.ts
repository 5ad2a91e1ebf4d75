/** Tables that a font needs to be drawn from inside a PDF file, in the order of their tags. */
const DRAWN = ['cvt ', 'fpgm', 'glyf', 'head', 'hhea', 'hmtx', 'loca', 'maxp', 'prep'];

const HAS_PARTS = -1;
/** Of the flags of a part: how its arguments and its scale are written, and whether more parts follow. */
const PART = { longArguments: 1, scale: 8, more: 32, twoScales: 64, matrix: 128 };

const padded = (length: number): number => (length + 3) & ~3;

/** What the whole file adds up to once its head holds what is missing. */
const SUM_OF_FILE = 0xb1b0afba;

const sumOf = (view: DataView, start: number, end: number): number => {
  let sum = 0;
  for (let at = start; at < end; at += 4) sum = (sum + view.getUint32(at)) >>> 0;
  return sum;
};

/** Joins tables into a font file. */
function joinTables(tables: [tag: string, content: Uint8Array][]): Uint8Array {
  const start = 12 + 16 * tables.length;
  const file = new Uint8Array(tables.reduce((size, [, { length }]) => size + padded(length), start));
  const view = new DataView(file.buffer);
  const power = Math.floor(Math.log2(tables.length));
  view.setUint32(0, 0x00010000);
  view.setUint16(4, tables.length);
  view.setUint16(6, 16 * 2 ** power);
  view.setUint16(8, power);
  view.setUint16(10, 16 * (tables.length - 2 ** power));
  let offset = start;
  let head = 0;
  for (const [n, [tag, content]] of tables.entries()) {
    file.set(content, offset);
    const entry = 12 + 16 * n;
    for (let k = 0; k < 4; k++) file[entry + k] = tag.charCodeAt(k);
    if (tag === 'head') {
      head = offset;
      view.setUint32(head + 8, 0);
    }
    view.setUint32(entry + 4, sumOf(view, offset, offset + content.length));
    view.setUint32(entry + 8, offset);
    view.setUint32(entry + 12, content.length);
    offset += padded(content.length);
  }
  view.setUint32(head + 8, SUM_OF_FILE - sumOf(view, 0, file.length));
  return file;
}

/** A TrueType font: which glyphs it has, how wide they are, and the font with some of them only. */
export class FontFile {
  readonly #tables = new Map<string, DataView>();
  readonly #unitsPerEm: number;

  constructor(bytes: ArrayBuffer) {
    const file = new DataView(bytes);
    for (let entry = 12; entry < 12 + 16 * file.getUint16(4); entry += 16) {
      const tag = String.fromCharCode(...new Uint8Array(bytes, entry, 4));
      this.#tables.set(tag, new DataView(bytes, file.getUint32(entry + 8), file.getUint32(entry + 12)));
    }
    this.#unitsPerEm = this.#table('head').getUint16(18);
  }

  #table(tag: string): DataView {
    const table = this.#tables.get(tag);
    if (!table) throw new Error(`The font has no table "${tag}"`);
    return table;
  }

  /** In thousandths of the font's size. */
  #scaled = (length: number): number => Math.round((length * 1000) / this.#unitsPerEm);

  /** The number of a character's glyph, 0 when the font has none. Only the basic plane is looked at. */
  glyphOf(code: number): number {
    const map = this.#characterMap();
    const doubled = map.getUint16(6);
    for (let at = 14; at < 14 + doubled; at += 2) {
      if (map.getUint16(at) < code) continue;
      const start = map.getUint16(at + 2 + doubled);
      if (start > code) return 0;
      const delta = map.getUint16(at + 2 + 2 * doubled);
      const place = at + 2 + 3 * doubled;
      const offset = map.getUint16(place);
      if (!offset) return (code + delta) & 0xffff;
      const glyph = map.getUint16(place + offset + 2 * (code - start));
      return glyph && (glyph + delta) & 0xffff;
    }
    return 0;
  }

  /** The table of segments, which every font for Unicode has. */
  #characterMap(): DataView {
    const table = this.#table('cmap');
    for (let entry = 4; entry < 4 + 8 * table.getUint16(2); entry += 8) {
      const offset = table.getUint32(entry + 4);
      if (table.getUint16(offset) === 4)
        return new DataView(table.buffer, table.byteOffset + offset, table.byteLength - offset);
    }
    throw new Error('The font names no characters');
  }

  advanceOf(glyph: number): number {
    const last = this.#table('hhea').getUint16(34) - 1;
    return this.#scaled(this.#table('hmtx').getUint16(4 * Math.min(glyph, last)));
  }

  /** Its box, and how far it reaches above and below the line. */
  get measures(): { box: number[]; ascent: number; descent: number } {
    const box = [36, 38, 40, 42].map((at) => this.#scaled(this.#table('head').getInt16(at)));
    const [ascent, descent] = [4, 6].map((at) => this.#scaled(this.#table('hhea').getInt16(at)));
    return { box, ascent: ascent as number, descent: descent as number };
  }

  #outlineOf(glyph: number): Uint8Array {
    const places = this.#table('loca');
    const isLong = this.#table('head').getInt16(50) === 1;
    const at = (n: number) => (isLong ? places.getUint32(4 * n) : 2 * places.getUint16(2 * n));
    const outlines = this.#table('glyf');
    return new Uint8Array(outlines.buffer, outlines.byteOffset + at(glyph), at(glyph + 1) - at(glyph));
  }

  /** The glyphs of which another one is put together. */
  #partsOf(glyph: number): number[] {
    const bytes = this.#outlineOf(glyph);
    if (!bytes.length) return [];
    const outline = new DataView(bytes.buffer, bytes.byteOffset, bytes.length);
    if (outline.getInt16(0) !== HAS_PARTS) return [];
    const parts: number[] = [];
    for (let at = 10, flags = PART.more; flags & PART.more; ) {
      flags = outline.getUint16(at);
      parts.push(outline.getUint16(at + 2));
      at += 4 + (flags & PART.longArguments ? 4 : 2);
      if (flags & PART.scale) at += 2;
      else if (flags & PART.twoScales) at += 4;
      else if (flags & PART.matrix) at += 8;
    }
    return parts;
  }

  /** The same font with the outlines of these glyphs only. They keep their numbers. */
  subset(glyphs: Iterable<number>): Uint8Array {
    const kept = new Set([0, ...glyphs]);
    // Parts that join while this runs are visited as well.
    for (const glyph of kept) for (const part of this.#partsOf(glyph)) kept.add(part);

    const count = this.#table('maxp').getUint16(4);
    const places = new DataView(new ArrayBuffer(4 * (count + 1)));
    const outlines: Uint8Array[] = [];
    let length = 0;
    for (let glyph = 0; glyph < count; glyph++) {
      places.setUint32(4 * glyph, length);
      if (!kept.has(glyph)) continue;
      const outline = this.#outlineOf(glyph);
      outlines.push(outline);
      length += padded(outline.length);
    }
    places.setUint32(4 * count, length);
    const joined = new Uint8Array(length);
    let offset = 0;
    for (const outline of outlines) {
      joined.set(outline, offset);
      offset += padded(outline.length);
    }

    const contentOf = (tag: string): Uint8Array => {
      if (tag === 'glyf') return joined;
      if (tag === 'loca') return new Uint8Array(places.buffer);
      const { buffer, byteOffset, byteLength } = this.#table(tag);
      const copy = new Uint8Array(buffer, byteOffset, byteLength).slice();
      // The places are written in their long form now.
      if (tag === 'head') new DataView(copy.buffer).setInt16(50, 1);
      return copy;
    };
    return joinTables(DRAWN.filter((tag) => this.#tables.has(tag)).map((tag) => [tag, contentOf(tag)]));
  }
}
