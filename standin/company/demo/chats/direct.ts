/** What two colleagues say to each other. */
import type { Conversation } from './written';

export const direct: Conversation[] = [
  {
    with: [101, 103],
    unread: 1,
    messages: [
      {
        by: 101,
        at: '-2 11:24',
        text: 'Two pages on how to load a build on site. Try them without calling me.',
        files: ['loading-a-build.pdf'],
        reactions: [['👍', [103]]],
      },
      {
        by: 103,
        at: '-1 09:24',
        text: 'Worked without help. The gauge needs a minute before the light turns green.',
      },
      { by: 103, at: '07:31', files: ['voice_073100.wav'] },
      { by: 101, at: '07:40', files: ['voice_074000.wav'] },
      {
        by: 101,
        at: '07:40',
        text: 'Yes, take the long ladder. And the thermos, it is minus four up there.',
      },
      {
        by: 103,
        at: '10:49',
        text: 'The key safe at the weir has a new code. I will give it to you in person.',
      },
      {
        by: 103,
        at: '10:58',
        text: 'This is what number 7 sounds like when it wakes up:',
        files: ['voice_105800.wav'],
      },
      { by: 101, at: '11:03', text: 'That is the relay. Can you hold the phone closer?' },
      { by: 103, at: '11:12', files: ['voice_111200.wav'] },
    ],
  },
  {
    with: [101, 104],
    messages: [
      {
        by: 104,
        at: '10:02',
        text: 'Two people in Lower Ardle got the flood alert twice last night. Can you look?',
      },
      {
        by: 101,
        at: '10:05',
        text: 'Both come from the old list. I take them out and ask @107 to call the two people.',
        reactions: [['👍', [104]]],
      },
      { by: 104, at: '10:09', deleted: true },
      { by: 104, at: '11:09', text: 'Thank you. Do you have the pictures of the alert?' },
    ],
  },
  {
    with: [101, 105],
    messages: [
      { by: 105, at: '11:05', text: 'The chamber is free until one. Which gauge shall I take?' },
      {
        by: 101,
        at: '11:07',
        text: 'Number 7, please, with 4.2.1. The log of last night comes in a second.',
      },
    ],
  },
  {
    with: [101, 106],
    messages: [
      { by: 106, at: '10:58', text: 'Do you want the long explanation or the short one?' },
      { by: 101, at: '10:59', text: 'The short one, and then the long one.' },
    ],
  },
  {
    with: [101, 107],
    messages: [
      {
        by: 107,
        at: '-3 11:24',
        text: 'Number 7 reads four centimetres high since the flood. Is it the post or the gauge?',
      },
      {
        by: 107,
        at: '10:50',
        text: 'Are you still at the river, or back in the office? This one is for you:',
      },
      { by: 107, at: '10:50', files: ['the-post-after-the-flood.jpg'] },
      { by: 101, at: '10:52', text: 'On the train, in the long tunnel. I’ll call you from the station.' },
    ],
  },
  {
    with: [101, 102],
    messages: [
      {
        by: 102,
        at: '06:24',
        text: 'Two gauges on one chart: I would keep the second one thinner.',
        files: ['two-rivers.svg'],
      },
      {
        by: 101,
        at: '06:36',
        text: 'Yes. And its name at the end of the line.',
        reactions: [['👍', [102]]],
      },
    ],
  },
  {
    with: [101, 108],
    messages: [{ by: 108, at: '-1 15:10', text: 'February is complete. 99.2 percent of all readings came.' }],
  },
  {
    with: [101, 109],
    messages: [{ by: 101, at: '-2 15:40', text: 'Is there room for me in the second van on Thursday?' }],
  },
  {
    with: [101, 110],
    messages: [
      { by: 110, at: '-6 12:00', text: 'Your mileage form has a coffee stain where the miles should be.' },
    ],
  },
  // Two people of one name, who are easily taken for each other.
  {
    with: [101, 112],
    messages: [{ by: 112, at: '-7 09:20', text: 'The harbour authority called. They were friendly.' }],
  },
  {
    with: [101, 113],
    messages: [
      {
        by: 113,
        at: '-9 16:45',
        text: 'I am the Yusuf who drives the vans. The other one answers the phone.',
      },
    ],
  },
];
