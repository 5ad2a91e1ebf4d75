/** What is said in the office, and with the authorities. */
import type { Conversation } from './written';

/**
 * The fence is part of the text, with its backticks escaped. The calibration channel puts a blank
 * line before it, so that the fence opens at the start of a line and is read as a diagram.
 */
const WHO_ANSWERS = `\`\`\`mermaid
flowchart TD
  A[Question] --> B{About the zero?}
  B -- yes --> C[Hana]
  B -- no --> D{In the cold?}
  D -- yes --> E[Tomasz]
  D -- no --> F[Konstantinos]
\`\`\``;

/**
 * The number 504 is also the group a message in depotMove was forwarded from. Most of the talk
 * hangs on order: "Mine." at 11:04 answers the question of 11:02 in the channel itself, while the
 * reply of 11:07 sits in the thread, so nothing should come between the two messages. The pair at
 * 09:15 shares a minute and also reads in list order. A reaction can carry a third entry, here
 * 'welcome', beside the emoji and the people. The shortcodes between colons are left as typed and
 * are not turned into emoji here. The PDF of the mileage form is made from its lines in texts.ts.
 */
export const general: Conversation = {
  with: 504,
  lines: [
    {
      by: 111,
      at: '-3 08:55',
      type: 'member_added',
      text: 'Chidi Nwosu added Rosalind Pike to the channel',
      target: 107,
    },
    {
      by: 109,
      at: '-1 16:11',
      type: 'group_image_updated',
      text: 'Joost van der Meulen changed the channel photo',
    },
  ],
  messages: [
    {
      by: 110,
      at: '-8 11:24',
      text: 'Mileage forms are on the shelf beside the printer again.',
      files: ['mileage.pdf'],
    },
    {
      by: 107,
      at: '-3 09:12',
      text: 'Good morning from the other side of the desk. I am in the office Tuesday to Thursday and answer here on the other days.',
      reactions: [
        ['👋', [101, 102, 103, 104, 105, 111], 'welcome'],
        ['☀️', [110]],
      ],
    },
    { by: 102, at: '-3 09:14', text: ':clap::partyparrot::clap:' },
    {
      by: 109,
      at: '-1 16:05',
      text: '@all Vans and spare gauges go to Kiln Lane on the 27th, the test lab follows on the Monday after. Please label what is yours.',
      edited: true,
      pinned: [109],
      reactions: [['✅', [101, 102, 103, 105, 106, 107, 110]]],
      replies: [
        { by: 110, at: '-1 16:12', text: 'Does the printer count as mine?' },
        { by: 109, at: '-1 16:13', text: 'Only if you carry it.' },
        { by: 105, at: '-1 16:20', text: 'The chamber weighs 340 kg. It needs a label and a crane.' },
        { by: 101, at: '-1 16:24', text: 'Owen has a crane until Friday.' },
        { by: 103, at: '-1 16:31', text: 'I have a crane until Thursday.' },
        { by: 105, at: '-1 16:32', text: 'Then the chamber moves on Wednesday.' },
        { by: 107, at: '-1 17:02', text: 'I label the two boxes under my old desk.' },
        { by: 112, at: '-1 17:20', text: 'Who takes the telephone?' },
        { by: 109, at: '-1 17:40', text: 'Me. It rings in the van until the line is there.' },
      ],
    },
    { by: 110, at: '09:15', text: 'Mileage forms for March: send yours by the 20th.' },
    { by: 110, at: '09:15', text: 'It will be paid with this month’s salary.', edited: true },
    {
      by: 104,
      at: '11:02',
      text: 'Who keeps a battery in the fridge?',
      replies: [{ by: 105, at: '11:07', text: 'Second shelf, behind the milk. Please leave it there.' }],
    },
    {
      by: 105,
      at: '11:04',
      text: 'Mine. It has to learn what winter is.',
      reactions: [
        ['😂', [101, 104, 110]],
        ['❄️', [106]],
      ],
    },
  ],
};

