/*
 * Turns a short written list of projects into full `Project` objects whose dates move with the
 * moment that is passed in. The list gives days relative to now and leaves out whatever has a
 * default; `projects` fills in the rest. Tasks find their project here by the key that begins
 * their identifier, so a changed key cuts its rows loose. The icons and colours on offer stand
 * here as well.
 */
import { dayAfter, minutesAfter, wallClock } from '../../time';
import { GODAVARI, TARNFIELD } from '../workspaces';
import type { Change, Status, Task } from './task';

export interface Project {
  id: number;
  workspace: number;
  /** Begins the identifiers of its tasks. */
  key: string | null;
  name: string;
  summary: string | null;
  /** Markdown. */
  description: string | null;
  /**
   * `name` is the full icon id as made by `iconId`, not the bare word of the list below.
   */
  icon: { name: string; color: string };
  /**
   * Only a project can be archived; a task has no such status.
   */
  status: Status | 'archived';
  priority: Task['priority'];
  /** Employee ids, as those of the members. */
  lead: number | null;
  creator: number;
  /** A project without members and teams is open to the whole company. */
  members: number[];
  /**
   * Team members are not repeated in `members`: 113 belongs to project 41 through the field crew
   * alone. Whoever asks who takes part has to look at both.
   */
  teams: { id: number; name: string; members: number[] }[];
  /** Ids. */
  labels: number[];
  /**
   * An instant, unlike `start` and `end`, which are dates without a time.
   */
  created: Date;
  /** Calendar days. */
  start: string | null;
  end: string | null;
  /** The highest number that one of its tasks ever had. */
  lastNumber: number;
  /** The oldest first. */
  history: Change[];
}

/**
 * `box` becomes `solar:box-bold-duotone`.
 */
const iconId = (name: string) => `solar:${name}-bold-duotone`;

/** Each is drawn in a file of its name. */
export const ICONS = [
  'box',
  'rocket-2',
  'code-square',
  'smartphone',
  'monitor',
  'cart-large-2',
  'palette',
  'chart-2',
  'cpu',
  'waterdrop',
  'route',
  'map',
  'pin',
  'bolt',
  'bell',
  'calendar',
  'tube',
  'sun',
  'cloud',
  'database',
  'truck',
  'gear',
  'book',
  'shield',
  'people',
  'home',
  'key',
  'flag',
  'star',
  'wallet',
  'lightbulb',
  'globe',
].map(iconId);

export const ICON_COLOURS = [
  '#12715B',
  '#95A2B3',
  '#5E6AD2',
  '#3B82F6',
  '#8B5CF6',
  '#EAB308',
  '#F97316',
  '#EF4444',
];

/**
 * One object shared by projects 41 and 43, so a change made to it at run time shows in both.
 */
const fieldCrew = { id: 71, name: 'Field crew', members: [103, 113] };

const gaugeBrief = `The fourth gauge measures every five minutes and reports by radio. It hangs on a bridge for years, so whatever goes wrong must put itself right without anyone driving there.

- A gauge reports again by itself after every loss of power.
- One battery lasts from October to April.
- A new build reaches all twelve sites within a day.`;

/**
 * What has to be written for a project; everything else is optional and falls back to the defaults
 * in `projects`. `Partial` also lets an entry give `created`, `start` or `end` outright, and such
 * a value wins over the one reckoned from days.
 */
type Written = Pick<Project, 'id' | 'key' | 'name' | 'creator' | 'members' | 'lastNumber'> &
  Partial<Project> & {
    icon: Project['icon'];
    /** In days from now, as the others. */
    createdAt: number;
    /**
     * Becomes `start`; without it the project has none.
     */
    from?: number;
    /**
     * Becomes `end`, in the same way.
     */
    until?: number;
  };

/**
 * Takes the bare name. Nothing checks it against `ICONS` or the colour against `ICON_COLOURS`, so
 * a typing error still compiles.
 */
