import { packed, unicodeMap } from './embedded-font';
import { type PdfObject, toBytes } from './file';
import type { Glyph } from './fonts';

/** Pixels of the font's size: sharp on paper at the size of the text. */
const SIZE = 96;
/** Whatever has colours comes first; other scripts are in the machine's own fonts. */
const FAMILIES = '"Segoe UI Emoji", "Apple Color Emoji", "Noto Color Emoji", sans-serif';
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
  colours?: Uint8Array;
  opacity: Uint8Array;
}

/** One for all, as every new one looks for its fonts anew. */
let canvas: HTMLCanvasElement | undefined;

/** Draws a character as this machine shows it. Nothing where nothing can be drawn. */
function draw(character: string, bold: boolean): Drawing | undefined {
  canvas ??= document.createElement('canvas');
  const context = canvas.getContext('2d', { willReadFrequently: true });
  if (!context) return undefined;
  const font = `${bold ? 'bold ' : ''}${SIZE}px ${FAMILIES}`;
  context.font = font;
  const size = context.measureText(character);
  const left = Math.ceil(size.actualBoundingBoxLeft) + 1;
  const above = Math.ceil(size.actualBoundingBoxAscent) + 1;
  const columns = left + Math.ceil(size.actualBoundingBoxRight) + 1;
  const rows = above + Math.ceil(size.actualBoundingBoxDescent) + 1;
  if (columns > canvas.width || rows > canvas.height) {
    canvas.width = Math.max(columns, canvas.width);
    canvas.height = Math.max(rows, canvas.height);
    // With its new size the canvas has forgotten it.
    context.font = font;
  }
  context.clearRect(0, 0, columns, rows);
  context.fillText(character, left, above);
  const { data } = context.getImageData(0, 0, columns, rows);
  const opacity = new Uint8Array(columns * rows);
  const colours = new Uint8Array(3 * columns * rows);
  for (let n = 0; n < opacity.length; n++) {
    opacity[n] = data[4 * n + 3] as number;
    for (let k = 0; k < 3; k++) colours[3 * n + k] = data[4 * n + k] as number;
  }
  // The machine has no font for it.
  if (/\S/.test(character) && !opacity.some((value) => value > 0)) return undefined;
  return {
    character,
    width: scaled(size.width),
    left: -scaled(left),
    bottom: scaled(above - rows),
    columns,
    rows,
    // Text is black, for which one point is enough.
    colours: colours.some((value) => value > 0) ? colours : undefined,
    opacity,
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
        const picture = (size: string, space: string) =>
          `/Type /XObject /Subtype /Image ${size} /BitsPerComponent 8 /ColorSpace /Device${space} `;
        const size = `/Width ${columns} /Height ${rows}`;
        const place = `${scaled(columns)} 0 0 ${scaled(rows)} ${left} ${bottom} cm`;
        return [
          { content: toBytes(`${width} 0 d0 q ${place} ${names[n]} Do Q`) },
          packed(
            colours ?? new Uint8Array(3),
            `${picture(colours ? size : '/Width 1 /Height 1', 'RGB')}/SMask ${numberOf(n, 2)} `,
          ),
          packed(opacity, picture(size, 'Gray')),
        ];
      }),
    ];
  }
}

const codeOf = (n: number): string => n.toString(16).padStart(2, '0');
