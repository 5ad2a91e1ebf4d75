/*
 * Shows a day and, if wanted, a time as two buttons, each opening a popover to choose from.
 * `DayAndTimeField` keeps no copy of the value: a choice goes out through `onChange` as a whole
 * new value, and the popover closes. Times are held as a 24-hour clock but listed by their labels,
 * so `QuarterHourList` converts on the way in and on the way out.
 */
import { Calendar, Clock } from 'lucide-react';
import { type ReactElement, type ReactNode, useState } from 'react';
import {
  Checked,
  cn,
  DatePicker,
  focusDay,
  MenuRow,
  openByName,
  Popover,
  PopoverContent,
  PopoverTrigger,
  useProblem,
} from '../../core/controls';
import { useValueCursor } from '../../core/controls/value-cursor';
import {
  CalendarDay,
  quarterHourTimes,
  spellTime,
  timeForms,
  timeLabelTo24h,
  timesOfDay,
  toTimeLabel,
} from '../../core/time';
import type { DayAndTime } from './day-and-time';

/**
 * Height of a row in pixels, used to work out the scroll position. It has to agree with
 * `min-h-5.5` on the rows, which is 22 pixels at Tailwind's default spacing and a root font of 16.
 */
const ROW = 22;

/** The quarters of a day, open where the chosen one is. */
function QuarterHourList({ value, onSelect }: { value: string; onSelect(clock: string): void }) {
  const chosen = toTimeLabel(value);
  // Leaves 40 pixels of earlier rows above the chosen one: for index 36 that is 36 * 22 - 40 =
  // 752. A time that is not in the list has index -1, and the maximum turns the negative result
  // into 0, the top. React passes null when the list is removed.
  const show = (list: HTMLElement | null) => {
    if (list) list.scrollTop = Math.max(0, quarterHourTimes.indexOf(chosen) * ROW - 40);
  };
  const { field, list, optionOf } = useValueCursor({
    items: quarterHourTimes,
    keyOf: (label) => label,
    nameOf: timeForms,
    named: timesOfDay,
    spell: spellTime,
    startAt: chosen,
    // The cursor works with labels, while the field's value is a 24-hour clock.
    onChoose: (label) => onSelect(timeLabelTo24h(label)),
  });
  return (
    <div
      ref={show}
      role="listbox"
      aria-label="Time"
      tabIndex={0}
      {...field}
      {...list}
      className="scroll-bare max-h-44 outline-none"
    >
      {quarterHourTimes.map((label) => {
        const option = optionOf(label);
        // The props written after the spread replace those of `option`, so its class name has to
        // be merged in again or it would be lost.
        return (
          <MenuRow
            key={label}
            {...option}
            aria-selected={label === chosen}
            className={cn(
              option.className,
              'min-h-5.5 rounded-sm text-xs tabular-nums',
              label === chosen && 'font-semibold text-brand',
            )}
          >
            {label}
          </MenuRow>
        );
      })}
    </div>
  );
}

interface ChoiceProps {
  isDate?: boolean;
  icon: ReactNode;
  text: string;
  /**
   * Names the popover, and together with `text` the button, so that the current value is read out
   * too.
   */
  label: string;
  className?: string;
  /**
   * Receives a function that closes the popover, since only the content knows when a choice has
   * been made.
   */
  children(close: () => void): ReactElement;
}

/** A value that opens what it is chosen from. */
function Choice({ isDate, icon, text, label, className, children }: ChoiceProps) {
  // The open state is held here so that the content can close the popover as well as the trigger.
  const [isOpen, setOpen] = useState(false);
  // Date and time differ in the keyboard: `openByName` handles keys on the time's button only, and
  // `focusDay` takes over the focus on opening for the date only. An undefined `data-date` leaves
  // the attribute out.
  return (
    <Popover open={isOpen} onOpenChange={setOpen}>
      <PopoverTrigger>
        <button
          type="button"
          {...useProblem()}
          data-date={isDate || undefined}
          aria-label={`${label}: ${text}`}
          onKeyDown={isDate ? undefined : openByName}
          className={cn(
            'flex h-8 min-w-0 items-center gap-1.5 rounded-md border border-edge bg-surface px-2 text-sm whitespace-nowrap transition-colors hover:border-edge-hover disabled:border-line disabled:bg-sunken disabled:text-mute aria-expanded:border-brand aria-invalid:border-danger [&>svg]:size-3.5 [&>svg]:text-faint',
            className,
          )}
        >
          {icon}
          <span className="truncate">{text}</span>
        </button>
      </PopoverTrigger>
      <PopoverContent
        side="top"
        align="start"
        aria-label={label}
        className="p-0"
        {...(isDate && { onOpenAutoFocus: focusDay })}
      >
        {children(() => setOpen(false))}
      </PopoverContent>
    </Popover>
  );
}

interface DayAndTimeFieldProps {
  /** "Start", or what its end is called. */
  name: string;
  /** Off where only the day counts. */
  hasTime?: boolean;
  value: DayAndTime;
  /**
   * Gets both parts, the changed and the unchanged one; the new value shows only once the caller
   * passes it back as `value`.
   */
  onChange(value: DayAndTime): void;
  /** The earliest day to choose; a day that was chosen before stays. */
  min?: CalendarDay;
  error?: string;
}

export function DayAndTimeField({ name, hasTime = true, value, onChange, min, error }: DayAndTimeFieldProps) {
  const day = CalendarDay.parse(value.day);
  // The calendar opens at the chosen day, else at the earliest one allowed, else at today. This is
  // only the starting point: a later change of `value` or `min` does not move the month, paging
  // does.
  const [month, setMonth] = useState(day ?? min ?? CalendarDay.today());
  return (
    <div>
      <span className="mb-1.5 block text-sm font-medium">
        {hasTime ? `${name} Date & Time` : `${name} Date`}
      </span>
      <Checked error={error}>
        <div className="flex gap-1.5">
          <Choice
            isDate
            label={`${name} date`}
            icon={<Calendar />}
            text={day ? CalendarDay.format(day) : 'Date'}
            className="flex-1"
          >
            {(close) => (
              <DatePicker
                month={month}
                onMonthChange={setMonth}
                value={day}
                min={min}
                onSelect={(chosen) => {
                  // The spread keeps the clock, so choosing another day does not lose the time.
                  onChange({ ...value, day: chosen });
                  close();
                }}
              />
            )}
          </Choice>
          {hasTime && (
            <Choice
              label={`${name} time`}
              icon={<Clock />}
              text={toTimeLabel(value.clock) || 'Time'}
              className="shrink-0"
            >
              {(close) => (
                <div className="w-24 p-1">
                  <QuarterHourList
                    value={value.clock}
                    onSelect={(clock) => {
                      // Here the day is kept, even if none has been chosen yet.
                      onChange({ ...value, clock });
                      close();
                    }}
                  />
                </div>
              )}
            </Choice>
          )}
        </div>
      </Checked>
    </div>
  );
}