export const calibration: Conversation = {
  with: 506,
  lines: [{ by: 112, at: '-40 10:00', type: 'group_created', text: 'Yusuf Demirel created this channel' }],
  messages: [
    {
      by: 112,
      at: '-12 11:24',
      text: 'The harbour authority asks how often a gauge at a bridge is calibrated.',
    },
    {
      by: 108,
      at: '08:50',
      text: `> Your gauge at Lower Ardle stands 4 cm above ours. Which one is right?

The harbour authority asked again. What do we answer?`,
    },
    {
      by: 105,
      at: '09:04',
      text: `## Both are right

They measure from another zero. ~~It is the board.~~ It is the map:

| Gauge | Our zero | Their zero | Difference |
| --- | ---: | ---: | ---: |
| Ardle Bridge | 12.40 m | 12.36 m | +4 cm |
| Lower Ardle | 11.02 m | 10.98 m | +4 cm |
| Upper Tarn | 48.75 m | 48.75 m | none |

1. Read the staff board, not the display.
2. Add what the label in the box says:
   - Ardle and below: \`offset = 4\`
   - Everywhere else: nothing
3. Send **both** values. They like that.`,
    },
    {
      by: 106,
      at: '09:22',
      text: `Or let the report do it, from 4.2.1 on:

\`\`\`c
// centimetres above the zero of the authority
int level_for(const gauge_t *g, int level) {
  return level + g->offset; // 4 below the Ardle weir
}
\`\`\``,
    },
    { by: 101, at: '09:30', text: '@GPT who answers which question?' },
    { by: -1, at: '09:30', text: `This is how the last forty were answered:\n\n${WHO_ANSWERS}` },
    {
      by: 102,
      at: '09:41',
      text: `Then the help page needs these. Tell me what is missing:

- Why does my gauge show another level than the authority?
- What does the amber light mean?
- How often does a gauge report?
- Can I move a gauge myself?
- How long does the battery last in winter?
- What happens when the water is over the board?
- Where do I see the readings of last year?
- Who gets the flood alert?
- How do I change a phone number?
- Why are there two readings at half past two in March?
- May I paint the post?
- Does it mind salt water?
- What does a visit cost?
- How do I read the staff board at night?
- Why did my gauge call at four in the morning?
- Where is the nearest spare one?`,
    },
  ],
};

/**
 * The message of 10:05 mixes kinds on purpose of its names alone: by their extensions the five
 * files become one pdf, three plain files and one image. Their bytes come from different places.
 * The PDF is made from lines and the two CSV files from generated readings, both in texts.ts, and
 * the Word file is zipped in files.ts. The names have to match those keys to the letter. The
 * release notes at 10:22 go out with no text at all, so a message may consist of files alone.
 * Links are plain words inside the text, with no field of their own.
 */
export const riverBoard: Conversation = {
  with: 503,
  unread: 1,
  lines: [{ by: 111, at: '-90 10:00', type: 'group_created', text: 'Chidi Nwosu created this channel' }],
  messages: [
    {
      by: 104,
      at: '-3 11:24',
      text: 'The map greys out readings that are older than a day.',
      files: ['two-rivers.svg'],
    },
    {
      by: 111,
      at: '04:24',
      text: 'A gauge that moved three times in a night sent nine alerts. Two would have done.',
    },
    {
      by: 104,
      at: '08:40',
      text: 'How others put two rivers on one chart, from minute nine: https://www.youtube.com/watch?v=Tr2rVrs1ChT',
    },
    {
      by: 111,
      at: '09:48',
      text: 'The harbour has the spring tides online. We can take the times from there: https://www.brackwater-harbour.org/tides',
    },
    {
      by: 102,
      at: '10:05',
      text: 'For the review at half past two:',
      files: [
        'river-board-review.pdf',
        'levels-february.csv',
        'chart-colours-second-round.docx',
        'alerts-of-the-night-of-march-8.csv',
        'battery-chart.svg',
      ],
    },
    { by: 106, at: '10:22', files: ['release-4.2.1.md'] },
    {
      by: 104,
      at: '11:08',
      text: 'The new board is up on the test machine: https://board.test.tarnfield.com/rivers/tarn?compare=ardle',
    },
    {
      by: 102,
      at: '11:22',
      text: 'Thank you. Next to it, the chart of the authority: https://www.tarn-valley.org/levels',
    },
  ],
};
