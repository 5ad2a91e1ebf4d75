/** What is said about posts, vans and crates. */
import type { Conversation } from './written';

/**
 * A time such as '-6 11:24' counts days back, and a bare '06:24' is today. Messages stand oldest
 * first, from six days ago to 11:23 this morning, so a new one goes in at its own time. File names
 * are plain keys: crane-offer.pdf gets its bytes from the list of documents in texts.ts, so a
 * rename has to happen in both places, or the attachment loses its size. The number 502 is also
 * named by a forwarded picture in depotMove.
 */
export const siteVisits: Conversation = {
  with: 502,
  unread: 3,
  lines: [{ by: 101, at: '-30 08:40', type: 'group_created', text: 'Ines Halvorsen created this channel' }],
  messages: [
    {
      by: 103,
      at: '-6 11:24',
      text: 'The crane for Ardle Bridge is confirmed. The road permit is not.',
      files: ['crane-offer.pdf'],
    },
    {
      by: 107,
      at: '-2 11:24',
      text: 'Four of the upper Tarn gauges stand below the weir now. @103 knows the way.',
    },
    {
      by: 109,
      at: '06:24',
      text: 'Two vans are ready. The spare bracket for the bridge lies in the blue one.',
    },
    {
      by: 103,
      at: '08:12',
      text: 'Off we go. Four posts today, the crane is at Ardle Bridge from nine.',
      files: ['van.svg'],
    },
    { by: 111, at: '08:15', text: 'Drive carefully. The upper road still has ice in the shade.' },
    {
      by: 103,
      at: '09:24',
      text: 'The post goes in. The second one is from the crane driver, I could not open it.',
      files: ['crane.webm', 'crane-driver.mov'],
    },
    {
      by: 112,
      at: '09:36',
      text: 'Upper Tarn is done, and we were early enough for the sun.',
      files: [
        'upper-tarn.svg',
        'gauge-open.svg',
        'staff.svg',
        'crane.svg',
        'upper-weir.svg',
        'ardle-level.svg',
        'weir.svg',
      ],
      reactions: [
        ['👍', [101, 103, 107, 111]],
        ['⛰️', [105, 109]],
      ],
    },
    {
      by: 103,
      at: '10:41',
      text: 'Six seconds of the weir, for the page about high water.',
      files: ['weir.webm', 'weir-from-above.mp4'],
    },
    { by: 107, at: '10:44', text: 'That is the one. @102 can it run behind the headline?' },
    {
      by: 103,
      at: '11:23',
      text: 'Eleven gauges in two days, if the weather holds. @101 do you take the upper Tarn?',
    },
  ],
};

/**
 * Plurals throughout, because the amount put before them in a row starts at 2.
 */
const parts = [
  'spare gauges, build 4.1.8',
  'brackets for the old posts',
  'staff boards, one metre',
  'radio boards, tested',
  'antennas with cable',
  'solar panels, 20 W',
  'boxes of screws and seals',
  'batteries, charged',
];
/**
 * Six names against eight parts: a part and a driver meet again after 24 rows.
 */
const drivers = ['Hana', 'Mateus', 'Greta', 'Yusuf', 'Owen', 'Tomasz'];

/** A list longer than anybody reads at once. */
const shelves = Array.from({ length: 93 }, (_, index) => {
  // Twelve boards to a letter: index 0 is A1, 11 is A12, 12 is B1, and the last one, 92, is H9.
  // Eight letters reach as far as 96 rows; a longer list needs more letters, or the name starts
  // with "undefined".
  const shelf = `${'ABCDEFGH'[Math.floor(index / 12)]}${(index % 12) + 1}`;
  // The van changes after each twenty rows: 0 to 19 go in the first, 20 to 39 in the second, 40 to
  // 59 in the first again.
  const van = Math.floor(index / 20) % 2 ? 'second' : 'first';
  // Amounts run from 2 to 24 and look mixed, because steps of 7 visit all 23 remainders before one
  // repeats. Index 25 gives "Shelf C2: 16 brackets for the old posts, second van, Mateus".
  return `Shelf ${shelf}: ${((index * 7) % 23) + 2} ${parts[index % parts.length]}, ${van} van, ${drivers[index % drivers.length]}`;
}).join('\n');

/**
 * Three shapes of a forwarded message: from a group with a caption, from a group without text of
 * its own, and from a person with no group. The groups 504 and 502 are the `with` numbers of
 * general and siteVisits, so they change together.
 */
export const depotMove: Conversation = {
  with: 505,
  lines: [
    { by: 109, at: '-20 08:05', type: 'group_created', text: 'Joost van der Meulen created this channel' },
  ],
  messages: [
    { by: 109, at: '-4 11:24', text: 'Labels for the spare gauges are in crate 3.' },
    {
      by: 110,
      at: '09:20',
      text: 'The roller door is mended and the keys are in the safe. We can bring the first van on Thursday.',
      forwards: { by: 109, group: 504, caption: 'From the landlord, this morning:' },
    },
    {
      by: 103,
      at: '09:33',
      files: ['kiln-lane-hall.jpg'],
      forwards: { by: 103, group: 502 },
    },
    {
      by: 109,
      at: '09:50',
      text: 'The plan of the shelves. Each letter is a wall, each number a board.',
      files: ['shelves-kiln-lane.pdf', 'kiln-lane.svg'],
      forwards: { by: 110 },
      reactions: [['👍', [101, 105]]],
    },
    { by: 109, at: '10:02', text: shelves },
  ],
};

/**
 * Someone who leaves is both `by` and `target`, while an added member has a `target` other than
 * `by`. Lines and messages are separate lists that meet through their times: the leaving at 16:02
 * falls after the thanks of 14:34 and before the message about the shovels.
 */
export const winterRota: Conversation = {
  with: 508,
  lines: [
    { by: 109, at: '-150 08:00', type: 'group_created', text: 'Joost van der Meulen created this channel' },
    { by: 101, at: '-13 16:02', type: 'member_left', text: 'Ines Halvorsen left the channel', target: 101 },
  ],
  messages: [
    {
      by: 109,
      at: '-13 14:10',
      text: 'The last van is back. Winter tyres are in crate 9, the keys with Greta.',
    },
    {
      by: 107,
      at: '-13 14:34',
      text: 'Thank you for a winter without a missed reading. The rota for spring is in spring-site-visits.',
    },
    { by: 109, at: '-5 09:00', text: 'The shovels stay in the vans until May.' },
  ],
};
