import { GODAVARI, TARNFIELD } from './workspaces';

export interface Channel {
  id: number;
  name: string;
  workspace: number;
  /** Employee ids. */
  members: number[];
}

const everyone = [101, 102, 103, 104, 105, 106, 107, 108, 109, 110, 111, 112];

export const channels = (): Channel[] => [
  { id: 501, name: 'gauge-firmware', workspace: TARNFIELD, members: [101, 102, 103, 104, 105, 106, 111] },
  { id: 502, name: 'spring-site-visits', workspace: TARNFIELD, members: [101, 103, 105, 107, 109, 112] },
  { id: 503, name: 'river-board', workspace: TARNFIELD, members: [101, 102, 104, 108, 111] },
  { id: 504, name: 'general', workspace: TARNFIELD, members: everyone },
  { id: 505, name: 'depot-move', workspace: TARNFIELD, members: [101, 103, 105, 107, 109, 112] },
  {
    id: 506,
    name: 'calibration-questions-from-customers-and-authorities',
    workspace: TARNFIELD,
    members: [101, 105, 107, 108, 112],
  },
  { id: 507, name: 'lunch', workspace: TARNFIELD, members: everyone },
  { id: 601, name: 'monsoon-desk', workspace: GODAVARI, members: [201, 202, 203, 204] },
];
