/*
 * Pairs a fixed list of texts with the most recent working days of employee 101. The days come
 * from pastDay, so date and time of a summary agree with the recorded hours. Texts and days both
 * run from the latest backwards and are matched by position alone.
 */
import { datesBetween, dayAfter, wallClock, weekday } from '../time';
import { pastDay } from './work-days';
import { LONDON } from './workspaces';

/** What an employee wrote at the end of a day. */
export interface Summary {
  id: number;
  employee: number;
  /** The working day, in the shift's zone. */
  date: string;
  /** HTML. */
  text: string;
  remarks: string | null;
  at: Date;
}

/** By Ines, the last day first. */
const texts: [text: string, remarks?: string][] = [
  [
    '<p>Cold chamber results with Hana: eleven of twelve gauges came back. Number 7 is the only one on 4.2.0.</p><ul><li>Asked Tomasz to look at GF-118</li><li>Crane for Ardle Bridge is confirmed, the road permit is not</li></ul>',
  ],
  [
    '<p>River board planning. We compare <strong>two</strong> gauges first, more can wait.</p><p>Prepared the questions for the harbour authority with Leila.</p>',
    '<p>Good call on the two gauges. Please bring the questions on Thursday.</p>',
  ],
  ['<p>Week start, then the whole day on the site visits: route, keys, access notes for the upper Tarn.</p>'],
  ['<p>Wrote the two pages on loading a build on site. Owen tried them without help and it worked.</p>'],
  [
    '<ol><li>Battery days in the daily report: first sketch</li><li>Pairing light: three seconds are enough</li></ol>',
    '<p>Three seconds it is.</p>',
  ],
  ['<p>Support day with Yusuf. Nine calls, four of them about the same flood alert.</p>'],
];

export function summaries(now: Date): Summary[] {
  const today = wallClock(now, LONDON.time_zone).date;
  // Looks back from yesterday, as today is not over yet. Days numbered above 5 are dropped, and so
  // are those for which pastDay has nothing. Reversing puts the latest first, as the texts are.
  const days = datesBetween(dayAfter(today, -21), dayAfter(today, -1))
    .filter((date) => weekday(date) <= 5)
    .flatMap((date) => pastDay(date, LONDON.time_zone) ?? [])
    .reverse();
  return texts.flatMap(([text, remarks = null], index) => {
    const day = days[index];
    // The latest gets id 700 and the one before it 699, so higher ids are later. Without a
    // check-out the check-in serves as the time. Texts for which no day is left are dropped.
    return day
      ? { id: 700 - index, employee: 101, date: day.date, text, remarks, at: day.checkOut ?? day.checkIn }
      : [];
  });
}
