import { useLayoutEffect, useRef } from 'react';
import { cn, useListCursor } from '../../../core/controls';
import { quarterHourTimes, timeLabelTo24h } from '../../../core/time';

const SLOTS = quarterHourTimes.map((label) => ({ label, clock: timeLabelTo24h(label) }));
const ROW = 32;

interface QuarterHourTimePickerProps {
  /** "09:30", or the empty text. */
  value: string;
  onSelect(clock: string): void;
  /** What the clock shows now, where the time is one of today. */
  now?: string;
  allowPastTimes?: boolean;
}

/** The times of a day in steps of 15 minutes. Of today those that have passed cannot be chosen. */
export function QuarterHourTimePicker({ value, onSelect, now, allowPastTimes }: QuarterHourTimePickerProps) {
  const list = useRef<HTMLDivElement>(null);
  const isPast = (clock: string) => !allowPastTimes && now !== undefined && clock < now;
  const inView = SLOTS.findIndex(({ clock }) => (now === undefined ? clock === value : clock >= now));
  const cursor = useListCursor({
    items: SLOTS.filter(({ clock }) => !isPast(clock)),
    keyOf: ({ clock }) => clock,
    onChoose: ({ clock }) => onSelect(clock),
    startAt: isPast(value) ? undefined : value,
  });
  useLayoutEffect(() => {
    // The time before stays in sight.
    if (inView > 0 && list.current) list.current.scrollTop = (inView - 1) * ROW;
  }, [inView]);
  return (
    <div
      ref={list}
      role="listbox"
      aria-label="Time"
      tabIndex={0}
      {...cursor.field}
      {...cursor.list}
      className="ring-inside scroll-bare h-55 w-27.5 rounded-sm"
    >
      {SLOTS.map((slot) => {
        const isDisabled = isPast(slot.clock);
        const isChosen = slot.clock === value;
        return (
          <button
            key={slot.clock}
            type="button"
            {...(!isDisabled && cursor.optionOf(slot))}
            role="option"
            tabIndex={-1}
            aria-selected={isChosen}
            disabled={isDisabled}
            className={cn(
              'flex h-8 w-full items-center px-4 text-sm tabular-nums transition-colors hover:bg-hover data-highlighted:bg-hover disabled:pointer-events-none disabled:text-mute',
              isChosen && 'bg-brand-tint font-semibold text-brand hover:bg-brand-tint',
            )}
          >
            {slot.label}
          </button>
        );
      })}
    </div>
  );
}
