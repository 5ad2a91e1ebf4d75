/*
 * Turns short rows of title, start, length and people into full calendar items, for the present
 * week and the weeks around it. Today's rows are placed by the present moment, the others by a
 * week, a day and a London wall time. Ids come from a row's position, with the present week
 * counting from 301 and the other weeks from 310, so adding or moving rows changes ids. Entries
 * from outside calendars have fixed ids below 0 instead.
 */
import { dayAfter, instantOf, minutesAfter, mondayOf, wallClock } from '../time';
import { LONDON } from './workspaces';

export type Platform = 'zoom' | 'google_meet' | 'manual';
export const ANSWERS = ['accepted', 'declined', 'tentative', 'pending'] as const;

/** An entry of the calendars of all who take part in it. */
export interface CalendarItem {
  /** Below 0 for what came from an outside calendar. */
  id: number;
  title: string;
  description: string;
  location: string;
  start: Date;
  end: Date;
  /** It takes whole days, from midnight to midnight in UTC. */
  allDay?: boolean;
  /** The zone in which it was planned. */
  timezone: string;
  /** Employee ids with their answers, the host's among them. */
  people: Map<number, (typeof ANSWERS)[number]>;
  /**
   * The host is also among the people, so whoever tells the guests must leave this id out, as the
   * invitations in the activities do.
   */
  host: number;
  /** Minutes before the start. */
  reminders: number[];
  /** An item without it is a plain event. */
  meeting: {
    id: number;
    platform: Platform;
    joinUrl: string | null;
    recording: boolean;
    channel: number | null;
  } | null;
}

/**
 * The order of the people matters: the first one becomes the host.
 */
type Plan = [title: string, start: Date, minutes: number, people: number[], more?: More];
/**
 * A row can set these four fields only. Anything else, such as allDay, has to be spread over the
 * finished item.
 */
type More = Partial<Pick<CalendarItem, 'description' | 'location' | 'reminders' | 'meeting'>>;

/**
 * 107 stands first in order to be the host. 113 is not in this list.
 */
const ALL = [107, 101, 102, 103, 104, 105, 106, 108, 109, 110, 111, 112];
/**
 * Spread into a row's last part, it replaces the meeting that itemOf would otherwise add.
 */
const EVENT = { meeting: null };

/**
 * Everyone has accepted, the host included. Unless the row says otherwise, the item gets a meeting
 * whose id is 400 higher: 301 has four people, so its meeting 701 is on google_meet with a link,
 * while 303 has two, so 703 is manual without one. The row's own fields are spread last and win
 * over these defaults.
 */
function itemOf([title, start, minutes, people, more]: Plan, id: number): CalendarItem {
  return {
    id,
    title,
    description: '',
    location: '',
    start,
    end: minutesAfter(start, minutes),
    timezone: LONDON.time_zone,
    people: new Map(people.map((employee) => [employee, 'accepted'])),
    host: people[0] ?? 101,
    reminders: [],
    meeting: {
      id: id + 400,
      platform: people.length > 2 ? 'google_meet' : 'manual',
      joinUrl: people.length > 2 ? `https://meet.example.com/${id + 400}` : null,
      recording: false,
      channel: null,
    },
    ...more,
  };
}

/**
 * Week 0 is the present one and day 0 is Monday, so (1, 1, '12:15') is 8 days after this Monday, a
 * Tuesday. Days are added to the date before it becomes an instant, which keeps 09:00 at 09:00
 * when the clocks change in between.
 */
const timesOfWeek = (now: Date) => {
  const monday = mondayOf(wallClock(now, LONDON.time_zone).date);
  return (week: number, day: number, time: string) =>
    instantOf(dayAfter(monday, 7 * week + day), `${time}:00`, LONDON.time_zone);
};

