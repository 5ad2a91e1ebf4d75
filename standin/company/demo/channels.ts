import { minutesAfter } from '../time';
import { FIRST_GODAVARI_CHANNEL, godavariChannels } from './chats';
import { minutesAgo } from './chats/written';
import { GODAVARI, TARNFIELD } from './workspaces';

export interface Channel {
  id: number;
  name: string;
  /** Key of the picture in the object store. */
  picture: string | null;
  workspace: number;
  /** Employee ids. */
  members: number[];
  /** Those who were members, by employee id. */
  former: Map<number, { status: 'left' | 'removed'; at: Date }>;
  creator: number;
  /** Everyone at the company is in it, and nobody can leave. */
  general: boolean;
  deleted: Date | null;
  /** Whether the assistant can be asked there. */
  assistant: boolean;
  /** Id of the task whose chat it is; such a channel stands in no list of channels. */
  task: number | null;
}

/** What happened to a channel, as its history tells it. */
export interface ChannelLine {
  id: number;
  group: number;
  type: string;
  text: string;
  at: Date;
  /** Employee ids. */
  actor: number;
  target: number | null;
  metadata: object;
}

const everyone = [101, 102, 103, 104, 105, 106, 107, 108, 109, 110, 111, 112, 113];

export const newChannel = (
  id: number,
  name: string,
  creator: number,
  members: number[],
  more: Partial<Channel> = {},
): Channel => ({
  id,
  name,
  creator,
  members,
  picture: null,
  workspace: TARNFIELD,
  former: new Map(),
  general: false,
  deleted: null,
  task: null,
  assistant: false,
  ...more,
});

export function channels(now: Date): Channel[] {
  const at = (time: string) => minutesAfter(now, -minutesAgo(time));
  const ended = (status: 'left' | 'removed', time: string) => new Map([[101, { status, at: at(time) }]]);
  return [
    newChannel(501, 'gauge-firmware', 101, [106, 105, 102, 101, 103, 104, 111]),
    newChannel(502, 'spring-site-visits', 101, [101, 103, 105, 107, 109, 111, 112]),
    newChannel(503, 'river-board', 111, [101, 102, 104, 106, 108, 111], { assistant: true }),
    newChannel(504, 'general', 110, everyone, { general: true }),
    newChannel(505, 'depot-move', 109, [101, 103, 105, 107, 109, 110, 112]),
    newChannel(
      506,
      'calibration-questions-from-customers-and-authorities',
      112,
      [101, 102, 105, 106, 107, 108, 112],
      { assistant: true },
    ),
    newChannel(507, 'lunch', 108, everyone),
    newChannel(508, 'winter-rota', 109, [103, 107, 109], { former: ended('left', '-13 16:02') }),
    newChannel(509, 'office-plants', 110, [108, 110], { former: ended('removed', '-24 10:00') }),
    newChannel(510, 'harbour-tender-2025', 111, [101, 107, 111], { deleted: at('-78 12:00') }),
    newChannel(601, 'monsoon-desk', 201, [201, 202, 203, 204], { workspace: GODAVARI }),
    newChannel(602, 'general', 201, [201, 202, 203, 204], { workspace: GODAVARI, general: true }),
    ...godavariChannels.map((name, index) =>
      newChannel(FIRST_GODAVARI_CHANNEL + index, name, 201, [201, 202, 203], { workspace: GODAVARI }),
    ),
  ];
}
