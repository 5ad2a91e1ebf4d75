/*
 * Lets somebody pick a day no later than today, from a month grid with buttons that step by a
 * month or a year. The month in view is held as a day within it, which the buttons and the grid
 * both change. A chosen day goes straight to onSelect.
 */
import { ChevronLeft, ChevronRight, ChevronsLeft, ChevronsRight } from 'lucide-react';
import { useState } from 'react';
import { DateGrid, Dialog, DialogClose, DialogTitle, focusPanel, IconButton } from '../../../core/controls';
import { CalendarDay } from '../../../core/time';
import { isMidSentence } from '../../../core/window/in-use';
import { writeOnBelow } from '../../../core/window/use-write-on';

/**
 * The order counts: the first two are drawn before the name of the month, the other two after it.
 */
const STEPS = [
  ['Previous year', -12, ChevronsLeft],
  ['Previous month', -1, ChevronLeft],
  ['Next month', 1, ChevronRight],
  ['Next year', 12, ChevronsRight],
] as const;

interface JumpToDateModalProps {
  onSelect(day: CalendarDay): void;
  onClose(): void;
}

/** A day up to today. */
export function JumpToDateModal({ onSelect, onClose }: JumpToDateModalProps) {
  // Read once, so the limit does not shift while the dialog is open.
  const [today] = useState(() => CalendarDay.today());
  const [month, setMonth] = useState(today);
  // The first seven characters are the year and month, as 2025-03 in 2025-03-14.
  const isLatest = month.slice(0, 7) === today.slice(0, 7);

  const steps = STEPS.map(([label, months, Icon]) => (
    <IconButton
      key={label}
      size="sm"
      label={label}
      disabled={months > 0 && isLatest}
      onClick={() => {
        // With today at 14 March 2025 and June 2024 in view, a year forward would be June 2025, so
        // it stops at today.
        const next = CalendarDay.addMonths(month, months);
        setMonth(CalendarDay.compare(next, today) > 0 ? today : next);
      }}
    >
      <Icon className="size-4" />
    </IconButton>
  ));

  return (
    <Dialog
      open
      onClose={onClose}
      // The first button turns the year: a blank of anyone who is in the middle of a sentence must not press it.
      onOpenAutoFocus={focusPanel}
      onKeyDown={(event) => isMidSentence() && writeOnBelow(event, onClose)}
      className="w-80 p-5"
    >
      <DialogTitle className="pr-8">Jump to a specific date</DialogTitle>
      <div className="mt-3 flex items-center">
        {steps.slice(0, 2)}
        <span className="flex-1 text-center text-sm font-medium" aria-live="polite">
          {CalendarDay.format(month, { month: 'long', year: 'numeric' })}
        </span>
        {steps.slice(2)}
      </div>
      <DateGrid
        month={month}
        onMonthChange={setMonth}
        today={today}
        max={today}
        onSelect={onSelect}
        className="mt-2 text-sm [&_button]:size-9"
      />
      <DialogClose className="absolute top-3.5 right-3.5" />
    </Dialog>
  );
}
