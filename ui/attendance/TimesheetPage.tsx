/*
 * Shows a month of the employee's days, week by week, beside the attendance. `Timesheet` calls
 * `useTimesheet` once and passes the result to the header and to the weeks, so both speak of the
 * same month.
 */
import { CalendarDays } from 'lucide-react';
import { EmptyState, FailedState, ScrollArea, TimesheetSkeleton } from '../core/controls';
import { AttendanceScreen } from './AttendanceScreen';
import { dayRowOf } from './timesheet/day-row';
import { MonthHeader } from './timesheet/MonthHeader';
import { TimesheetDayRow } from './timesheet/TimesheetDayRow';
import { useTimesheet } from './timesheet/use-timesheet';

/**
 * The type is taken from the hook, so a change to its result is checked here as well.
 */
function Weeks({ timesheet }: { timesheet: ReturnType<typeof useTimesheet> }) {
  const { loading, error, refetch, allMonthEntries, selectedMonth, selectedYear } = timesheet;
  // Loading is asked about first, so that neither an error nor an empty month is reported while an
  // answer is still on its way.
  if (loading) return <TimesheetSkeleton weeks={timesheet.comingDays} />;
  if (error)
    return (
      <FailedState
        title="Error Loading Data"
        text={error}
        onRetry={refetch}
        className="h-full justify-center"
      />
    );
  if (allMonthEntries.length === 0)
    return (
      <EmptyState
        icon={<CalendarDays className="size-4.5" />}
        title="No timesheet data available for this month"
        className="h-full justify-center"
      />
    );
  // Each entry is joined with the selected month and year to make its row. The day is key enough,
  // as it only has to differ within one week's list.
  return allMonthEntries.map(({ weekKey, weekNumber, entries }) => (
    <section key={weekKey}>
      <h2 className="flex items-center gap-4 pt-6 pb-3 text-sm font-medium text-quiet">
        Week {weekNumber}
        <span className="h-px flex-1 bg-line" />
      </h2>
      <ul className="divide-y divide-line overflow-hidden rounded-lg border border-line">
        {entries.map((entry) => (
          <TimesheetDayRow key={entry.day} {...dayRowOf(entry, selectedMonth, selectedYear)} />
        ))}
      </ul>
    </section>
  ));
}

function Timesheet() {
  // Called above the scroll area, whose key changes with the month. Inside it, the hook would be
  // mounted anew with every change of month and lose the selection.
  const timesheet = useTimesheet();
  return (
    <>
      <MonthHeader timesheet={timesheet} />
      {/* Every month begins at its top. */}
      <ScrollArea
        key={`${timesheet.selectedYear}-${timesheet.selectedMonth}`}
        className="pr-4 pb-8 pl-6 max-xl:pr-2 max-xl:pl-4"
      >
        <Weeks timesheet={timesheet} />
      </ScrollArea>
    </>
  );
}

/** The employee's days at work, month by month. */
export function TimesheetPage() {
  return (
    <AttendanceScreen>
      <h1 className="sr-only">Timesheet</h1>
      <Timesheet />
    </AttendanceScreen>
  );
}
