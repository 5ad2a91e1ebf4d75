/*
 * Holds the projects, labels and tasks of the demo company. Tasks are written as short rows whose
 * dates are counted in days from the present, and one function turns them into full tasks for a
 * given moment. Rows name their labels and members directly, and nothing here checks that these
 * exist.
 */
import { minutesAfter } from '../time';

export interface Project {
  id: number;
  /**
   * Stands before the dash in the identifiers of the project's tasks, as GF in GF-118. A task has
   * no other link to its project here.
   */
  key: string;
  name: string;
}

export const projects = (): Project[] => [
  { id: 41, key: 'GF', name: 'Gauge 4 firmware' },
  { id: 42, key: 'RB', name: 'River board' },
  { id: 43, key: 'SV', name: 'Spring site visits' },
  { id: 44, key: 'DM', name: 'Depot move' },
];

/**
 * Tasks refer to these by name and not by id, so a renamed label has to be changed in the rows as
 * well.
 */
export const labels = [
  { id: 21, name: 'Bug', color: '#E5484D' },
  { id: 22, name: 'Firmware', color: '#12715B' },
  { id: 23, name: 'Permits', color: '#8A6D3B' },
  { id: 24, name: 'Alerts', color: '#E2A300' },
  { id: 25, name: 'Charts', color: '#3281F2' },
  { id: 26, name: 'Power', color: '#C7743A' },
  { id: 27, name: 'Export', color: '#5B7083' },
  { id: 28, name: 'Field work', color: '#2F5D5A' },
  { id: 29, name: 'Wording', color: '#8E5A9B' },
  { id: 30, name: 'Demo', color: '#A3A3A3' },
];

/**
 * The one list from which both the type and the check below are taken, so a new status is added
 * only here.
 */
const STATUSES = ['todo', 'in_progress', 'done'] as const;
type Status = (typeof STATUSES)[number];
/**
 * Compares one by one because includes on this list would accept only a Status as its argument,
 * not any string.
 */
export const isStatus = (text: string): text is Status => STATUSES.some((status) => status === text);

export interface Task {
  id: number;
  /** `GF-118`; personal tasks have none. */
  identifier: string | null;
  title: string;
  status: Status;
  priority: 'high' | 'moderate' | 'low' | null;
  due: Date | null;
  created: Date;
  /** Employee ids. */
  members: number[];
  /** By name. */
  labels: string[];
  /** Messages in its chat. */
  unread: number;
}

/**
 * Position decides the meaning. The two day counts run in opposite directions: daysToDue is
 * negative for the past, daysSinceCreated positive for it. To give unread, the labels before it
 * must be given too.
 */
type Row = [
  identifier: string | null,
  title: string,
  status: Task['status'],
  priority: Task['priority'],
  daysToDue: number | null,
  daysSinceCreated: number,
  members: number[],
  labels?: string[],
  unread?: number,
];

/**
 * The order sets the ids, so a row put in the middle renumbers those after it; adding at the end
 * leaves them alone.
 */
const rows: Row[] = [
  [
    'GF-118',
    'Gauge stays silent after a cold restart',
    'in_progress',
    'high',
    0,
    3,
    [106, 101, 105],
    ['Bug', 'Firmware'],
    3,
  ],
  [
    'SV-36',
    'Confirm the crane and the road permit for Ardle Bridge',
    'in_progress',
    'high',
    1,
    8,
    [101, 103],
    ['Permits'],
  ],
  ['RB-241', 'Flood alert is sent twice', 'todo', 'high', -1, 6, [104, 101, 111, 112], ['Bug', 'Alerts'], 1],
  [
    'RB-236',
    'Compare two gauges on one chart',
    'in_progress',
    'moderate',
    6,
    10,
    [101, 102, 108],
    ['Charts'],
    2,
  ],
  [
    'GF-112',
    'Show how many days the battery will last in the daily report',
    'in_progress',
    'moderate',
    8,
    14,
    [101],
    ['Firmware', 'Power', 'Export'],
  ],
  [
    'RB-229',
    'Monthly CSV export is one hour off after the clocks change',
    'todo',
    'moderate',
    12,
    16,
    [101, 111],
    ['Bug', 'Export'],
  ],
  [
    'SV-33',
    'Photos and access notes for the four upper Tarn sites, with the locked gate at Kessock weir and the key safe behind the pump house',
    'todo',
    'moderate',
    15,
    17,
    [103, 101],
    ['Field work'],
  ],
  [
    'GF-109',
    'Pairing fails when two gauges are within a metre of each other',
    'todo',
    'moderate',
    21,
    21,
    [101, 106],
    ['Firmware'],
  ],
  [
    'RB-233',
    'Grey out readings older than a day on the map',
    'done',
    'moderate',
    -2,
    13,
    [101, 102],
    ['Charts'],
  ],
  ['GF-97', 'Shorten the pairing light to three seconds', 'todo', 'low', null, 37, [101], ['Firmware']],
  ['DM-12', 'Label the spare gauges before the depot move', 'todo', 'low', 13, 2, [101, 109, 107, 105, 112]],
  ['RB-205', 'Say “gauge”, not “station”, in the settings', 'done', 'low', -6, 43, [102, 101], ['Wording']],
  [null, 'Renew the first-aid certificate', 'todo', null, 19, 9, [101]],
  ['RB-244', 'Collect questions from the harbour authority', 'todo', null, null, 1, [101, 110], ['Demo']],
  [null, 'Send this month’s mileage to Greta', 'done', null, -3, 10, [101]],
];

/**
 * In minutes, the unit that minutesAfter is given.
 */
const DAY = 24 * 60;

/**
 * RB-241 is the third row and gets id 903; its -1 becomes 1440 minutes before now, and its 6 days
 * of age 8640. The due date is compared with null because 0 is a real value, meaning now, as for
 * GF-118. Omitted labels become an empty list and an omitted unread 0.
 */
export const tasks = (now: Date): Task[] =>
  rows.map(
    ([identifier, title, status, priority, due, created, members, labels = [], unread = 0], index) => ({
      id: 901 + index,
      identifier,
      title,
      status,
      priority,
      due: due === null ? null : minutesAfter(now, due * DAY),
      created: minutesAfter(now, -created * DAY),
      members,
      labels,
      unread,
    }),
  );
