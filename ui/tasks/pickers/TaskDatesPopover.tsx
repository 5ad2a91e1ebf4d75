/*
 * Edits a start and a due date in a popover and hands both back together. DatesForm works on its
 * own copy, split into day and clock, so the caller hears nothing until Done or Clear; closing in
 * another way tells it nothing. Done is refused while the due date lies before the start.
 */
import { type ReactElement, useState } from 'react';
import { Button, Form, MenuCaption, Popover, PopoverContent, PopoverTrigger } from '../../core/controls';
import { CalendarDay } from '../../core/time';
import { DayAndTimeField } from './DayAndTimeField';
import { dayAndTimeIn, endText, startText } from './day-and-time';

/** Wall times of the display zone, "2024-03-05T18:00"; the empty text is none. */
export interface TaskDates {
  start: string;
  due: string;
}

interface DatesFormProps extends TaskDates {
  hasTimes: boolean;
  onDone(dates: TaskDates): void;
}

function DatesForm({ hasTimes, onDone, ...given }: DatesFormProps) {
  // Read from the props once only; the key given to DatesForm makes a fresh form when either date
  // changes.
  const [start, setStart] = useState(() => dayAndTimeIn(given.start));
  const [due, setDue] = useState(() => dayAndTimeIn(given.due));
  // Fills in times left out: a day alone starts at 00:00 and is due at 23:59, so a start and a due
  // on the same day without times are in order. A due of "2026-03-20" comes back as
  // "2026-03-20T23:59".
  const dates: TaskDates = { start: startText(start), due: endText(due) };
  // Comparing as text works because both have the same form, from year down to minute. An empty
  // date is in order with any other.
  const isReversed = dates.start !== '' && dates.due !== '' && dates.due < dates.start;
  return (
    <Form onSubmit={() => !isReversed && onDone(dates)} className="space-y-3 px-2 pt-1.5 pb-2">
      <DayAndTimeField name="Start" hasTime={hasTimes} value={start} onChange={setStart} />
      <DayAndTimeField
        name={hasTimes ? 'Due' : 'Target'}
        hasTime={hasTimes}
        value={due}
        onChange={setDue}
        min={CalendarDay.parse(start.day) ?? undefined}
        error={isReversed ? 'Due must be after start.' : undefined}
      />
      <div className="flex justify-end gap-2 pt-1">
        <Button size="sm" variant="quiet" onClick={() => onDone({ start: '', due: '' })}>
          Clear
        </Button>
        <Button size="sm" type="submit" disabled={isReversed}>
          Done
        </Button>
      </div>
    </Form>
  );
}

interface TaskDatesPopoverProps extends TaskDates {
  onChange(dates: TaskDates): void;
  /** Off where only the days count. */
  hasTimes?: boolean;
  /** The date on which the keyboard goes on. */
  opensAt?: keyof TaskDates;
  children: ReactElement;
}

export function TaskDatesPopover({
  start,
  due,
  onChange,
  hasTimes = true,
  opensAt = 'due',
  children,
}: TaskDatesPopoverProps) {
  const [isOpen, setOpen] = useState(false);
  return (
    <Popover open={isOpen} onOpenChange={setOpen}>
      <PopoverTrigger>{children}</PopoverTrigger>
      <PopoverContent
        align="start"
        aria-label="Dates"
        className="w-66"
        onOpenAutoFocus={(event) => {
          // The fields are picked by their place, so Start has to stay before Due in DatesForm.
          const fields = (event.currentTarget as HTMLElement).querySelectorAll<HTMLElement>('[data-date]');
          // Stops the popover from placing the focus itself, which would override the date asked
          // for by opensAt.
          event.preventDefault();
          fields[opensAt === 'start' ? 0 : 1]?.focus();
        }}
      >
        <MenuCaption>Dates</MenuCaption>
        <DatesForm
          key={`${start} ${due}`}
          start={start}
          due={due}
          hasTimes={hasTimes}
          onDone={(dates) => {
            setOpen(false);
            onChange(dates);
          }}
        />
      </PopoverContent>
    </Popover>
  );
}