/** Today's meetings stand around the present hour, the others at their time of the week. */
export function thisWeek(now: Date): CalendarItem[] {
  const quarter = 15 * 60_000;
  // Rounds up, and a moment exactly on a quarter stays. At 10:07 this is 10:15, so the first
  // meeting starts at 10:45 and the third, 285 minutes on, at 15:00.
  const nextQuarter = new Date(Math.ceil(now.getTime() / quarter) * quarter);
  const at = timesOfWeek(now);
  const plan: Plan[] = [
    [
      'Spring site visits, route and crew',
      minutesAfter(nextQuarter, 30),
      45,
      [103, 101, 105, 106],
      { description: 'Eleven gauges, two vans. Who takes the upper Tarn?', reminders: [15] },
    ],
    [
      'River board review with the harbour authority',
      minutesAfter(nextQuarter, 180),
      60,
      [101, 102, 104, 107],
      {
        description: 'Two gauges on one chart, the new alert texts, who is called at night',
        location: 'Harbour office, second floor',
        reminders: [5, 30],
      },
    ],
    ['Ines and Rosalind', minutesAfter(nextQuarter, 285), 30, [107, 101]],
    ['Week start, all hands', at(0, 0, '09:00'), 30, ALL],
    ['River board planning', at(0, 1, '10:00'), 60, [101, 102, 104, 108, 111], { reminders: [15, 60] }],
    ['Leila and Ines', at(0, 1, '13:30'), 30, [102, 101]],
    ['Harbour authority, preparation', at(0, 1, '15:00'), 45, [101, 107, 110]],
    ['Cold chamber results', at(0, 2, '14:00'), 30, [105, 101, 106]],
    ['Firmware release 4.2.1', at(0, 4, '11:00'), 45, [106, 101, 105, 111]],
  ];
  // The nine rows take 301 to 309. A tenth would get 310, which is the first id of the other
  // weeks.
  return plan.map((row, index) => itemOf(row, 301 + index));
}

/** What comes every week, and what the weeks around hold besides. */
export function otherWeeks(now: Date): CalendarItem[] {
  const at = timesOfWeek(now);
  // Week 0 is left out because thisWeek already has its meetings, and they would stand there
  // twice. Fifteen weeks of four rows take the ids 310 to 369.
  const weekly = [-6, -5, -4, -3, -2, -1, 1, 2, 3, 4, 5, 6, 7, 8, 9].flatMap((week): Plan[] => [
    ['Week start, all hands', at(week, 0, '09:00'), 30, ALL],
    ['River board planning', at(week, 1, '10:00'), 60, [101, 102, 104, 108, 111]],
    ['Ines and Rosalind', at(week, 3, '16:00'), 30, [107, 101]],
    ['Gauge 4 firmware, planning', at(week, 4, '11:00'), 45, [106, 101, 105, 111]],
  ]);
  // These follow the weekly rows and take 370 to 379, so another weekly row would shift them all.
  // Several overlap on purpose of the dates given: on Wednesday of next week three run at 09:30,
  // and on the Friday after it the move from 08:00 to 16:00 covers two others. The night readings
  // run past midnight, until 01:00 on Saturday.
  const once: Plan[] = [
    ['Crane for Ardle Bridge', at(-1, 2, '08:00'), 120, [109, 101, 103], { location: 'Ardle Bridge' }],
    ['Upper Tarn, gauges 1 to 6', at(1, 2, '08:30'), 240, [103, 101, 105], { location: 'Upper Tarn' }],
    ['First-aid course', at(1, 2, '09:00'), 180, ALL, { ...EVENT, location: 'Tarn depot, hall 2' }],
    ['Two gauges on one chart, review', at(1, 2, '09:30'), 30, [102, 101]],
    ['Evening call with Recife', at(1, 2, '19:30'), 30, [104, 101]],
    ['Mileage forms are due', at(1, 4, '17:00'), 15, [110, 101], { ...EVENT, reminders: [60] }],
    ['Depot moves to Kiln Lane', at(2, 4, '08:00'), 480, [109, 101, 103, 113], EVENT],
    ['Upper Tarn, photos and access', at(2, 4, '13:00'), 30, [103, 101]],
    ['Vans to the garage', at(2, 4, '15:00'), 30, [109, 101], EVENT],
    ['Night readings', at(2, 4, '23:30'), 90, [101, 105], { reminders: [1] }],
  ];
  // Monday plus 9 days is Wednesday of next week. It stays a bare date because new Date reads that
  // as midnight in UTC, as allDay needs; timesOfWeek would give midnight in London, an hour
  // earlier in summer.
  const wednesday = dayAfter(mondayOf(wallClock(now, LONDON.time_zone).date), 9);
  const outside = [
    itemOf(['Boat licence, renewal', at(0, 4, '16:00'), 30, [101], EVENT], -41),
    { ...itemOf(['Regatta', new Date(wednesday), 24 * 60, [101], EVENT], -43), allDay: true },
  ];
  // Only the rows are numbered here. The outside items come after them with the ids they already
  // have.
  return [...[...weekly, ...once].map((row, index) => itemOf(row, 310 + index)), ...outside];
}

/** What waits in the outside calendars of Ines for the next time that they are read. */
export const unread = (now: Date): CalendarItem[] => [
  itemOf(['Dentist', timesOfWeek(now)(1, 1, '12:15'), 45, [101], EVENT], -42),
];
