import { minutesAfter } from '../time';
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

const everyone = [101, 102, 103, 104, 105, 106, 107, 108, 109, 110, 111, 112];

export function channels(now: Date): Channel[] {
  const channel = (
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
    ...more,
  });
  const daysAgo = (days: number) => minutesAfter(now, -days * 24 * 60);
  return [
    channel(501, 'gauge-firmware', 106, [101, 102, 103, 104, 105, 106, 111]),
    channel(502, 'spring-site-visits', 101, [101, 103, 105, 107, 109, 112]),
    channel(503, 'river-board', 111, [101, 102, 104, 108, 111]),
    channel(504, 'general', 110, everyone, { general: true }),
    channel(505, 'depot-move', 109, [101, 103, 105, 107, 109, 112]),
    channel(506, 'calibration-questions-from-customers-and-authorities', 112, [101, 105, 107, 108, 112]),
    channel(507, 'lunch', 108, everyone),
    channel(508, 'bracket-trials', 103, [102, 103, 105], {
      former: new Map([[101, { status: 'left', at: daysAgo(9) }]]),
    }),
    channel(509, 'winter-tyres', 109, [101, 103, 107, 109], { deleted: daysAgo(40) }),
    channel(601, 'monsoon-desk', 201, [201, 202, 203, 204], { workspace: GODAVARI }),
    channel(602, 'general', 201, [201, 202, 203, 204], { workspace: GODAVARI, general: true }),
  ];
}
