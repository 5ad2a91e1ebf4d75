import { packed, unicodeMap } from './embedded-font';
import { type PdfObject, toBytes } from './file';
import type { Glyph } from './fonts';

/** Pixels of the font's size: sharp on paper at the size of the text. */
const SIZE = 128;
const scaled = (pixels: number): number => Math.round((pixels * 1000) / SIZE);

interface Drawing {
  character: string;
  /** In thousandths of the font's size, from the line's beginning and upwards. */
  width: number;
  left: number;
  bottom: number;
  /** In pixels. */
  columns: number;
  rows: number;
  colours: Uint8Array;
  opacity: Uint8Array;
}

/** Draws a character as this machine shows it. Nothing where nothing can be drawn. */
function draw(character: string, bold: boolean): Drawing | undefined {
  const canvas = document.createElement('canvas');
  const font = `${bold ? 'bold ' : ''}${SIZE}px sans-serif`;
  const measuring = canvas.getContext('2d');
  if (!measuring) return undefined;
  measuring.font = font;
  const size = measuring.measureText(character);
  const left = Math.ceil(size.actualBoundingBoxLeft) + 1;
  const above = Math.ceil(size.actualBoundingBoxAscent) + 1;
  canvas.width = left + Math.ceil(size.actualBoundingBoxRight) + 1;
  canvas.height = above + Math.ceil(size.actualBoundingBoxDescent) + 1;
  // The canvas has forgotten the font with its new size.
  const context = canvas.getContext('2d') as CanvasRenderingContext2D;
  context.font = font;
  context.fillText(character, left, above);
  const { data } = context.getImageData(0, 0, canvas.width, canvas.height);
  return {
    character,
    width: scaled(size.width),
    left: -scaled(left),
    bottom: scaled(above - canvas.height),
    columns: canvas.width,
    rows: canvas.height,
    colours: data.filter((_, n) => n % 4 < 3) as unknown as Uint8Array,
    opacity: data.filter((_, n) => n % 4 === 3) as unknown as Uint8Array,
  };
}

/** Codes have one byte. */
const LONGEST_FONT = 255;

/** A font of pictures, for emoji and for scripts that no font of the application has. */
export class DrawnFont {
  readonly #drawings: Drawing[] = [];

  constructor(readonly name: string) {}

  get isFull(): boolean {
    return this.#drawings.length === LONGEST_FONT;
  }

  glyphOf(character: string, bold: boolean): Glyph | undefined {
    const drawing = draw(character, bold);
    if (!drawing) return undefined;
    this.#drawings.push(drawing);
    return { font: this.name, code: codeOf(this.#drawings.length - 1), width: drawing.width };
  }

  /** The font first, then what it refers to: three objects for each picture after its text. */
  objects(first: number): PdfObject[] {
    const all = this.#drawings;
    const names = all.map((_, n) => `/g${n}`);
    const numberOf = (n: number, object: number) => `${first + 2 + 3 * n + object} 0 R`;
    const table = (object: number) => names.map((name, n) => `${name} ${numberOf(n, object)}`).join(' ');
    return [
      '<< /Type /Font /Subtype /Type3 /FontBBox [0 0 0 0] /FontMatrix [0.001 0 0 0.001 0 0] ' +
        `/FirstChar 0 /LastChar ${all.length - 1} /Widths [${all.map(({ width }) => width).join(' ')}] ` +
        `/Encoding << /Type /Encoding /Differences [0 ${names.join(' ')}] >> /CharProcs << ${table(0)} >> ` +
        `/Resources << /XObject << ${table(1)} >> >> /ToUnicode ${first + 1} 0 R >>`,
      unicodeMap(all.map(({ character }, n) => [codeOf(n), character])),
      ...all.flatMap((drawing, n): PdfObject[] => {
        const { width, left, bottom, columns, rows, colours, opacity } = drawing;
        const picture = (space: string) =>
          `/Type /XObject /Subtype /Image /Width ${columns} /Height ${rows} /BitsPerComponent 8 /ColorSpace /Device${space} `;
        const place = `${scaled(columns)} 0 0 ${scaled(rows)} ${left} ${bottom} cm`;
        return [
          { content: toBytes(`${width} 0 d0 q ${place} ${names[n]} Do Q`) },
          packed(colours, `${picture('RGB')}/SMask ${numberOf(n, 2)} `),
          packed(opacity, picture('Gray')),
        ];
      }),
    ];
  }
}

const codeOf = (n: number): string => n.toString(16).padStart(2, '0');
