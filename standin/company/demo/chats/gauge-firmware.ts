/*
 * Builds channel 501 from two sources: a table of short questions, which is turned into threads,
 * and a longer run of messages written out by hand. The threads are spread in first and end
 * thirteen days ago, the written messages begin ten days ago, so the whole list stands oldest
 * first without being sorted. People appear as numbers in `by`, `target`, `pinned` and the
 * reactions, and attachments as bare file names that files.ts turns into bytes and sizes. Nothing
 * checks these names and numbers against each other here, so a change to one has to be carried
 * through by hand.
 */
import type { Conversation, Written } from './written';

/** Questions of the last weeks that were answered in a thread. */
const answered: [daysAgo: number, by: number, question: string, answerer: number, answer: string][] = [
  [34, 105, 'Which gauges may I freeze this week?', 106, 'Numbers 3 to 9. The others are sold.'],
  [33, 111, 'Can a gauge tell us that its lid is open?', 106, 'It could. The switch costs eleven pence.'],
  [
    31,
    103,
    'The button is hard to press with gloves.',
    102,
    'The next lid has a bigger one. I send you a drawing.',
  ],
  [30, 104, 'Do the gauges know their own name?', 106, 'Only their number. The board knows the name.'],
  [27, 102, 'How bright is the light at noon?', 103, 'You see it if you know where it is.'],
  [26, 105, 'Two gauges in one bath talk over each other.', 106, 'Half a metre apart they are fine.'],
  [24, 106, 'Does anybody still need build 4.1.6?', 103, 'The one at Kessock weir. Please keep it.'],
  [23, 101, 'How long does a battery last at −5 °C?', 105, 'Seven months, with a reading every hour.'],
  [20, 111, 'Who answers the phone when a gauge calls for help?', 104, 'Yusuf. At night whoever is on duty.'],
  [19, 103, 'The seal of number 12 is gone.', 105, 'Come by, I have a bag of them.'],
  [
    17,
    104,
    'Why do some readings come twice?',
    106,
    'The first one got no answer in time. Keep the later one.',
  ],
  [16, 102, 'May the label say “water” in four languages?', 101, 'Yes, if it still fits under the lid.'],
  [13, 105, 'The salt chamber is free on Friday.', 106, 'Then number 2 goes in. Thank you.'],
];

/**
 * A row becomes one question at 10:15 with a single reply at 10:40 on the same day. The first row
 * gives a message by 105 at '-34 10:15', answered by 106 at '-34 10:40'. Days are written as
 * positive numbers and get their minus here. The order of the rows is kept, so they have to run
 * from the oldest to the latest, as they do from 34 to 13. Asker and answerer are both plain
 * numbers, and swapping them raises no type error.
 */
const threads = answered.map(
  ([days, by, text, answerer, answer]): Written => ({
    by,
    at: `-${days} 10:15`,
    text,
    replies: [{ by: answerer, at: `-${days} 10:40`, text: answer }],
  }),
);

/**
 * Replies keep their own clock and may be later than the next message in the channel: the thread
 * of 10:57 runs to 11:22, past the two messages of 11:19. Those two share a minute, so their place
 * in the list is what keeps the question before "He leaves at one." The code block at 09:41 starts
 * at the left edge because indentation would become part of the text, and its backticks are
 * escaped to keep the string open. The voice note takes its duration from spokenNotes by name.
 * Both mentions of bracket-2019.pdf lead to the same stored object.
 */
