import { cn } from '../../core/controls';
import { useLayout } from '../../core/theme/use-layout';
import type { CalendarDay } from '../../core/time';
import type { CalendarEvent } from '../data/records';
import { MeetingChip } from '../MeetingChip';
import { spanOf } from './card/card';
import { type Span, wallTimeOf } from './card/times';
import { takesDays } from './days';
import { placeSideBySide } from './lanes';
import { MorePopup } from './MorePopup';
import { newItemTitle, type PlannerViewProps } from './view';

const DAY = 24 * 60;
/** Minutes that a chip covers, however short its item is. */
const LEAST = 26;

/** Heights of a line of a title, and of what lies around it. */
const LINE = 16;
const PADDING = 10;

/** What a new item is called until it has an id. */
const NEW = Number.MIN_SAFE_INTEGER;

function minutesOf(clock: string): number {
  const [hour = 0, minute = 0] = clock.split(':').map(Number);
  return hour * 60 + minute;
}

type WeekItem = Pick<CalendarEvent, 'id' | 'title'> & Span;

/** From where to where an item lies in the column of the day on which it begins. */
function extentOf(item: WeekItem, zone: string) {
  const { start, end } = item;
  const from = wallTimeOf(start, zone);
  const to = wallTimeOf(Math.max(start, end), zone);
  // An item of the last minutes still shows its title.
  const top = Math.min(minutesOf(from.clock), DAY - LEAST);
  const bottom = to.day > from.day ? DAY : minutesOf(to.clock);
  return { item, start: top, end: Math.max(top + LEAST, bottom) };
}

interface WeekItemsProps extends PlannerViewProps {
  day: CalendarDay;
  /** The Tab key reaches the items of one day. */
  tabIndex: number;
}

/** The items of a day at their hours, and the new one that is being planned. */
export function WeekItems({ day, tabIndex, events, card, now, zone, onView }: WeekItemsProps) {
  const extents = (events.get(day) ?? [])
    .filter((event) => !takesDays(event))
    .map((event) => extentOf(event, zone));
  if (card && !card.item && card.start.day === day)
    extents.push(extentOf({ id: NEW, title: newItemTitle(card), ...spanOf(card) }, zone));
  const { placed, hidden } = placeSideBySide(extents, useLayout().panelsCover ? 2 : 3);
  return (
    <div className="pointer-events-none absolute inset-y-0 right-1 left-1 *:pointer-events-auto">
      {placed.map(({ item, start, end, lane, lanes }) => (
        <div
          key={item.id}
          className={cn('absolute pr-px pb-0.5', item.id === NEW && 'pointer-events-none!')}
          style={{
            top: start,
            height: end - start,
            left: `${(100 * lane) / lanes}%`,
            width: `${100 / lanes}%`,
          }}
        >
          <MeetingChip
            meeting={item}
            onView={onView}
            isActive={item.id === (card?.item?.id ?? (card ? NEW : undefined))}
            isPast={item.end < now}
            tabIndex={tabIndex}
            lines={Math.floor((end - start - PADDING) / LINE)}
            className="h-full items-start pt-1"
          />
        </div>
      ))}
      {hidden.map(({ start, items }) => (
        <div key={start} className="absolute right-0 w-1/2 xl:w-1/3" style={{ top: start + 2 }}>
          <MorePopup day={day} events={items} onView={onView} side="bottom" isShort tabIndex={tabIndex} />
        </div>
      ))}
    </div>
  );
}

interface AllDayRowProps extends PlannerViewProps {
  days: CalendarDay[];
  className: string;
}

/** What takes days stands above the hours; without any there is no row. */
export function AllDayRow({ days, events, card, onView, className }: AllDayRowProps) {
  const columns = days.map((day) => ({
    day,
    all: (events.get(day) ?? []).filter(takesDays),
  }));
  if (columns.every(({ all }) => all.length === 0)) return null;
  return (
    <div className={className}>
      <span />
      {columns.map(({ day, all: [first, ...others] }) => (
        <div key={day} className="min-w-0 border-l border-line px-1 pb-1">
          {first && <MeetingChip meeting={first} onView={onView} isActive={first.id === card?.item?.id} />}
          {others.length > 0 && <MorePopup day={day} events={others} onView={onView} side="bottom" />}
        </div>
      ))}
    </div>
  );
}
