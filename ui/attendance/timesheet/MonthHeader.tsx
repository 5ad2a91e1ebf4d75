/*
 * Shows the figures of the selected month in a description list and steps to its neighbours
 * through changeMonth. It holds no state of its own: month, sums, loading and error come from the
 * timesheet it is handed.
 */
import { ChevronLeft, ChevronRight } from 'lucide-react';
import { IconButton, Skeleton } from '../../core/controls';
import { MONTH_NAMES } from './month';
import type { useTimesheet } from './use-timesheet';

/** The sums of a month, and the way to the months beside it. */
export function MonthHeader({ timesheet }: { timesheet: ReturnType<typeof useTimesheet> }) {
  // selectedMonth counts from 1, so March is 3 and its name is looked up at index 2.
  const { loading, error, monthlySummary, selectedMonth, selectedYear, daysLeftInYear, changeMonth } =
    timesheet;
  // Loading hides even a sum that is already there. Otherwise a sum that came is shown even beside
  // an error; a missing one becomes a dash after an error, else the given zero text.
  const sum = (text: string | undefined, none: string) =>
    loading ? <Skeleton className="my-1 h-4.5 w-20" /> : (text ?? (error ? '—' : none));
  // Each key is caption and React key at once, and their order here is the order on screen. The
  // days left bypass `sum`, so they stay visible while loading and after an error.
  const figures = {
    'Reported time this month': sum(monthlySummary?.total_work_time, '0 H 0 Min'),
    'Required Time': sum(monthlySummary?.required_time, '0h 0m'),
    'Overtime this month': sum(monthlySummary?.overtime, '0h 0m'),
    [`days left in ${selectedYear}`]: `${daysLeftInYear} ${daysLeftInYear === 1 ? 'Day' : 'Days'}`,
  };
  return (
    <header className="flex h-28 shrink-0 items-center gap-6 border-b border-line px-6 max-xl:flex-col-reverse max-xl:items-stretch max-xl:justify-center max-xl:gap-3 max-xl:px-4">
      <dl className="flex min-w-0 gap-6 overflow-hidden max-xl:justify-between max-xl:gap-3">
        {Object.entries(figures).map(([caption, value]) => (
          <div
            key={caption}
            className="flex flex-col-reverse border-l border-line pl-6 first:border-0 first:pl-0 max-xl:pl-3"
          >
            <dt className="text-xs whitespace-nowrap text-faint max-xl:text-2xs">{caption}</dt>
            <dd className="text-xl font-semibold whitespace-nowrap max-xl:text-lg">{value}</dd>
          </div>
        ))}
      </dl>
      <div className="ml-auto flex items-center max-xl:-mx-2">
        <IconButton label="Previous month" onClick={() => changeMonth('prev')}>
          <ChevronLeft />
        </IconButton>
        <span className="w-27 text-center text-sm font-medium max-xl:flex-1" aria-live="polite">
          {MONTH_NAMES[selectedMonth - 1]} {selectedYear}
        </span>
        <IconButton label="Next month" onClick={() => changeMonth('next')}>
          <ChevronRight />
        </IconButton>
      </div>
    </header>
  );
}
