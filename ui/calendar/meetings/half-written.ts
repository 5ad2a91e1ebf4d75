/** A new meeting, as it is kept while it is written. */
import { keepWriting } from '../../core/session/kept';
import type { CalendarDay } from '../../core/time';
import type { MeetingPayload } from '../data/records';

export const NEW_MEETING = 'meeting';

export interface NewMeeting {
  day: CalendarDay;
  title: string;
  description: string;
  participants: number[];
  /** When it begins. */
  clock: string;
  /** In minutes, as it was typed. */
  duration: string;
  /** As it was sent last. Should the page end before the answer, the server may have it. */
  sent?: Partial<MeetingPayload>;
}

/** The day for which somebody had begun one when they left the calendar. */
export function halfWrittenDay(): CalendarDay | undefined {
  const { read, letGo } = keepWriting<Partial<NewMeeting>>(NEW_MEETING);
  const left = read();
  letGo();
  return left?.day;
}
