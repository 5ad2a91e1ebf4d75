import { packed, unicodeMap } from './embedded-font';
import { type PdfObject, toBytes } from './file';
import type { Glyph } from './fonts';

/** Pixels of the font's size: sharp on paper at the size of the text. */
const SIZE = 96;
/** Chinese characters look a little different in each country. */
const COUNTRY = { ja: 'JP', ko: 'KR' }[navigator.language.slice(0, 2)] ?? 'SC';
/**
 * Whatever has colours comes first; other scripts are in the machine's own fonts. Linux takes a millisecond to find one of
 * those for each character, so that its usual font for the thousands of Chinese is named.
 */
const FAMILIES = `"Segoe UI Emoji", "Apple Color Emoji", "Noto Color Emoji", "Noto Sans CJK ${COUNTRY}", sans-serif`;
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
  /** Opacity, blue, green and red of each point, where it has colours of its own. */
  points?: Uint32Array;
  /** Else whether each point is there, a bit for each. Text takes the colour in which it is written. */
  mask: Uint8Array;
}

/** One for all, as every new one looks for its fonts anew. */
let canvas: OffscreenCanvas | undefined;

function maskOf(points: Uint32Array, columns: number): Uint8Array {
  const bytesOfRow = Math.ceil(columns / 8);
  const mask = new Uint8Array((points.length / columns) * bytesOfRow);
  for (let n = 0, row = 0; n < points.length; row += bytesOfRow)
    for (let column = 0; column < columns; column++, n++)
      // The highest bit says that a point is more than half there.
      if ((points[n] as number) >>> 31)
        mask[row + (column >> 3)] = (mask[row + (column >> 3)] as number) | (128 >> (column & 7));
  return mask;
}

/** Draws a character as this machine shows it. Nothing where nothing can be drawn. */
function draw(character: string, bold: boolean): Drawing | undefined {
  canvas ??= new OffscreenCanvas(2 * SIZE, 2 * SIZE);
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
  const points = new Uint32Array(context.getImageData(0, 0, columns, rows).data.buffer);
  // The machine has no font for it.
  if (/\S/.test(character) && !points.some((point) => point > 0)) return undefined;
  return {
    character,
    width: scaled(size.width),
    left: -scaled(left),
    bottom: scaled(above - rows),
    columns,
    rows,
    ...(points.some((point) => point & 0xffffff) && { points }),
    mask: maskOf(points, columns),
  };
}

/** A picture with colours, and behind it what can be seen of it. */
function pictureOf({ columns, rows }: Drawing, points: Uint32Array, number: number): PdfObject[] {
  const entries = `/Type /XObject /Subtype /Image /Width ${columns} /Height ${rows} /BitsPerComponent 8 `;
  const colours = new Uint8Array(3 * points.length);
  for (const [n, point] of points.entries())
    for (let k = 0; k < 3; k++) colours[3 * n + k] = point >> (8 * k);
  return [
    packed(colours, `${entries}/ColorSpace /DeviceRGB /SMask ${number + 1} 0 R `),
    packed(
      Uint8Array.from(points, (point) => point >>> 24),
      `${entries}/ColorSpace /DeviceGray `,
    ),
  ];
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

  /** The font first, then what it refers to: the text of its codes, how each is drawn, and the pictures for that. */
  objects(first: number): PdfObject[] {
    const all = this.#drawings;
    const names = all.map((_, n) => `/g${n}`);
    const procedures: PdfObject[] = [];
    const pictures: PdfObject[] = [];
    const pictureNames: string[] = [];
    for (const [n, drawing] of all.entries()) {
      const { width, left, bottom, columns, rows, points, mask } = drawing;
      const place = `${scaled(columns)} 0 0 ${scaled(rows)} ${left} ${bottom} cm`;
      if (points) {
        const number = first + 2 + all.length + pictures.length;
        pictureNames.push(`${names[n]} ${number} 0 R`);
        pictures.push(...pictureOf(drawing, points, number));
        procedures.push({ content: toBytes(`${width} 0 d0 ${place} ${names[n]} Do`) });
      } else {
        const box = `${left} ${bottom} ${left + scaled(columns)} ${bottom + scaled(rows)}`;
        const begin = `${width} 0 ${box} d1 ${place} BI /W ${columns} /H ${rows} /IM true /D [1 0] ID `;
        // They are small, and packing each would take longer than drawing it.
        procedures.push({ content: Uint8Array.of(...toBytes(begin), ...mask, ...toBytes('\nEI')) });
      }
    }
    return [
      '<< /Type /Font /Subtype /Type3 /FontBBox [0 0 0 0] /FontMatrix [0.001 0 0 0.001 0 0] ' +
        `/FirstChar 0 /LastChar ${all.length - 1} /Widths [${all.map(({ width }) => width).join(' ')}] ` +
        `/Encoding << /Type /Encoding /Differences [0 ${names.join(' ')}] >> ` +
        `/CharProcs << ${names.map((name, n) => `${name} ${first + 2 + n} 0 R`).join(' ')} >> ` +
        `/Resources << /XObject << ${pictureNames.join(' ')} >> >> /ToUnicode ${first + 1} 0 R >>`,
      unicodeMap(all.map(({ character }, n) => [codeOf(n), character])),
      ...procedures,
      ...pictures,
    ];
  }
}

const codeOf = (n: number): string => n.toString(16).padStart(2, '0');
