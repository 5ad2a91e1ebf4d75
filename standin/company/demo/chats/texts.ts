/** Files that are words and numbers. */

/** Lines of PDF documents. */
export const documents: Record<string, string[]> = {
  'loading-a-build.pdf': [
    'How to load a build on site',
    '',
    '1. Open the box and hold the button for three seconds.',
    '2. Wait for the green light. It takes a minute.',
    '3. Write the number of the gauge into the task.',
  ],
  'loading-4.2.1-on-site.pdf': [
    'Loading 4.2.1 on site',
    '',
    'As before, but wait for the second green light.',
  ],
  'bracket-2019.pdf': ['Bracket for old posts', '', 'Two bolts, M8. The cable runs on the left.'],
  'crane-offer.pdf': ['Crane for Ardle Bridge', '', 'One day, with driver: 940.00 GBP'],
  'river-board-review.pdf': ['River board, review', '', 'Two gauges on one chart', 'What the harbour sees'],
  'shelves-kiln-lane.pdf': ['Shelves at Kiln Lane', '', 'Each letter is a wall, each number a board.'],
  'mileage.pdf': ['Mileage', '', 'Name ______________   Van ______   Miles ______'],
  'radio-module-data-sheet-with-our-notes-from-the-meeting-with-the-supplier-in-february.pdf': [
    'Radio module',
    '',
    'Supply 3.1 V to 3.6 V. Below -10 C allow 2.5 s before the first word.',
  ],
};

export const texts: Record<string, string> = {
  'release-4.2.1.md': `# Release 4.2.1

For all gauges of the fourth series.

## Mended

- A gauge reports again after a restart in the cold
- The amber light goes out once the radio is awake
- The daily report says that a restart took place

## New

- Levels above the zero of the authority, with \`offset\`
- Readings every five minutes while the water rises

## How to load it

1. Open the box, hold the button for three seconds, wait for green.
2. Write the number of the gauge into the task.

## Known

- The light is hard to see in the sun
- Gauges of the third series stay on 3.9
`,
  'restart-number-7.txt': Array.from(
    { length: 60 },
    (_, index) => `${String(index).padStart(4, '0')} ms  radio rail ${Math.min(3300, index * 60)} mV`,
  ).join('\n'),
};

/** A week of readings, one every hour. */
function readings(head: string, base: number): string {
  // 168 hours are seven days of 24.
  const rows = Array.from({ length: 168 }, (_, hour) => {
    // A slow wave of about 57 hours with a small one of about 13 on top. Together they stay within
    // 0.25 of the base.
    const level = base + 0.2 * Math.sin(hour / 9) + 0.05 * Math.sin(hour / 2);
    // Days count from 1 and hours from 00. Hour 30 on a base of 1.42 gives "2,06:00,1.41".
    return `${Math.floor(hour / 24) + 1},${String(hour % 24).padStart(2, '0')}:00,${level.toFixed(2)}`;
  });
  // The empty last entry ends the file with a line break.
  return [head, ...rows, ''].join('\n');
}

/**
 * The tables share one curve and differ in base and heading, so the second chamber log lies two
 * degrees below the first throughout. A heading needs three columns to fit the rows. No chance is
 * involved: each load gives the same numbers.
 */
export const tables: Record<string, string> = {
  'cold-chamber-log.csv': readings('day,time,degrees', -12),
  'cold-chamber-march-11.csv': readings('day,time,degrees', -14),
  'levels-february.csv': readings('day,time,metres', 1.42),
  'alerts-of-the-night-of-march-8.csv': readings('day,time,metres', 2.6),
};
