/*
 * Draws a button with the number of items that found no room, and a popup that lists them by
 * title. The caller cuts the list: a month cell with five events shows three and hands over the
 * other two, which gives "+2 more". Choosing a row closes the popup and passes the item's id on to
 * the caller.
 */
import { useState } from 'react';
import { cn, MenuRow, Popover, PopoverBackdrop, PopoverTrigger } from '../../core/controls';
import type { CalendarDay } from '../../core/time';
import type { CalendarEvent } from '../data/records';
import { dayTitle } from './days';
import { PlannerPopup } from './PlannerPopup';

interface MorePopupProps {
  day: CalendarDay;
  /** The items for which there is no room. */
  events: readonly Pick<CalendarEvent, 'id' | 'title'>[];
  onView(id: number): void;
  /**
   * The side of the button on which the popup opens.
   */
  side: 'top' | 'bottom';
  /** There is room for the number alone. */
  isShort?: boolean;
  /**
   * Reaches the button alone. A month cell passes its own here, so that Tab skips the buttons of
   * other days.
   */
  tabIndex?: number;
  className?: string;
}

/** "+2 more", and what they are. */
export function MorePopup({ day, events, onView, side, isShort, tabIndex, className }: MorePopupProps) {
  const [isOpen, setOpen] = useState(false);
  // Counts only the items handed in, not all those of the day.
  const count = events.length;
  return (
    <Popover open={isOpen} onOpenChange={setOpen}>
      <PopoverTrigger>
        <button
          type="button"
          tabIndex={tabIndex}
          aria-label={`${count} more on ${dayTitle(day)}`}
          className={cn(
            'flex h-6 w-fit max-w-full items-center rounded-sm px-1.5 text-xs text-quiet transition-colors hover:bg-black/5 hover:text-ink aria-expanded:bg-black/5',
            className,
          )}
        >
          +{count}
          {!isShort && ' more'}
        </button>
      </PopoverTrigger>
      <PopoverBackdrop />
      <PlannerPopup raw side={side} aria-label={dayTitle(day)} data-only-read className="w-[239px] p-1.5">
        <p className="px-2 pt-1 text-sm font-medium">{dayTitle(day)}</p>
        <p className="px-2 pb-1 text-xs text-faint">
          {count} more Meeting{count === 1 ? '' : 's'}
        </p>
        <div className="scroll-bare max-h-80">
          {events.map(({ id, title }) => (
            <MenuRow
              key={id}
              icon={<span className="h-3.5 w-0.5 shrink-0 rounded-full bg-brand" />}
              title={title}
              onClick={() => {
                // The popup holds its own open state, so it has to be closed here. Viewing an item
                // does not do that for it.
                setOpen(false);
                onView(id);
              }}
            >
              {title}
            </MenuRow>
          ))}
        </div>
      </PlannerPopup>
    </Popover>
  );
}
