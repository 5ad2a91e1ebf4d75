import { FileText } from 'lucide-react';
import { EmptyState, FailedState, ScrollArea, SummariesListSkeleton } from '../core/controls';
import { useAuthContext } from '../core/session';
import { AttendanceScreen } from './AttendanceScreen';
import { byDate, timeOfEntry } from './summaries/entries';
import { SummaryItem } from './summaries/SummaryItem';
import { useSummaries } from './summaries/use-summaries';

function SummaryDateDivider({ date }: { date: string }) {
  return (
    <h2 className="flex items-center gap-4 pt-6 pb-3 text-sm font-medium text-quiet before:h-px before:flex-1 before:bg-line after:h-px after:flex-1 after:bg-line">
      {date}
    </h2>
  );
}

function Summaries() {
  const { loading, error, summaries, refetch } = useSummaries();
  const { employee, profileData } = useAuthContext();
  if (loading) return <SummariesListSkeleton className="pt-6" />;
  if (error)
    return (
      <FailedState
        title="Error Loading Summaries"
        text={error}
        onRetry={refetch}
        className="h-full justify-center"
      />
    );
  if (summaries.length === 0)
    return (
      <EmptyState
        icon={<FileText className="size-4.5" />}
        title="No summaries yet"
        text="Your daily summaries will appear here once you submit one."
        className="h-full justify-center"
      />
    );
  return byDate(summaries).map(([date, entries]) => (
    <section key={date}>
      <SummaryDateDivider date={date} />
      <ul className="space-y-7.5">
        {entries.map((entry) => (
          <SummaryItem
            key={entry.id}
            name={employee?.name || 'User'}
            time={timeOfEntry(entry, profileData?.shifts?.[0]?.time_zone)}
            message={entry.summary_text}
            adminRemarks={entry.admin_remarks}
          />
        ))}
      </ul>
    </section>
  ));
}

/** The daily summaries that the employee has submitted, the latest first. */
export function SummariesPage() {
  return (
    <AttendanceScreen>
      <ScrollArea className="pr-4 pb-8 pl-6 max-xl:pr-2 max-xl:pl-4">
        <div className="mx-auto h-full max-w-231.5">
          <Summaries />
        </div>
      </ScrollArea>
    </AttendanceScreen>
  );
}
