/*
 * Lists the submitted summaries by date beside the attendance. `Summaries` chooses between the
 * list and its loading, failed and empty states. `SummaryList` groups the entries and gives the
 * virtual list one item per date, so a divider is always mounted together with its entries.
 */
import { FileText } from 'lucide-react';
import { EmptyState, FailedState, ScrollArea, SummariesListSkeleton, VirtualList } from '../core/controls';
import { useAuthContext } from '../core/session';
import { AttendanceScreen } from './AttendanceScreen';
import { useShiftZone } from './state/work-date';
import { byDate, timeOfEntry } from './summaries/entries';
import { SummaryItem } from './summaries/SummaryItem';
import { useSummaries } from './summaries/use-summaries';
import type { DailySummaryEntry } from './timesheet/client';

/**
 * The lines at both sides are pseudo-elements, so the heading's own text is just the date.
 */
function SummaryDateDivider({ date }: { date: string }) {
  return (
    <h2 className="flex items-center gap-4 pt-6 pb-3 text-sm font-medium text-quiet before:h-px before:flex-1 before:bg-line after:h-px after:flex-1 after:bg-line">
      {date}
    </h2>
  );
}

/**
 * The list and the states that stand in for it share these, so nothing shifts sideways when one
 * replaces the other.
 */
const SCROLLS = 'pr-4 pb-8 pl-6 max-xl:pr-2 max-xl:pl-4';
const COLUMN = 'mx-auto max-w-231.5';

function SummaryList({ summaries }: { summaries: DailySummaryEntry[] }) {
  const { employee } = useAuthContext();
  const shiftZone = useShiftZone();
  // Pairs of a date and its entries. The first date is also the list's key: a summary for a new
  // first date mounts the list anew, while one more for the same date leaves it and its scroll
  // position as they are.
  const dates = byDate(summaries);
  return (
    <VirtualList
      // A new date comes into sight.
      key={dates[0]?.[0]}
      items={dates}
      keyOf={([date]) => date}
      estimatedHeight={150}
      className={SCROLLS}
    >
      {([date, entries]) => (
        <section className={COLUMN}>
          <SummaryDateDivider date={date} />
          <ul className="space-y-7.5">
            {entries.map((entry) => (
              <SummaryItem
                key={entry.id}
                name={employee?.name || 'User'}
                time={timeOfEntry(entry, shiftZone)}
                message={entry.summary_text}
                adminRemarks={entry.admin_remarks}
              />
            ))}
          </ul>
        </section>
      )}
    </VirtualList>
  );
}

function Summaries() {
  const { value: summaries = [], loading, error, reload } = useSummaries();
  // Comes before loading and error, so summaries that are already there stay in sight while they
  // are loaded again, or if that fails.
  if (summaries.length > 0) return <SummaryList summaries={summaries} />;
  return (
    <ScrollArea className={SCROLLS}>
      {loading && <SummariesListSkeleton className={COLUMN} />}
      {error && (
        <FailedState
          title="Error Loading Summaries"
          text={error}
          onRetry={reload}
          className="h-full justify-center"
        />
      )}
      {!loading && !error && (
        <EmptyState
          icon={<FileText className="size-4.5" />}
          title="No summaries yet"
          text="Your daily summaries will appear here once you submit one."
          className="h-full justify-center"
        />
      )}
    </ScrollArea>
  );
}

/** The daily summaries that the employee has submitted, the latest first. */
export function SummariesPage() {
  // The heading stands outside `Summaries`, so a screen reader finds it in every state.
  return (
    <AttendanceScreen>
      <h1 className="sr-only">Summaries</h1>
      <Summaries />
    </AttendanceScreen>
  );
}
