/** When the employee is to be reminded of what. */
import type { CalendarEvent } from '../data/records';

export interface Reminder {
  /** Another start makes it another reminder. */
  key: string;
  eventId: number;
  title: string;
  start: number;
  minutes: number;
}

export const remindersOf = (events: readonly CalendarEvent[]): Reminder[] =>
  events
    .filter(({ id, start }) => id && !Number.isNaN(start))
    .flatMap(({ id: eventId, title, start, reminders }) =>
      [...new Set(reminders)]
        .filter((minutes) => minutes >= 0)
        .map((minutes) => ({
          key: `rem_${eventId}_${minutes}_${start}`,
          eventId,
          title: title || 'Untitled',
          start,
          minutes,
        })),
    );

export const momentOf = ({ start, minutes }: Reminder): number => start - minutes * 60_000;

/** One whose moment was missed still helps, for as long as the event has not begun. */
export const isDue = (reminder: Reminder, now: number): boolean =>
  momentOf(reminder) <= now && now < Math.max(reminder.start, momentOf(reminder) + 60_000);

const count = (amount: number, unit: string) => `starts in ${amount} ${unit}${amount > 1 ? 's' : ''}`;

export function timingText(minutes: number): string {
  if (minutes <= 0) return 'starting now!';
  return minutes < 60 ? count(minutes, 'minute') : count(Math.round(minutes / 60), 'hour');
}
