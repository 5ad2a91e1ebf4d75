/*
 * Draws seven days as columns of hour buttons, with the day heads and all-day items held at the
 * top and the other items laid over the hours. One minute is one pixel high, which is what makes
 * the hour rows, the items and the line for the present time agree. Keys move a cursor through the
 * cells, and a step out of the week asks for the other week through onShow. A new jump scrolls to
 * its hour, while a mere change of week keeps the scroll position.
 */
import { useLayoutEffect, useRef } from 'react';
import { cn } from '../../core/controls';
import { CalendarDay } from '../../core/time';
import { wallTimeOf } from './card/times';
import { weekOf } from './days';
import { useCellCursor } from './use-cell-cursor';
import { useWeekSlide } from './use-week-slide';
import type { PlannerViewProps } from './view';
import { AllDayRow, WeekItems } from './WeekItems';

/**
 * In pixels, and bound to the h-15 of the rows and to WeekItems, which places an item at one pixel
 * a minute. Changed alone, it would move the line for the present time off its row.
 */
const HOUR_HEIGHT = 60;
const HOURS = Array.from({ length: 24 }, (_, hour) => hour);
/**
 * Shared by the heads, the all-day row and the hours, so that their columns line up. The minimum
 * of 0 keeps a long title from widening its day.
 */
const COLUMNS = 'grid grid-cols-[55px_repeat(7,minmax(0,1fr))]';

/**
 * Hour 0 becomes 12 am, 12 becomes 12 pm and 13 becomes 1 pm.
 */
const hourLabel = (hour: number) => `${hour % 12 || 12} ${hour < 12 ? 'am' : 'pm'}`;
/**
 * The day has to come first, with a blank after it: cellAfterKey splits there, and other places
 * find a cell's day by how its name starts.
 */
const cellName = (day: CalendarDay, hour: number) => `${day} ${hour}`;

/**
 * The hour stops at the ends of the day, but days run on past the week: from hour 23 ArrowDown
 * stays in the cell, and ArrowRight goes to hour 23 of the next day. Other keys give undefined.
 */
function cellAfterKey(cell: string, key: string): string | undefined {
  const [day = '', hour = ''] = cell.split(' ');
  const to = (days: number, hours: number) =>
    cellName(CalendarDay.addDays(day as CalendarDay, days), Math.min(23, Math.max(0, Number(hour) + hours)));
  switch (key) {
    case 'ArrowLeft':
      return to(-1, 0);
    case 'ArrowRight':
      return to(1, 0);
    case 'ArrowUp':
      return to(0, -1);
    case 'ArrowDown':
      return to(0, 1);
    case 'PageUp':
      return to(-7, 0);
    case 'PageDown':
      return to(7, 0);
  }
}

interface WeekViewProps extends PlannerViewProps {
  onNewAtHour(day: CalendarDay, hour: number): void;
}

