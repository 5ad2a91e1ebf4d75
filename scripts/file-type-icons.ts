/** The grounds and inks of people without a picture: quiet enough to stand in a list of forty files. */
const COLOURS = {
  sky: ['#dae6ef', '#2a5272'],
  sage: ['#dbe8df', '#2c5b46'],
  clay: ['#f1ded6', '#84402b'],
  lake: ['#d5e8e9', '#1c5a61'],
  rose: ['#f1dde2', '#7e384e'],
  moss: ['#e6e9d2', '#555e20'],
  sand: ['#efe5d3', '#6b4e1c'],
  slate: ['#e0e4e8', '#414f5e'],
} as const;

/** File types that are alike share a colour. */
const FAMILIES: Record<keyof typeof COLOURS, string> = {
  sky: 'DOC DOCX DWG PUB TXT',
  sage: 'CSV MDB',
  clay: 'PDF PPT PS',
  lake: 'AI BMP CRD EPS GIF JPEG PNG PSD RAW SVG TIFF WEBP',
  rose: 'AVI FLV MOV MP4 MPEG',
  moss: 'MID MP3 WAV WMA',
  sand: 'ISO RAR ZIP',
  slate: 'DLL EXE HTML JAVS RSS XML XSL',
};

/** Our own letters: one even stroke, 6 units high, each with its width. */
const LETTERS: Record<string, [width: number, strokes: string]> = {
  A: [4, 'M0 6 2 0l2 6M.7 4h2.6'],
  B: [3.4, 'M0 3h1.9a1.5 1.5 0 0 1 0 3H0V0h1.7a1.5 1.5 0 0 1 0 3'],
  C: [3.7, 'M3.7 1.2A2.1 3 0 1 0 3.7 4.8'],
  D: [3.8, 'M0 0v6h1.2a2.6 3 0 0 0 0-6z'],
  E: [3, 'M3 0H0v6h3M0 3h2.6'],
  F: [3, 'M3 0H0v6M0 3h2.6'],
  G: [3.9, 'M3.7 1.2A2.1 3 0 1 0 3.9 4.3V3.3H2.3'],
  H: [3.6, 'M0 0v6M3.6 0v6M0 3h3.6'],
  I: [0, 'M0 0v6'],
  J: [2.6, 'M2.6 0v4.4A1.35 1.6 0 0 1 0 4.7'],
  L: [2.8, 'M0 0v6h2.8'],
  M: [4.4, 'M0 6V0l2.2 4L4.4 0v6'],
  N: [3.6, 'M0 6V0l3.6 6V0'],
  O: [4.2, 'M2.1 0a2.1 3 0 1 0 0 6 2.1 3 0 1 0 0-6'],
  P: [3.4, 'M0 6V0h1.7a1.7 1.7 0 0 1 0 3.4H0'],
  R: [3.5, 'M0 6V0h1.7a1.7 1.7 0 0 1 0 3.4H0M1.8 3.4 3.5 6'],
  S: [3.4, 'M3.2 1.1C2.8-.3.2-.4.2 1.5.2 3.5 3.4 2.6 3.4 4.5 3.4 6.5.3 6.3 0 4.8'],
  T: [3.6, 'M0 0h3.6M1.8 0v6'],
  U: [3.6, 'M0 0v4.1a1.8 1.9 0 0 0 3.6 0V0'],
  V: [4, 'M0 0 2 6l2-6'],
  W: [5.6, 'M0 0l1.4 6L2.8.6 4.2 6 5.6 0'],
  X: [3.6, 'M0 0l3.6 6M3.6 0 0 6'],
  Z: [3.4, 'M0 0h3.4L0 6h3.4'],
  3: [3.2, 'M.1.9C.6-.4 3-.3 3 1.5 3 3 1.3 2.9 1.3 2.9S3.2 2.8 3.2 4.4C3.2 6.4.4 6.4 0 4.9'],
  4: [3.6, 'M2.7 6V0L0 4.3h3.6'],
};

const GAP = 1.5;

function word(text: string, ink: string): string {
  const letters = [...text].map((letter) => LETTERS[letter] as [number, string]);
  const width = letters.reduce((sum, [own]) => sum + own, GAP * (letters.length - 1));
  const scale = Math.min(0.95, 14.5 / width);
  let x = 0;
  const strokes = letters.map(([own, d]) => {
    const at = x;
    x += own + GAP;
    return `<path transform="translate(${at})" d="${d}"/>`;
  });
  return `<g transform="translate(${10 - (width * scale) / 2} ${15.6 - 3 * scale}) scale(${scale})" fill="none" stroke="${ink}" stroke-width="${1.1 / scale}" stroke-linecap="round" stroke-linejoin="round">${strokes.join('')}</g>`;
}

/** A sheet with a folded corner that bears the name of its type, 20 by 24 units. */
function sheet(type: string, [ground, ink]: readonly [string, string]): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 20 24">
    <path fill="${ground}" d="M3 0h9.5L20 7.5V21a3 3 0 0 1-3 3H3a3 3 0 0 1-3-3V3a3 3 0 0 1 3-3z"/>
    <path fill="${ink}" fill-opacity=".28" d="M12.5 0 20 7.5h-5a2.5 2.5 0 0 1-2.5-2.5z"/>
    ${word(type, ink)}</svg>`;
}

/** The drawing of every file type by its name. */
export const fileTypeIcons: [name: string, svg: string][] = Object.entries(FAMILIES).flatMap(
  ([colour, types]) =>
    types
      .split(' ')
      .map((type): [string, string] => [type, sheet(type, COLOURS[colour as keyof typeof COLOURS])]),
);
