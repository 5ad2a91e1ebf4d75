/*
 * Draws the weeks of a month as a grid of days with the first meetings of each, and turns clicks
 * and keys into calls to its parent. It holds no state of its own: selected day, month and present
 * time come in as props, and a key that moves the cursor goes out through `onSelect` and returns
 * as a new `selected`. The cell cursor decides which day can be reached with Tab.
 */
import { cn, dayAfterKey, monthWeeks } from '../../core/controls';
import { CalendarDay } from '../../core/time';
import type { Meeting } from '../data/records';
import { MeetingChip } from '../MeetingChip';
import { dayTitle, monthOf } from '../planner/days';
import { useCellCursor } from '../planner/use-cell-cursor';
import { meetingDay, meetingEnd } from './meeting';

/**
 * A day with five meetings shows two chips and “+3 more”.
 */
const CHIPS = 2;
/**
 * Shared by the row of weekdays and the days below, which keeps their columns in line. On narrower
 * screens the first and last column get half the width of the others.
 */
const COLUMNS = 'grid grid-cols-7 max-xl:grid-cols-[minmax(0,1fr)_repeat(5,minmax(0,2fr))_minmax(0,1fr)]';

interface MonthGridProps {
  /**
   * Has to be in the form that `monthOf` returns, since days are compared with it to grey out
   * those of other months.
   */
  month: CalendarDay;
  selected: CalendarDay;
  today: CalendarDay;
  /**
   * In milliseconds like the end of a meeting, which is past once it lies before this.
   */
  now: number;
  meetings: readonly Meeting[];
  onSelect(day: CalendarDay): void;
  /** Plans a meeting on the day. */
  onSchedule(day: CalendarDay): void;
  onView(meeting: Meeting): void;
}

/**
 * The button of a day fills its cell, and number, outline and chip area let the pointer through to
 * it; only the chips themselves take clicks. A double click selects twice and then plans. A click
 * from the keyboard has a `detail` of 0, which tells Enter on the selected day from a mouse click.
 */
export function MonthGrid({
  month,
  selected,
  today,
  now,
  meetings,
  onSelect,
  onSchedule,
  onView,
}: MonthGridProps) {
  const weeks = monthWeeks(month);
  const days = weeks.flat();
  const isShown = (day: string) => days.includes(day as CalendarDay);
  // When the selected day is not in the shown month's weeks, the cursor enters at `month` instead,
  // so the grid stays reachable by keyboard.
  const { grid, cellOf } = useCellCursor({
    entry: isShown(selected) ? selected : month,
    isShown,
    // Moving the cursor also selects. A day beyond the grid is passed on as well, and the parent
    // then turns the month. Keys that lead to no day select nothing.
    next(from, key) {
      const day = dayAfterKey(from as CalendarDay, key);
      if (day) onSelect(day);
      return day;
    },
  });
  // Weekdays are read in UTC because a bare date is parsed as midnight UTC; local reading would
  // give the day before in zones west of it.
  return (
    <>
      <div className={cn(COLUMNS, 'h-8 shrink-0 border-b border-line text-right text-sm text-quiet')}>
        {weeks[0]?.map((day, weekday) => (
          <span
            key={day}
            className={cn('pr-2', weekday === new Date(today).getUTCDay() && 'font-semibold text-ink')}
          >
            {CalendarDay.format(day, { weekday: 'short' })}
          </span>
        ))}
      </div>
      <div className="scroll-bare min-h-0 flex-1">
        <div ref={grid} className={cn(COLUMNS, '-ml-px min-h-full auto-rows-[minmax(100px,1fr)]')}>
          {days.map((day) => {
            // Keeps the order of `meetings`, so the chips shown are the first two of the day in
            // that order.
            const all = meetings.filter((meeting) => meetingDay(meeting) === day);
            // Its `tabIndex` goes to the chips too, so Tab does not have to pass the meetings of
            // every other day.
            const cell = cellOf(day);
            return (
              <div
                key={day}
                className={cn(
                  'relative border-b border-l border-line pt-7',
                  new Date(day).getUTCDay() % 6 === 0 && 'bg-sunken',
                )}
              >
                <button
                  type="button"
                  aria-label={dayTitle(day)}
                  aria-current={day === today ? 'date' : undefined}
                  aria-pressed={day === selected}
                  {...cell}
                  // Enter on the day that is selected plans there, as a double click does.
                  onClick={({ detail }) =>
                    day === selected && detail === 0 ? onSchedule(day) : onSelect(day)
                  }
                  onDoubleClick={() => onSchedule(day)}
                  className="ring-inside absolute inset-0 transition-colors hover:bg-black/2"
                />
                {day === selected && (
                  <span className="pointer-events-none absolute inset-0 z-sticky outline-[1.5px] -outline-offset-1 outline-ink" />
                )}
                <span
                  className={cn(
                    'pointer-events-none absolute top-1 text-xs leading-5.5',
                    day === today
                      ? 'right-1 min-w-5.5 rounded-full bg-brand px-1 text-center font-medium text-white'
                      : 'right-2',
                    day !== today && monthOf(day) !== month && 'text-faint',
                  )}
                >
                  {Number(day.slice(-2))}
                </span>
                <div className="pointer-events-none relative space-y-0.5 px-1 *:pointer-events-auto">
                  {all.slice(0, CHIPS).map((meeting) => (
                    <MeetingChip
                      key={meeting.id}
                      meeting={meeting}
                      tabIndex={cell.tabIndex}
                      isPast={meetingEnd(meeting) < now}
                      onView={() => onView(meeting)}
                    />
                  ))}
                  {all.length > CHIPS && (
                    <span className="block px-1.5 text-xs leading-5 text-quiet">
                      +{all.length - CHIPS} more
                    </span>
                  )}
                </div>
              </div>
            );
          })}
        </div>
      </div>
    </>
  );
}
