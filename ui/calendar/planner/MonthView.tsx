import { type UIEvent, useLayoutEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { cn, dayAfterKey } from '../../core/controls';
import { CalendarDay } from '../../core/time';
import { buildThreeMonthWeeks, monthOf } from './days';
import { MonthCell } from './MonthCell';
import { useCellCursor } from './use-cell-cursor';
import { type Jump, newItemTitle, type PlannerViewProps } from './view';

const LEAST_ROW = 100;
/** What stands above and below the weeks of the month. */
const AROUND = 245;
const COLUMNS = 'grid grid-cols-7 max-xl:grid-cols-[minmax(0,1fr)_repeat(5,minmax(0,2fr))_minmax(0,1fr)]';

/** The weeks of the month fill the window. */
export const monthRowHeight = (windowHeight: number, weeks: number): number =>
  Math.max(LEAST_ROW, Math.floor((windowHeight - AROUND) / weeks));

function onResize(changed: () => void) {
  window.addEventListener('resize', changed);
  return () => window.removeEventListener('resize', changed);
}

/** So high stand, over the foot of the weeks, the search for events and an open item. */
const SEARCH = 90;
const CARD = 380;

/**
 * Keeps the weeks where they are while the employee scrolls on into other months and these join the list, and goes to the
 * month whenever one of its days was asked for.
 */
function useMonthScroll({ shown, jump, card, onShow }: PlannerViewProps) {
  const month = monthOf(shown);
  const { weeks, centerStartIdx, centerEndIdx } = useMemo(() => buildThreeMonthWeeks(month), [month]);
  const ownWeeks = centerEndIdx - centerStartIdx;
  // Rows that changed their height on the way would make the page jump.
  const [asked, setAsked] = useState({ jump, ownWeeks });
  if (asked.jump !== jump) setAsked({ jump, ownWeeks });
  const windowHeight = useSyncExternalStore(onResize, () => window.innerHeight);
  const rowHeight = monthRowHeight(windowHeight, asked.ownWeeks);

  /** The month from its first week on, or from a later one where the day would be covered. */
  function firstWeekFor(day: CalendarDay, room: number): number {
    if (monthOf(day) !== month) return centerStartIdx;
    const free = Math.floor((room - (card ? CARD : SEARCH)) / rowHeight);
    const row = weeks.findIndex((week) => week.includes(day));
    return Math.max(centerStartIdx, row + 1 - Math.max(1, free));
  }

  const scroller = useRef<HTMLDivElement>(null);
  const top = useRef<{ sunday?: CalendarDay; below: number; jump?: Jump }>({ below: 0 });
  /** Where the page itself has scrolled to. */
  const placed = useRef(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a card that opens moves nothing
  useLayoutEffect(() => {
    if (!scroller.current) return;
    if (top.current.jump !== jump)
      top.current = {
        sunday: weeks[firstWeekFor(jump.day, scroller.current.clientHeight)]?.[0],
        below: 0,
        jump,
      };
    const row = weeks.findIndex(([sunday]) => sunday === top.current.sunday);
    scroller.current.scrollTop = row * rowHeight + top.current.below;
    placed.current = scroller.current.scrollTop;
  }, [weeks, centerStartIdx, rowHeight, jump]);

  function onScroll({ currentTarget: { scrollTop } }: UIEvent): void {
    const row = Math.floor(scrollTop / rowHeight);
    top.current = { ...top.current, sunday: weeks[row]?.[0], below: scrollTop - row * rowHeight };
  }
  function onScrollEnd({ currentTarget: { scrollTop, clientHeight } }: UIEvent): void {
    if (scrollTop === placed.current) return;
    const middle = weeks[Math.floor((scrollTop + clientHeight / 2) / rowHeight)]?.[3];
    if (middle && monthOf(middle) !== month) onShow(monthOf(middle));
  }
  return { month, weeks, rowHeight, scroller, onScroll, onScrollEnd };
}

/** The weeks of a month and of its neighbours, under one another. */
export function MonthView(view: PlannerViewProps) {
  const { today, events, card, now, onShow, onView, onNewOnDay } = view;
  const openId = card?.item?.id;
  const { month, weeks, rowHeight, scroller, onScroll, onScrollEnd } = useMonthScroll(view);
  const days = weeks.flat();
  const { grid, cellOf } = useCellCursor({
    entry: monthOf(today) === month ? today : month,
    isShown: (day) => days.includes(day as CalendarDay),
    next(from, key) {
      const day = dayAfterKey(from as CalendarDay, key);
      if (day && !days.includes(day)) onShow(day);
      return day;
    },
  });
  return (
    <>
      <div
        className={cn(
          COLUMNS,
          'h-15 shrink-0 items-center border-b border-line text-right text-sm text-quiet',
        )}
      >
        {(weeks[0] ?? []).map((day, weekday) => (
          <span
            key={day}
            className={cn('pr-2', weekday === new Date(today).getUTCDay() && 'font-semibold text-ink')}
          >
            {CalendarDay.format(day, { weekday: 'short' })}
          </span>
        ))}
      </div>
      <div
        ref={scroller}
        onScroll={onScroll}
        onScrollEnd={onScrollEnd}
        className="scroll-bare min-h-0 flex-1 pb-7.5 [overflow-anchor:none]"
      >
        <div ref={grid} className={cn(COLUMNS, '-ml-px')} style={{ gridAutoRows: rowHeight }}>
          {days.map((day) => (
            <MonthCell
              key={day}
              day={day}
              isToday={day === today}
              isOfMonth={monthOf(day) === month}
              isLow={rowHeight < 124}
              events={events.get(day)}
              openId={events.get(day)?.some(({ id }) => id === openId) ? openId : undefined}
              planned={card && !card.item && card.start.day === day ? newItemTitle(card) : undefined}
              now={now}
              {...cellOf(day)}
              onView={onView}
              onNewOnDay={onNewOnDay}
            />
          ))}
        </div>
      </div>
    </>
  );
}
