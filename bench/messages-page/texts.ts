/** Messages as a company writes them; `%` is a number that tells them apart. */
const FORMATTED = [
  'The post at **Ardle Bridge** is straight, the water stands at *1.42 m*. Photo % follows.',
  '@5 can you look at gauge `%` before ten? It says `ERR_NO_POWER` again.',
  '> Your gauge at Lower Ardle stands % cm above ours.\nThe *harbour authority* asked again. What do we answer, @12?',
  'Order for tomorrow:\n- % brackets\n- two staff boards\n- **the long ladder**\nI take the van.',
  '1. Read the staff board, not the display.\n2. Add what the label says: `offset = %`\n3. Send both values.',
  'They measure from another zero. ~~It is the board.~~ See [the map](https://maps.tarnfield.com/zero/%) 👍',
  '```c\nint level_for(const gauge_t *g, int level) {\n    return level + g->offset; // %\n}\n```',
  '| Gauge | Our zero | Their zero |\n|---|--:|--:|\n| Ardle Bridge | 12.40 m | 12.36 m |\n| Lower Ardle | % m | 10.98 m |',
];

const PLAIN = [
  'Drive carefully. The upper road still has ice in the shade, said the %.',
  '@12 thank you! I’ll open number % up in the morning.',
  'Off we go. Four posts today, the crane is at Ardle Bridge from % on.',
  'Done ✅ All % gauges came back after the restart.',
];

/**
 * Takes the samples in turn and puts the index in place of each percent sign. With the eight
 * formatted ones, text 9 is the second sample and asks about gauge 9. Every sample has such a
 * sign, so no two texts are equal and nothing remembered by its text can be used again. Without
 * samples the texts are empty.
 */
const texts = (samples: readonly string[], count: number): string[] =>
  Array.from({ length: count }, (_, n) => (samples[n % samples.length] ?? '').replaceAll('%', String(n)));

export const formattedTexts = (count: number) => texts(FORMATTED, count);
/**
 * Eight formatted and four plain samples make a cycle of twelve: text 20 is the first plain one,
 * since 20 % 12 is 8.
 */
export const mixedTexts = (count: number) => texts([...FORMATTED, ...PLAIN], count);