const icon = (name: string, color: string) => ({ name: iconId(name), color });

/**
 * `lastNumber` is written by hand and has to keep up with the table of tasks: GF-121 is the
 * highest of its rows, hence 121 for project 41. Raise it when a row with a higher number is
 * added.
 */
const written: Written[] = [
  {
    id: 41,
    key: 'GF',
    name: 'Gauge 4 firmware',
    summary: 'Everything that runs inside the housing: measuring, sleeping and sending',
    description: gaugeBrief,
    icon: icon('cpu', '#12715B'),
    priority: 'high',
    lead: 106,
    creator: 101,
    members: [106, 101, 105, 104, 108],
    teams: [fieldCrew],
    labels: [22],
    createdAt: -149,
    from: -66,
    until: 110,
    lastNumber: 121,
  },
  {
    id: 42,
    key: 'RB',
    name: 'River board',
    summary: 'Every river on one page, and an alert when it matters',
    icon: icon('chart-2', '#3B82F6'),
    lead: 104,
    creator: 111,
    members: [104, 101, 111, 102, 108, 110, 112],
    labels: [24, 25],
    createdAt: -420,
    lastNumber: 244,
  },
  {
    id: 43,
    key: 'SV',
    name: 'Spring site visits',
    icon: icon('truck', '#F97316'),
    lead: 103,
    creator: 101,
    members: [103, 101, 107, 109],
    teams: [fieldCrew],
    createdAt: -48,
    until: 60,
    lastNumber: 36,
  },
  {
    id: 44,
    key: 'DM',
    name: 'Depot move',
    icon: icon('box', '#8B5CF6'),
    status: 'todo',
    lead: 109,
    creator: 110,
    members: [109, 110, 101, 105, 107, 112],
    createdAt: -30,
    until: 45,
    lastNumber: 12,
  },
  {
    id: 45,
    key: 'OL',
    name: 'Office lease',
    icon: icon('home', '#95A2B3'),
    lead: 110,
    creator: 110,
    members: [110, 111],
    createdAt: -20,
    lastNumber: 2,
  },
  {
    id: 46,
    key: 'KT',
    name: 'Kitchen table',
    summary: 'Whatever would make the office nicer',
    icon: icon('palette', '#EAB308'),
    creator: 108,
    members: [],
    createdAt: -90,
    lastNumber: 3,
  },
  {
    id: 47,
    key: 'MD',
    name: 'Monsoon desk',
    workspace: GODAVARI,
    icon: icon('chart-2', '#3B82F6'),
    lead: 202,
    creator: 201,
    members: [201, 202, 203],
    createdAt: -75,
    lastNumber: 4,
  },
];

/**
 * The defaults come first and `...project` last, so whatever an entry writes down replaces its
 * default. The three day counts are taken out beforehand and do not reach the result. The copy is
 * shallow: `members`, `labels`, `teams` and `icon` of an entry are the same objects on every call,
 * so a caller that changes them in place changes later results too.
 */
export function projects(now: Date): Project[] {
  // Start and end are counted from the date in UTC, whatever the zone of the company.
  const today = wallClock(now, 'UTC').date;
  // Compares with `undefined` because 0 is a valid count and means today.
  const day = (days?: number) => (days === undefined ? null : dayAfter(today, days));
  return written.map(({ createdAt, from, until, ...project }) => {
    // Days become minutes: -20 gives -28800, the same time of day as now, twenty days back in UTC.
    const created = minutesAfter(now, createdAt * 24 * 60);
    return {
      workspace: TARNFIELD,
      summary: null,
      description: null,
      status: 'in_progress',
      priority: null,
      lead: null,
      teams: [],
      labels: [],
      created,
      start: day(from),
      end: day(until),
      history: [
        { id: 1, action: 'created', by: project.creator, messages: ['created the project'], at: created },
      ],
      ...project,
    };
  });
}
