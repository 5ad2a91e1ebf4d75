import { useLayoutEffect, useRef } from 'react';
import { cn } from '../../../core/controls';
import { useValueCursor } from '../../../core/controls/value-cursor';
import { quarterHourTimes, spellTime, timeForms, timeLabelTo24h, timesOfDay } from '../../../core/time';

const slotOf = (label: string) => ({ label, clock: timeLabelTo24h(label) });
const SLOTS = quarterHourTimes.map(slotOf);
const SLOTS_OF_DAY = timesOfDay.map(slotOf);
const ROW = 32;

interface QuarterHourTimePickerProps {
  /** "09:30", or the empty text. */
  value: string;
  onSelect(clock: string): void;
  /** What the clock shows now, where the time is one of today. */
  now?: string;
  allowPastTimes?: boolean;
  /** The list begins after this time, and goes on past midnight: what is chosen there comes later. */
  after?: string;
}

/** The times of a day in steps of 15 minutes. Of today those that have passed cannot be chosen. */
export function QuarterHourTimePicker({
  value,
  onSelect,
  now = '',
  allowPastTimes,
  after,
}: QuarterHourTimePickerProps) {
  const list = useRef<HTMLDivElement>(null);
  const first = after === undefined ? 0 : SLOTS.findIndex(({ clock }) => clock > after);
  const slots = [...SLOTS.slice(first), ...SLOTS.slice(0, first)];
  const isPast = (clock: string) => !allowPastTimes && clock < now;
  const chosen = slots.findIndex(({ clock }) => clock === value && !isPast(clock));
  const inView = chosen < 0 ? slots.findIndex(({ clock }) => clock >= now) : chosen;
  const cursor = useValueCursor({
    items: slots.filter(({ clock }) => !isPast(clock)),
    keyOf: ({ clock }) => clock,
    nameOf: ({ label }) => timeForms(label),
    named: after === undefined ? SLOTS_OF_DAY.filter(({ clock }) => !isPast(clock)) : undefined,
    spell: spellTime,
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
      {slots.map((slot) => {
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
