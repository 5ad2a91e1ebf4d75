import type { ComponentProps } from 'react';
import { cn } from '../../core/controls';
import { CalendarDay } from '../../core/time';
import { MeetingChip } from '../MeetingChip';
import { dayTitle } from './days';
import { MorePopup } from './MorePopup';
import { newItemTitle, type PlannerViewProps } from './view';

const CHIPS = 3;

/** The first of a month names it. */
const dayLabel = (day: CalendarDay): string =>
  CalendarDay.format(day, { day: 'numeric', ...(day.endsWith('-01') && { month: 'short' }) });

interface MonthCellProps extends PlannerViewProps {
  day: CalendarDay;
  isOfMonth: boolean;
  /** "+2 more" then stands beside the day's number. */
  isLow: boolean;
  /** The button that covers the cell behind its items. The Tab key leads from it to them, and past those of other days. */
  cell: ComponentProps<'button'>;
}

export function MonthCell({ day, today, events, card, now, isOfMonth, isLow, cell, onView }: MonthCellProps) {
  const all = events.get(day) ?? [];
  const isPlannedHere = card && !card.item && card.start.day === day && all.length < CHIPS;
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
        aria-current={day === today ? 'date' : undefined}
        {...cell}
        className="ring-inside absolute inset-0 transition-colors hover:bg-black/2"
      />
      <span
        className={cn(
          'pointer-events-none absolute top-0.5 text-xs leading-5.5',
          day === today
            ? 'right-1 min-w-5.5 rounded-full bg-brand px-1 text-center font-medium text-white'
            : 'right-2',
          day !== today && !isOfMonth && 'text-faint',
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
            tabIndex={cell.tabIndex}
            isActive={event.id === card?.item?.id}
            isPast={event.end < now}
          />
        ))}
        {isPlannedHere && (
          <MeetingChip
            meeting={{ id: 0, title: newItemTitle(card) }}
            onView={() => {}}
            isActive
            tabIndex={-1}
          />
        )}
        {all.length > CHIPS && (
          <MorePopup
            day={day}
            events={all.slice(CHIPS)}
            onView={onView}
            tabIndex={cell.tabIndex}
            side="top"
            className={isLow ? 'absolute -top-6 left-1' : '-mt-px'}
          />
        )}
      </div>
    </div>
  );
}
