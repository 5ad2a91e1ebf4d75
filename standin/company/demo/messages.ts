import { minutesAfter } from '../time';
import { channels } from './channels';

export interface Attachment {
  /** Key in the object store. */
  file_url: string;
  file_name: string;
  type: 'image' | 'video' | 'voice' | 'pdf' | 'file';
  /** Seconds of a voice note. */
  duration?: number;
  /** Bytes. */
  file_size?: number;
}

/** The answers to a message, which are messages themselves. */
export interface Thread {
  id: number;
  /** Id of the message. */
  parent: number;
  creator: number;
  at: Date;
}

/** One employee keeps a message at hand for everybody in its chat. */
export interface Pin {
  id: number;
  message: number;
  employee: number;
  at: Date;
}

export interface Reaction {
  employee: number;
  emoji: string;
  /** Name of one of the company's own emoji. */
  custom: string | null;
}

export interface Message {
  id: number;
  /** Employee id, as the receiver's. */
  sender: number;
  /** The channel that it was written to; otherwise it has a receiver. */
  group: number | null;
  receiver: number | null;
  /** The thread that it answers in. */
  thread: number | null;
  /** Whoever is mentioned stands there as `@101`. */
  text: string;
  /** What it mainly is: `text`, the type of its only file, or `attachment` for several. */
  type: string;
  attachments: Attachment[];
  at: Date;
  /** Everyone it was sent to, with when they read it. */
  readers: Map<number, Date | null>;
  reactions: Reaction[];
  edited: boolean;
  deleted: Date | null;
  /** The message that it passes on, as it was then. */
  forwarded: { message: number; sender: number; group: number | null; text: string; caption: string } | null;
}

export const newMessage = (
  given: Pick<Message, 'id' | 'sender' | 'text' | 'at' | 'readers'> & Partial<Message>,
): Message => ({
  group: null,
  receiver: null,
  thread: null,
  type: 'text',
  attachments: [],
  reactions: [],
  edited: false,
  deleted: null,
  forwarded: null,
  ...given,
});

type Row = [minutesAgo: number, sender: number, text: string, ...files: string[]];

const HOUR = 60;
const DAY = 24 * HOUR;

const inChannels: Record<number, Row[]> = {
  501: [
    [
      DAY + 19 * HOUR,
      105,
      'Cold chamber is done. Eleven of twelve gauges came back after the restart. Number 7 stayed silent, and it is the only one on build 4.2.0.',
    ],
    [DAY + 18.9 * HOUR, 105, 'The full log is in GF-118.', 'cold-chamber-log.csv'],
    [DAY + 18 * HOUR, 106, 'Thank you, Hana. I’ll open it up in the morning.'],
    [
      3.5 * HOUR,
      102,
      'Does the status light need a fourth colour for this, or can it stay amber?',
      'status-light.png',
    ],
    [3.4 * HOUR, 106, 'Amber is right.'],
    [
      2.8 * HOUR,
      106,
      'Found it. We ask for the time before the radio has power. In the cold that takes longer.',
    ],
    [
      90,
      103,
      'Ardle Bridge this morning. The post is straight, the water stands at 1.42 m, and the old bracket still fits.',
      'ardle-bridge.jpg',
    ],
    [14, 105, '@101 can we put 4.2.1 on the Ardle gauge while Owen is on site?'],
    [13, 105, 'He leaves at one.'],
  ],
  502: [
    [6 * DAY, 103, 'The crane for Ardle Bridge is confirmed. The road permit is not.', 'crane-offer.pdf'],
    [2 * DAY, 107, 'Four of the upper Tarn gauges stand below the weir now. @103 knows the way.'],
    [5 * HOUR, 109, 'Two vans are ready. The spare bracket for the bridge lies in the blue one.'],
    [40, 103, 'Eleven gauges in two days, if the weather holds. @101 do you take the upper Tarn?'],
  ],
  503: [
    [3 * DAY, 104, 'The map greys out readings that are older than a day.', 'river-board.mov'],
    [7 * HOUR, 111, 'A gauge that moved three times in a night sent nine alerts. Two would have done.'],
  ],
  504: [[8 * DAY, 110, 'Mileage forms are on the shelf beside the printer again.', 'mileage.xlsx']],
  505: [[4 * DAY, 109, 'Labels for the spare gauges are in crate 3.']],
  506: [[12 * DAY, 112, 'The harbour authority asks how often a gauge at a bridge is calibrated.']],
  507: [[150, 108, 'Soup at half past twelve. There is enough for nine.']],
  601: [[5 * HOUR, 201, '@203 which gauge would you put at the new ghat?']],
};

/** Between two colleagues, by their ids. */
const direct: Record<string, Row[]> = {
  '101_103': [
    [
      2 * DAY,
      101,
      'Two pages on how to load a build on site. Try them without calling me.',
      'loading-a-build.pdf',
    ],
    [26 * HOUR, 103, 'Worked without help. The gauge needs a minute before the light turns green.'],
    [35, 103, 'The key safe at the weir has a new code. I will give it to you in person.'],
  ],
  '101_102': [
    [5 * HOUR, 102, 'Two gauges on one chart: I would keep the second one thinner.', 'two-gauges.png'],
    [4.8 * HOUR, 101, 'Yes. And its name at the end of the line.'],
  ],
  '101_107': [
    [3 * DAY, 107, 'Number 7 reads four centimetres high since the flood. Is it the post or the gauge?'],
  ],
};

const TYPES: Record<string, Attachment['type']> = {
  png: 'image',
  jpg: 'image',
  mov: 'video',
  pdf: 'pdf',
};

function attachmentOf(name: string): Attachment {
  return {
    file_url: `chat/${name}`,
    file_name: name,
    type: TYPES[name.slice(name.lastIndexOf('.') + 1)] ?? 'file',
  };
}

/** Everyone has read what is older than an hour. */
export function messages(now: Date): Message[] {
  const groups = channels(now);
  const lately = minutesAfter(now, -HOUR);
  const write = ([ago, sender, text, ...files]: Row, receivers: number[], place: Partial<Message>) => {
    const at = minutesAfter(now, -ago);
    const attachments = files.map(attachmentOf);
    const readers = new Map(
      receivers.filter((id) => id !== sender).map((id) => [id, at < lately ? at : null]),
    );
    const type = attachments[0]?.type ?? 'text';
    return newMessage({ id: 0, sender, text, at, readers, attachments, type, ...place });
  };
  const all = [
    ...Object.entries(inChannels).flatMap(([id, rows]) => {
      const group = Number(id);
      const members = groups.find((channel) => channel.id === group)?.members ?? [];
      return rows.map((row) => write(row, members, { group }));
    }),
    ...Object.entries(direct).flatMap(([key, rows]) => {
      const pair = key.split('_').map(Number);
      return rows.map((row) => write(row, pair, { receiver: pair.find((id) => id !== row[1]) }));
    }),
  ];
  return all
    .sort((one, other) => one.at.getTime() - other.at.getTime())
    .map((message, index) => ({ ...message, id: 2001 + index }));
}
