import { type KeyboardEventHandler, memo } from 'react';
import { cn } from '../../core/controls';
import { CalendarDay } from '../../core/time';
import type { CalendarEvent } from '../data/records';
import { MeetingChip } from '../MeetingChip';
import { dayTitle } from './days';
import { MorePopup } from './MorePopup';
import type { PlannerViewProps } from './view';

const CHIPS = 3;
const NOTHING: readonly CalendarEvent[] = [];

/** The first of a month names it. */
const dayLabel = (day: CalendarDay): string =>
  CalendarDay.format(day, { day: 'numeric', ...(day.endsWith('-01') && { month: 'short' }) });

interface MonthCellProps extends Pick<PlannerViewProps, 'onView' | 'onNewOnDay'> {
  day: CalendarDay;
  isToday: boolean;
  isOfMonth: boolean;
  /** "+2 more" then stands beside the day's number. */
  isLow: boolean;
  events?: readonly CalendarEvent[];
  /** The one that is open, where it stands here. */
  openId?: number;
  /** What the new item is called that is being planned on this day. */
  planned?: string;
  now: number;
  /** Whether the Tab key reaches the cell and its items. It leads past those of other days. */
  tabIndex: number;
  onKeyDown: KeyboardEventHandler<HTMLElement>;
}

/** One day. Whatever changes on others leaves it as it is. */
export const MonthCell = memo(function MonthCell({
  day,
  isToday,
  isOfMonth,
  isLow,
  events: all = NOTHING,
  openId,
  planned,
  now,
  tabIndex,
  onKeyDown,
  onView,
  onNewOnDay,
}: MonthCellProps) {
  return (
    <div
      className={cn(
        'relative border-b border-l border-line pt-6',
        new Date(day).getUTCDay() % 6 === 0 && 'bg-sunken',
      )}
    >
      <button
        type="button"
        aria-label={`New item on ${dayTitle(day)}`}
        aria-current={isToday ? 'date' : undefined}
        data-cell={day}
        tabIndex={tabIndex}
        onKeyDown={onKeyDown}
        onClick={() => onNewOnDay(day)}
        className="ring-inside absolute inset-0 transition-colors hover:bg-black/2"
      />
      <span
        className={cn(
          'pointer-events-none absolute top-0.5 text-xs leading-5.5',
          isToday
            ? 'right-1 min-w-5.5 rounded-full bg-brand px-1 text-center font-medium text-white'
            : 'right-2',
          !isToday && !isOfMonth && 'text-faint',
        )}
      >
        {dayLabel(day)}
      </span>
      <div
        className={cn(
          'pointer-events-none relative flex flex-col px-1 *:pointer-events-auto',
          isLow ? 'gap-px' : 'gap-0.5',
        )}
      >
        {all.slice(0, CHIPS).map((event) => (
          <MeetingChip
            key={event.id}
            meeting={event}
            onView={onView}
            tabIndex={tabIndex}
            isActive={event.id === openId}
            isPast={event.end < now}
          />
        ))}
        {planned && all.length < CHIPS && (
          <MeetingChip meeting={{ id: 0, title: planned }} onView={() => {}} isActive tabIndex={-1} />
        )}
        {all.length > CHIPS && (
          <MorePopup
            day={day}
            events={all.slice(CHIPS)}
            onView={onView}
            tabIndex={tabIndex}
            side="top"
            className={isLow ? 'absolute -top-6 left-1' : '-mt-px'}
          />
        )}
      </div>
    </div>
  );
});
