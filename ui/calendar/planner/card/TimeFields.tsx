/*
 * Shows when an item begins and ends, with buttons that open a calendar for the days and a list
 * for the times. Each button keeps its own open state and closes as soon as something is chosen.
 * The choice is not written directly: `chooseStart` and `chooseEnd` turn it, together with the
 * whole card, into the changes that go to `onChange`. What counts as today and as past follows the
 * zone of the card, not that of the computer.
 */
import { ArrowRight } from 'lucide-react';
import { type ComponentProps, useState } from 'react';
import { cn, DatePicker, focusDay, openByName, Popover, PopoverTrigger } from '../../../core/controls';
import { CalendarDay, toTimeLabel } from '../../../core/time';
import { PlannerPopup } from '../PlannerPopup';
import { chooseEnd, chooseStart, type PlannerCard } from './card';
import { QuarterHourTimePicker } from './QuarterHourTimePicker';
import { wallTimeOf } from './times';

/** A value of the card that opens the choice of another one. */
export function CardValue({ className, ...rest }: ComponentProps<'button'>) {
  // Whatever else is passed in, such as handlers and `aria` attributes, reaches the button itself.
  // The style of the open state depends on it, as it reads `aria-expanded`.
  return (
    <button
      type="button"
      {...rest}
      className={cn(
        'flex h-7 shrink-0 items-center rounded-md px-2 text-sm whitespace-nowrap transition-colors hover:bg-hover aria-expanded:bg-hover',
        className,
      )}
    />
  );
}

interface DayFieldProps {
  label: string;
  value: CalendarDay;
  min: CalendarDay;
  onSelect(day: CalendarDay): void;
}

function DayField({ label, value, min, onSelect }: DayFieldProps) {
  /** None while it is closed. */
  const [month, setMonth] = useState<CalendarDay | null>(null);
  // One state holds both whether the calendar is open and which month it shows. Opening starts
  // from `value` again, even if somebody had paged on to another month before closing.
  return (
    <Popover open={month !== null} onOpenChange={(isOpen) => setMonth(isOpen ? value : null)}>
      <PopoverTrigger>
        <CardValue aria-label={`${label}, ${CalendarDay.format(value)}`}>
          {CalendarDay.format(value)}
        </CardValue>
      </PopoverTrigger>
      <PlannerPopup aria-label={label} data-only-read onOpenAutoFocus={focusDay}>
        <DatePicker
          month={month ?? value}
          onMonthChange={setMonth}
          value={value}
          min={min}
          onSelect={(day) => {
            setMonth(null);
            onSelect(day);
          }}
          className="w-49 p-0"
        />
      </PlannerPopup>
    </Popover>
  );
}

interface ClockFieldProps extends ComponentProps<typeof QuarterHourTimePicker> {
  label: string;
  /** Stands there while there is no time. */
  placeholder: string;
  /** The date beside it is that of the day before. */
  isNextDay?: boolean;
}

function ClockField({ label, placeholder, isNextDay, value, onSelect, ...picker }: ClockFieldProps) {
  const [isOpen, setOpen] = useState(false);
  // The label is empty where there is no time, and the placeholder then stands in for it on the
  // button and in its spoken name.
  const shown = toTimeLabel(value) || placeholder;
  return (
    <Popover open={isOpen} onOpenChange={setOpen}>
      <PopoverTrigger>
        <CardValue
          aria-label={`${label}, ${shown}${isNextDay ? ' on the next day' : ''}`}
          onKeyDown={openByName}
        >
          {shown}
          {isNextDay && (
            <sup title="On the next day" className="ml-0.5 text-faint">
              +1
            </sup>
          )}
        </CardValue>
      </PopoverTrigger>
      <PlannerPopup raw aria-label={label}>
        <QuarterHourTimePicker
          {...picker}
          value={value}
          onSelect={(clock) => {
            setOpen(false);
            onSelect(clock);
          }}
        />
      </PlannerPopup>
    </Popover>
  );
}

interface TimeFieldsProps {
  card: PlannerCard;
  onChange(changes: Partial<PlannerCard>): void;
}

/** When it begins and ends. A meeting has one date, an event may take several days. */
export function TimeFields({ card, onChange }: TimeFieldsProps) {
  const { type, zone, start, end } = card;
  const isMeeting = type === 'meeting';
  const now = wallTimeOf(Date.now(), zone);
  // On any other day the picker gets no `now` and blocks nothing. If it is 14:05 on the chosen
  // day, 14:00 is blocked and 14:15 is the first time left.
  const clockNow = (day: CalendarDay) => (day === now.day ? now.clock : undefined);
  // A new item cannot be put at a time that has passed; one that is already stored can.
  const clockField = { allowPastTimes: card.item !== undefined };
  // Where an event ends on a later day, any time of that day will do, so the list starts at
  // midnight. Otherwise it begins after the start: from 22:00 the first choice is 22:15, and after
  // 23:45 it goes on with 00:00. A meeting stays with this second list even when it ends past
  // midnight, which the +1 then shows.
  const endsOnChosenDay = !isMeeting && end.day > start.day;
  return (
    <>
      <DayField
        label={isMeeting ? 'Date' : 'Start date'}
        value={start.day}
        min={now.day}
        onSelect={(day) => onChange(chooseStart[isMeeting ? 'dayOfMeeting' : 'dayOfEvent'](card, day))}
      />
      <ClockField
        {...clockField}
        label="Start time"
        placeholder={isMeeting ? 'Start' : 'Add time'}
        value={start.clock}
        now={clockNow(start.day)}
        onSelect={(clock) => onChange(chooseStart.clock(card, clock))}
      />
      <ArrowRight className="mx-0.5 size-3.5 text-faint" />
      {!isMeeting && (
        <DayField
          label="End date"
          value={end.day}
          min={start.day}
          onSelect={(day) => onChange(chooseEnd.day(card, day))}
        />
      )}
      <ClockField
        {...clockField}
        label="End time"
        placeholder={isMeeting ? 'End' : 'Add time'}
        value={end.clock}
        {...(endsOnChosenDay ? { now: clockNow(end.day) } : { after: start.clock })}
        isNextDay={isMeeting && end.day > start.day}
        onSelect={(clock) => onChange(chooseEnd.clock(card, clock))}
      />
    </>
  );
}