/** Seven days with their hours. */
export function WeekView({ onNewAtHour, ...view }: WeekViewProps) {
  const { shown, today, now, zone, jump, onNewOnDay, onShow } = view;
  const days = weekOf(shown);
  // The clock of the given zone, not of the device. At 14:05 the line stands at 14 * 60 + 5 = 845
  // pixels.
  const [hour = 0, minute = 0] = wallTimeOf(now, zone).clock.split(':').map(Number);
  const scroller = useRef<HTMLDivElement>(null);
  const { onWheel, leaving, came } = useWeekSlide(shown, onShow);
  // The cursor enters at the present hour, on today if the week holds it and otherwise on the
  // week's second day.
  const { grid, cellOf, stop } = useCellCursor({
    entry: cellName(days.includes(today) ? today : (days[1] ?? shown), hour),
    isShown: (cell) => days.some((day) => cell.startsWith(day)),
    next(cell, key) {
      const to = cellAfterKey(cell, key);
      const day = to?.split(' ')[0] as CalendarDay | undefined;
      // The target may lie in a week that is not drawn yet, so that week is asked for; the cell's
      // name is returned either way.
      if (day && !days.includes(day)) onShow(day);
      return to;
    },
  });

  // False until the first placing, which goes to the present hour even if no hour is sought.
  const wasPlaced = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: time goes on without moving the page
  useLayoutEffect(() => {
    // An hour that was asked for comes first, then the present one if the jump leads to today.
    const sought = jump.hour ?? (jump.day === today ? hour : undefined);
    // On the way to other weeks the same hours stay in sight.
    if (wasPlaced.current && sought === undefined) return;
    wasPlaced.current = true;
    // Leaves one hour in sight above the sought one: 9 gives 8 * 60 = 480, and 0 is held at the
    // top instead of giving -60. A layout effect does this before the page is painted.
    if (scroller.current) scroller.current.scrollTop = Math.max(0, ((sought ?? hour) - 1) * HOUR_HEIGHT);
  }, [jump]);

  // A new came.weeks mounts the inner part anew, which the starting styles need to slide it in.
  // The scroller lies outside that key and so keeps its position.
  return (
    <div ref={scroller} onWheel={onWheel} className="scroll-bare min-h-0 flex-1 overscroll-x-contain">
      <div
        key={came.weeks}
        ref={grid}
        className={cn(
          'transition-[opacity,translate] duration-250 ease-out',
          came.from > 0 && 'starting:translate-x-10 starting:opacity-0',
          came.from < 0 && 'starting:-translate-x-10 starting:opacity-0',
          leaving > 0 && '-translate-x-10 opacity-0',
          leaving < 0 && 'translate-x-10 opacity-0',
        )}
      >
        <div className="sticky top-0 z-panel border-b border-line bg-surface">
          <div className={cn(COLUMNS, 'h-15')}>
            <span />
            {days.map((day) => (
              <button
                key={day}
                type="button"
                onClick={() => onNewOnDay(day)}
                aria-label={`New item on ${CalendarDay.format(day, { weekday: 'short', month: 'long', day: 'numeric' })}`}
                aria-current={day === today ? 'date' : undefined}
                className={cn(
                  'ring-inside flex items-center justify-center gap-2 border-l border-line text-sm transition-colors hover:bg-hover',
                  day === today ? 'font-semibold' : 'text-quiet',
                )}
              >
                {CalendarDay.format(day, { weekday: 'short' })}
                <span
                  className={cn(
                    'grid size-7 place-items-center rounded-full',
                    day === today && 'bg-brand text-white',
                  )}
                >
                  {Number(day.slice(8))}
                </span>
              </button>
            ))}
          </div>
          <AllDayRow {...view} days={days} className={COLUMNS} />
        </div>
        <div className={cn(COLUMNS, 'pb-20')}>
          <div className="text-right text-2xs text-faint tabular-nums">
            {HOURS.map((hour) => (
              <div key={hour} className="relative h-15">
                <span className="absolute top-1.5 right-2">{hourLabel(hour)}</span>
              </div>
            ))}
          </div>
          {days.map((day, weekday) => (
            <div key={day} className={cn('relative border-l border-line', weekday % 6 === 0 && 'bg-sunken')}>
              {HOURS.map((hour) => (
                <button
                  key={hour}
                  type="button"
                  {...cellOf(cellName(day, hour))}
                  onClick={() => onNewAtHour(day, hour)}
                  aria-label={`New item, ${CalendarDay.format(day, { weekday: 'short' })} ${hourLabel(hour)}`}
                  className="ring-inside block h-15 w-full scroll-my-25 border-b border-line/50 transition-colors hover:bg-black/3"
                />
              ))}
              <WeekItems {...view} day={day} tabIndex={stop.startsWith(day) ? 0 : -1} />
              {day === today && (
                <div
                  className="pointer-events-none absolute inset-x-0 flex -translate-y-1/2 items-center"
                  style={{ top: hour * HOUR_HEIGHT + minute }}
                >
                  <span className="-ml-1 size-2 rounded-full bg-brand" />
                  <span className="h-px flex-1 bg-brand" />
                </div>
              )}
            </div>
          ))}
        </div>
      </div>
    </div>
  );
}