export const gaugeFirmware: Conversation = {
  with: 501,
  unread: 2,
  lines: [
    { by: 101, at: '-60 09:00', type: 'group_created', text: 'Ines Halvorsen created this channel' },
    {
      by: 101,
      at: '-14 09:30',
      type: 'member_added',
      text: 'Ines Halvorsen added Mateus Barreto to the channel',
      target: 104,
    },
  ],
  messages: [
    ...threads,
    {
      by: 102,
      at: '-10 13:15',
      text: 'Could the bracket carry the name of the river? People ask Owen every time.',
    },
    {
      by: 106,
      at: '-9 10:20',
      text: 'The build for everyone who has to go back.',
      files: ['gauge-4.2.0.zip'],
    },
    { by: 104, at: '-8 09:41', text: 'Joost, ten more brackets with the next crate, please.' },
    { by: 105, at: '-6 09:12', files: ['voice_091200.wav'], pinned: [105] },
    {
      by: 106,
      at: '-3 10:05',
      text: 'The drawing of the bracket from 2019. The cable on it is wrong.',
      files: ['bracket-2019.pdf'],
    },
    {
      by: 111,
      at: '-3 15:15',
      text: 'How long may a gauge stay silent before the board says so? Today it is an hour, and the harbour asks for ten minutes.',
      replies: [
        { by: 101, at: '-3 15:22', text: 'Ten minutes is a short time for a radio on a hill.' },
        {
          by: 104,
          at: '-3 15:40',
          text: 'Ten minutes means nine alerts on a windy night. I would say half an hour, and ten minutes where somebody is on duty.',
        },
      ],
    },
    {
      by: 106,
      at: '-2 14:20',
      text: '@all 4.2.1 goes out on Friday at eleven. Until then every gauge on a river stays on 4.1.8, also when somebody asks nicely. Whoever is on site before that loads it by hand and writes the number of the gauge into GF-118.',
      edited: true,
      pinned: [106, 101],
    },
    {
      by: 105,
      at: '-2 16:31',
      text: 'A bracket that shakes gives wrong readings in the first hour. Tighten it before the restart, not after.',
      files: ['bracket.svg'],
    },
    {
      by: 111,
      at: '-2 17:02',
      text: 'What they sent us, with what they said.',
      files: ['radio-module-data-sheet-with-our-notes-from-the-meeting-with-the-supplier-in-february.pdf'],
    },
    {
      by: 105,
      at: '-1 16:52',
      text: 'Cold chamber is done. Eleven of twelve gauges came back after the restart. Number 7 stayed silent, and it is the only one on build 4.2.0.',
      reactions: [['👍', [101, 103, 106]]],
    },
    {
      by: 105,
      at: '-1 16:53',
      text: 'The full log is in GF-118.',
      files: ['cold-chamber-log.csv', 'restart-number-7.txt'],
    },
    { by: 106, at: '-1 17:06', text: 'Thank you, Hana. I’ll open it up in the morning.' },
    {
      by: 102,
      at: '09:02',
      text: 'Does the status light need a fourth colour for this, or can it stay amber?',
      files: ['status-light.png'],
    },
    { by: 106, at: '09:04', text: 'Amber is right.' },
    {
      by: 106,
      at: '09:41',
      text: `Found it. We ask for the time before the radio has power. In the cold that takes longer.

\`\`\`c
// wait for the radio rail, not for the clock
while (rail_mv(RADIO) < 3100) {
  if (elapsed_ms() > 2500) return ERR_NO_POWER;
}
\`\`\``,
      replies: [
        { by: 101, at: '09:46', text: 'So it was never the battery.' },
        { by: 105, at: '09:50', text: 'Send me the build, the chamber is free until one.' },
        { by: 106, at: '09:58', files: ['gauge-4.2.1.zip'] },
        {
          by: 101,
          at: '10:04',
          text: 'And how to load it, for whoever is on site.',
          files: ['loading-4.2.1-on-site.pdf'],
        },
        {
          by: 105,
          at: '10:31',
          text: 'Twelve of twelve with the longer wait, at −12 °C and from an empty battery.',
        },
        { by: 104, at: '10:48', text: 'Then number 7 can come back on the board. I’ll take the note off.' },
      ],
    },
    {
      by: 103,
      at: '10:57',
      text: 'Ardle Bridge this morning. The post is straight, the water stands at 1.42 m, and the old bracket still fits.',
      files: ['ardle-bridge.jpg'],
      reactions: [
        ['👍', [101, 102, 105, 106]],
        ['✅', [111]],
      ],
      replies: [
        { by: 105, at: '11:01', text: 'Does the lid still close over the new radio?' },
        {
          by: 103,
          at: '11:04',
          text: 'Just. The cable has to run the other way round, the drawing is wrong there.',
          files: ['bracket-2019.pdf'],
        },
        {
          by: 101,
          at: '11:08',
          text: 'Then the bracket stays. That saves Joost a trip.',
          reactions: [['👍', [103, 105]]],
        },
        { by: 106, at: '11:20', text: '@103 please write down the number of the radio before you close it.' },
        { by: 103, at: '11:22', text: '4417 B. Closing it now.' },
      ],
    },
    { by: 105, at: '11:19', text: '@101 can we put 4.2.1 on the Ardle gauge while Owen is on site?' },
    { by: 105, at: '11:19', text: 'He leaves at one.' },
  ],
};
