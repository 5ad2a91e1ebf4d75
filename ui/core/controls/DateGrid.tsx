import { ChevronLeft, ChevronRight } from 'lucide-react';
import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { CalendarDay } from '../time';
import { IconButton } from './Button';
import { cn } from './cn';

const WEEKDAYS = ['Su', 'Mo', 'Tu', 'We', 'Th', 'Fr', 'Sa'];

const monthOf = (day: CalendarDay) => day.slice(0, 7);

/** The weeks that a month touches, from Sunday to Saturday, with the neighbouring months' days in the outer ones. */
export function monthWeeks(month: CalendarDay): CalendarDay[][] {
  const first = `${monthOf(month)}-01` as CalendarDay;
  const weeks: CalendarDay[][] = [];
  let day = CalendarDay.addDays(first, -new Date(first).getUTCDay());
  do {
    const sunday = day;
    weeks.push(WEEKDAYS.map((_, n) => CalendarDay.addDays(sunday, n)));
    day = CalendarDay.addDays(day, 7);
  } while (monthOf(day) === monthOf(month));
  return weeks;
}

/** Where a key leads from a day, or nothing when it is no key of a calendar. */
export function dayAfterKey(day: CalendarDay, key: string): CalendarDay | undefined {
  const weekday = new Date(day).getUTCDay();
  switch (key) {
    case 'ArrowLeft':
      return CalendarDay.addDays(day, -1);
    case 'ArrowRight':
      return CalendarDay.addDays(day, 1);
    case 'ArrowUp':
      return CalendarDay.addDays(day, -7);
    case 'ArrowDown':
      return CalendarDay.addDays(day, 7);
    case 'Home':
      return CalendarDay.addDays(day, -weekday);
    case 'End':
      return CalendarDay.addDays(day, 6 - weekday);
    case 'PageUp':
      return CalendarDay.addMonths(day, -1);
    case 'PageDown':
      return CalendarDay.addMonths(day, 1);
  }
}

/** For a popover's `onOpenAutoFocus`: the keyboard goes on in the days, not at the way to other months. */
export function focusDay(event: Event): void {
  const day = (event.currentTarget as HTMLElement).querySelector<HTMLElement>('td [tabindex="0"]');
  if (!day) return;
  event.preventDefault();
  day.focus();
}

export interface DateGridProps {
  /** Any day of the month shown. The owner keeps it, and the chosen day too. */
  month: CalendarDay;
  onMonthChange(month: CalendarDay): void;
  value?: CalendarDay | null;
  onSelect(day: CalendarDay): void;
  /** The earliest and the latest day that can be chosen. */
  min?: CalendarDay;
  max?: CalendarDay;
  today?: CalendarDay;
  /** What stands in a day's cell below its number. */
  content?(day: CalendarDay): ReactNode;
  cellClassName?: string;
  className?: string;
}

/** The days of a month. One of them takes the focus, the arrow keys lead on from there. */
export function DateGrid({
  month,
  onMonthChange,
  value,
  onSelect,
  min,
  max,
  today = CalendarDay.today(),
  content,
  cellClassName,
  className,
}: DateGridProps) {
  const grid = useRef<HTMLTableElement>(null);
  const [reached, setReached] = useState<CalendarDay>();
  const isTyping = useRef(false);
  const shown = (day: CalendarDay | null | undefined) => day && monthOf(day) === monthOf(month);
  const within = (day: CalendarDay) => (min && day < min ? min : max && day > max ? max : day);
  const entry = within([reached, value, today].find(shown) ?? (`${monthOf(month)}-01` as CalendarDay));

  useLayoutEffect(() => {
    if (reached) grid.current?.querySelector<HTMLElement>(`[data-day="${reached}"]`)?.focus();
  }, [reached]);

  function move(event: KeyboardEvent, from: CalendarDay) {
    const asked = dayAfterKey(from, event.key);
    if (/^\d$/.test(event.key)) isTyping.current = true;
    // Whoever types "31.01." and Enter does not mean the day that has the focus.
    if (asked || (isTyping.current && /^( |Enter)$/.test(event.key))) event.preventDefault();
    if (!asked) return;
    isTyping.current = false;
    const day = within(asked);
    setReached(day);
    if (!shown(day)) onMonthChange(day);
  }

  return (
    <table
      ref={grid}
      aria-label={CalendarDay.format(month, { month: 'long', year: 'numeric' })}
      className={cn('w-full table-fixed text-center text-xs tabular-nums', className)}
    >
      <thead>
        <tr>
          {WEEKDAYS.map((weekday) => (
            <th key={weekday} className="leading-7 font-normal text-faint">
              {weekday}
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {monthWeeks(month).map((week) => (
          <tr key={week[0]}>
            {week.map((day) => (
              <td key={day} className={cn('p-0', cellClassName)}>
                <button
                  type="button"
                  data-day={day}
                  aria-label={CalendarDay.format(day, { dateStyle: 'full' })}
                  aria-current={day === today ? 'date' : undefined}
                  aria-pressed={day === value}
                  disabled={day !== within(day)}
                  tabIndex={day === entry ? 0 : -1}
                  onKeyDown={(event) => move(event, day)}
                  onClick={() => onSelect(day)}
                  className={cn(
                    'mx-auto grid size-7 place-items-center rounded-full transition-colors hover:bg-hover',
                    !shown(day) && 'text-faint',
                    day === today && 'font-semibold text-brand',
                    day === value && 'bg-brand font-medium text-white hover:bg-brand',
                    'disabled:cursor-not-allowed disabled:bg-transparent disabled:font-normal disabled:text-mute',
                  )}
                >
                  {Number(day.slice(8))}
                </button>
                {content?.(day)}
              </td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  );
}

/** A month to choose a day from, with the way to its neighbours. */
export function DatePicker({ className, ...grid }: DateGridProps) {
  const { month, onMonthChange } = grid;
  const step = (label: string, months: number, icon: ReactNode) => (
    <IconButton size="sm" label={label} onClick={() => onMonthChange(CalendarDay.addMonths(month, months))}>
      {icon}
    </IconButton>
  );
  return (
    <div className={cn('w-55 p-3', className)}>
      <div className="mb-1.5 flex items-center justify-between">
        {step('Previous month', -1, <ChevronLeft />)}
        <span className="text-sm font-medium" aria-live="polite">
          {CalendarDay.format(month, { month: 'long', year: 'numeric' })}
        </span>
        {step('Next month', 1, <ChevronRight />)}
      </div>
      <DateGrid {...grid} />
    </div>
  );
}
