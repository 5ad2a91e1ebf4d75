import { useState } from 'react';
import { local } from '../../core/storage/local';
import { CalendarDay } from '../../core/time';
import type { PlannerCard } from './card/card';
import { type EventsByDay, monthOf } from './days';

export type View = 'week' | 'month';

/** What the calendar shows of the card: which item is open, or where the new one will stand. */
export type CardMark = Pick<PlannerCard, 'item' | 'type' | 'zone' | 'start' | 'end'>;

export interface Jump {
  day: CalendarDay;
  /** The hour, where one was asked for too. */
  hour?: number;
}

/** What the week and the month are given alike. */
export interface PlannerViewProps {
  /** Some day of the week or month that is shown. */
  shown: CalendarDay;
  today: CalendarDay;
  events: EventsByDay;
  card: CardMark | null;
  now: number;
  zone: string;
  /** Another one whenever a day was asked for: then the view goes there. */
  jump: Jump;
  onView(id: number): void;
  onNewOnDay(day: CalendarDay): void;
  /** The employee has moved on by themselves. */
  onShow(day: CalendarDay): void;
}

export const newItemTitle = ({ type }: CardMark): string =>
  type === 'meeting' ? 'New Meeting' : 'New Event';

const VIEW_KEY = 'planner_view';

/** Which week or month is shown, and the way to others. */
export function useView(today: CalendarDay) {
  const [view, setView] = useState<View>(() => (local.get(VIEW_KEY) === 'week' ? 'week' : 'month'));
  const [shown, setShown] = useState(today);
  const [jump, setJump] = useState<Jump>({ day: today });
  return {
    view,
    shown,
    jump,
    /** The employee has asked for a day. */
    go(day: CalendarDay, hour?: number): void {
      setShown(day);
      setJump({ day, hour });
    },
    /** They have moved there by themselves. */
    follow: setShown,
    change(next: View): void {
      local.set(VIEW_KEY, next);
      setView(next);
      // The week of today, or one that lies wholly in the month.
      const day = monthOf(shown) === monthOf(today) ? today : CalendarDay.addDays(monthOf(shown), 6);
      if (view === 'month' && next === 'week') setShown(day);
    },
  };
}
