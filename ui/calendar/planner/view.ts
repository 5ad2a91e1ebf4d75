import type { CalendarDay } from '../../core/time';
import type { PlannerCard } from './card/card';
import type { EventsByDay } from './days';

/** What the week and the month are given alike. */
export interface PlannerViewProps {
  /** Some day of the week or month that is shown. */
  shown: CalendarDay;
  today: CalendarDay;
  events: EventsByDay;
  /** The card that is open: its item stands out, and a new one has its place already. */
  card: PlannerCard | null;
  now: number;
  zone: string;
  /** Rises when a month or today was asked for: then the view goes there. */
  jump: number;
  onView(id: number): void;
  onNewOnDay(day: CalendarDay): void;
  /** The employee has moved on by themselves. */
  onShow(day: CalendarDay): void;
}

export const newItemTitle = ({ type }: PlannerCard): string =>
  type === 'meeting' ? 'New Meeting' : 'New Event';
