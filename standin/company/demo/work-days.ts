import { instantOf, minutesAfter, weekday, weeksSinceEpoch } from '../time';

/** A day at work: the day is a date of the shift's zone, all times are instants. */
export interface WorkDay {
  date: string;
  checkIn: Date;
  checkOut: Date | null;
  breaks: { from: Date; to: Date | null }[];
  /** Percent. */
  productivity: number;
}

/** Two weeks that repeat: check-in, minutes of work, minutes of break, productivity. The gap is a day off. */
const fortnight: ([string, number, number, number] | null)[] = [
  ['08:31:20', 491, 62, 74],
  ['07:49:05', 488, 50, 79],
  ['08:09:41', 488, 41, 83],
  ['08:05:12', 490, 46, 76],
  null,
  ['08:24:33', 495, 55, 78],
  ['07:58:02', 491, 42, 84],
  ['08:11:54', 487, 48, 81],
  ['08:02:14', 485, 44, 88],
  ['08:16:27', 478, 52, 82],
];

/** What an employee did on a Monday to Friday of the past; null on a day off. */
export function pastDay(date: string, zone: string): WorkDay | null {
  const day = fortnight[(weeksSinceEpoch(date) % 2) * 5 + weekday(date) - 1];
  if (!day) return null;
  const [time, worked, paused, productivity] = day;
  const checkIn = instantOf(date, time, zone);
  const lunch = minutesAfter(checkIn, 240);
  return {
    date,
    checkIn,
    checkOut: minutesAfter(checkIn, worked + paused),
    breaks: [{ from: lunch, to: minutesAfter(lunch, paused) }],
    productivity,
  };
}
