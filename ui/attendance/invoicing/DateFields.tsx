/*
 * Draws the issue and due date of an invoice as two buttons that each open a calendar. DateFields
 * holds which calendar is open and turns a chosen day into a change of the form, while DateField
 * keeps just the month in view. The dates themselves stay in the form as text and are parsed on
 * each render. The issue date also sets where the calendar of the due date starts and which days
 * it offers.
 */
import { Calendar } from 'lucide-react';
import { useId, useState } from 'react';
import {
  Button,
  cn,
  DatePicker,
  FieldName,
  focusDay,
  Popover,
  PopoverContent,
  PopoverTrigger,
} from '../../core/controls';
import { CalendarDay } from '../../core/time';
import { CAPTION } from './controls';
import { formatInvoiceDate } from './filters';
import type { InvoiceForm } from './form';

interface DateFieldProps {
  label: string;
  /** YYYY-MM-DD, or empty. */
  value: string;
  /** The month that opens when there is no value. */
  startAt: CalendarDay;
  /** The earliest day that can be chosen. */
  min?: CalendarDay;
  /**
   * Held by the parent, so that opening one calendar can close the other.
   */
  open: boolean;
  onOpenChange(open: boolean): void;
  onSelect(day: CalendarDay): void;
}

/**
 * Choosing a day hands it to the parent and then closes the calendar. The button is named by its
 * label and its own text together, so a screen reader tells the field and the chosen date.
 */
function DateField({ label, value, startAt, min, open, onOpenChange, onSelect }: DateFieldProps) {
  const id = useId();
  const day = CalendarDay.parse(value);
  // useState reads startAt on the first render alone; later changes of it reach the calendar when
  // it is opened.
  const [month, setMonth] = useState(startAt);
  return (
    <div className="min-w-0">
      <span id={`${id}-label`} className={cn(CAPTION, 'mb-1.5 block')}>
        <FieldName>{label}</FieldName>
      </span>
      <Popover
        open={open}
        onOpenChange={(next) => {
          // Paging through months without choosing leaves no trace: the next opening starts at the
          // chosen day again, or at startAt, which may have moved with the issue date.
          setMonth(day ?? startAt);
          onOpenChange(next);
        }}
      >
        <PopoverTrigger>
          <Button
            id={id}
            variant="outline"
            aria-labelledby={`${id}-label ${id}`}
            className={cn(
              'w-full justify-between px-2.5 font-normal aria-expanded:border-brand aria-expanded:outline-2 aria-expanded:-outline-offset-1 aria-expanded:outline-brand',
              !value && 'text-faint',
            )}
          >
            <span className="truncate">{value ? formatInvoiceDate(value) : 'Select date'}</span>
            <Calendar className="text-faint" />
          </Button>
        </PopoverTrigger>
        <PopoverContent
          align="start"
          aria-label={label}
          data-only-read
          className="p-0"
          // The other fields can be filled while the calendar stays in sight.
          onInteractOutside={(event) => event.preventDefault()}
          onOpenAutoFocus={focusDay}
          onCloseAutoFocus={(event) => {
            // The calendar that took its place has the focus by now.
            if (document.activeElement !== document.body) event.preventDefault();
          }}
        >
          <DatePicker
            month={month}
            onMonthChange={setMonth}
            value={day}
            min={min}
            onSelect={(chosen) => {
              onSelect(chosen);
              onOpenChange(false);
            }}
            className="w-54 p-2.5"
          />
        </PopoverContent>
      </Popover>
    </div>
  );
}

interface DateFieldsProps {
  form: InvoiceForm;
  onChange(changes: Partial<InvoiceForm>): void;
}

/** Issue and due date, of whose calendars one is open at a time. */
export function DateFields({ form, onChange }: DateFieldsProps) {
  // One value for both fields rather than a flag for each, so two calendars cannot be open
  // together.
  const [opened, setOpened] = useState<'issue' | 'due' | null>(null);
  const today = CalendarDay.today();
  // Null while no issue date is set. The due calendar then starts at today and has no earliest
  // day; with an issue date of 2026-03-12 it starts there and offers nothing earlier.
  const issued = CalendarDay.parse(form.issue_date);
  const opening = (name: 'issue' | 'due') => ({
    open: opened === name,
    // Since a click outside does not close a calendar, it is this switch from one name to the
    // other that closes the first when the second is opened.
    onOpenChange: (open: boolean) => setOpened(open ? name : null),
  });
  return (
    <>
      <DateField
        label="Issue Date *"
        value={form.issue_date}
        startAt={today}
        min={today}
        onSelect={(issue_date) => onChange({ issue_date })}
        {...opening('issue')}
      />
      <DateField
        label="Due Date"
        value={form.due_date}
        startAt={issued ?? today}
        min={issued ?? undefined}
        onSelect={(due_date) => onChange({ due_date })}
        {...opening('due')}
      />
    </>
  );
}
