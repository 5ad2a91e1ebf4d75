/** The shapes that the pictures are made of. A picture is 20 units wide and high, flat and without outlines. */

/** SVG markup at a time of the loop, from 0 to 1. */
export type Drawing = (time: number) => string;

export const INK = '#23413A';
export const MINT = '#BFE3D6';
export const RED = '#E5484D';
export const GREEN = '#3FA66B';
export const BRAND = '#12715B';
export const BLUE = '#5AA7E0';
export const GOLD = '#F7C64F';
export const AMBER = '#E0A334';
export const SKIN = '#F5BE4F';
export const BARK = '#8D5740';
export const STEEL = '#5D6B70';
export const MIST = '#D7E6EA';

const round = (value: number): number => Math.round(value * 100) / 100;

export const fill = (colour: string, path: string): string => `<path fill="${colour}" d="${path}"/>`;
export const line = (colour: string, width: number, path: string): string =>
  `<path fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" d="${path}"/>`;
export const dot = (colour: string, x: number, y: number, radius: number): string =>
  `<circle fill="${colour}" cx="${round(x)}" cy="${round(y)}" r="${round(Math.max(0, radius))}"/>`;

export const move = (x: number, y: number, ...parts: string[]): string =>
  `<g transform="translate(${round(x)} ${round(y)})">${parts.join('')}</g>`;
/** Around a point. */
export const turn = (degrees: number, x: number, y: number, ...parts: string[]): string =>
  `<g transform="rotate(${round(degrees)} ${x} ${y})">${parts.join('')}</g>`;
export const stretch = (factorX: number, factorY: number, x: number, y: number, ...parts: string[]): string =>
  `<g transform="translate(${x} ${y}) scale(${round(factorX)} ${round(factorY)}) translate(${-x} ${-y})">${parts.join('')}</g>`;
export const scale = (factor: number, x: number, y: number, ...parts: string[]): string =>
  stretch(factor, factor, x, y, ...parts);
export const fade = (opacity: number, ...parts: string[]): string =>
  `<g opacity="${round(Math.min(1, Math.max(0, opacity)))}">${parts.join('')}</g>`;

/** Goes from -1 to 1 and back, so many times in a loop. */
export const swing = (time: number, times = 1, shift = 0): number =>
  Math.sin(2 * Math.PI * (time * times + shift));
/** Goes from 0 to 1 between two times of the loop, gently at both ends. */
export function between(time: number, from: number, to: number): number {
  const part = Math.min(1, Math.max(0, (time - from) / (to - from)));
  return part * part * (3 - 2 * part);
}
/** Is 1 in the middle of a stretch of the loop and 0 at its ends. */
export const peak = (time: number, from: number, to: number): number =>
  between(time, from, (from + to) / 2) - between(time, (from + to) / 2, to);

const BODY =
  'M4.5 3h11A2.5 2.5 0 0 1 18 5.5v7a2.5 2.5 0 0 1-2.5 2.5H9l-3.6 3V15h-.9A2.5 2.5 0 0 1 2 12.5v-7A2.5 2.5 0 0 1 4.5 3z';

export const EYES = dot(INK, 7.4, 8.2, 1.1) + dot(INK, 12.6, 8.2, 1.1);
export const SMILE = line(INK, 1.2, 'M8 11c1 1.2 3 1.2 4 0');
export const FROWN = line(INK, 1.2, 'M8 12c1-1 3-1 4 0');

/** The house figure: a speech bubble with a face. */
export const bubble = (face: string, colour = MINT): string => fill(colour, BODY) + face;

export const star = (colour: string, x: number, y: number, size: number): string =>
  move(
    x,
    y,
    scale(
      size,
      0,
      0,
      fill(colour, 'm0-4.5 1.3 2.9 3.2.3-2.4 2.1.7 3.1L0 2.3l-2.8 1.6.7-3.1-2.4-2.1 3.2-.3z'),
    ),
  );
export const drop = (x: number, y: number): string =>
  move(x, y, fill(BLUE, 'M0-3.5C1.2-1.9 1.8-.9 1.8 0a1.8 1.8 0 0 1-3.6 0c0-.9.6-1.9 1.8-3.5z'));
export const question = (colour: string, x: number, y: number, size = 1): string =>
  move(x, y, scale(size, 0, 0, line(colour, 1.4, 'M-1.5-1.6c0-1.5 3-1.6 3 .2C1.5-.2.1-.2.1.9M.1 2.8v.1')));

export const wall = (x: number, width: number, y: number, height: number): string => {
  const lines: string[] = [];
  for (let row = 0; row * 2.5 < height; row++) {
    lines.push(`M${x} ${y + row * 2.5}h${width}`);
    for (let joint = row % 2 ? 1.5 : 3.5; joint < width; joint += 5)
      lines.push(`M${x + joint} ${y + row * 2.5}v2.5`);
  }
  return (
    fill('#B5785C', `M${x} ${y}h${width}v${height}h${-width}z`) +
    `<path fill="none" stroke="${BARK}" stroke-width=".7" d="${lines.join('')}"/>`
  );
};

/** An open hand, its fingers up. */
export const hand = (): string =>
  ['M6.75 5.6v5', 'M9.25 4.2v6', 'M11.75 4.5v6', 'M14.25 6.2v5']
    .map((finger) => line(SKIN, 2.3, finger))
    .join('') +
  fill(SKIN, 'M5.6 9.5h9.8v3.6c0 3-2 5.2-4.9 5.2s-4.9-2.2-4.9-5.2z') +
  line(SKIN, 2.3, 'M5.8 14.2 3.2 11.4');
