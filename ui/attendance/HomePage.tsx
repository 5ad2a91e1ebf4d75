/*
 * Draws the home page from a single reading of the clock: a greeting, the work-time pill and a
 * grid of panels. The tasks and meetings are loaded above their cards and handed down with a way
 * to retry, while the other two cards get only the time. Each card has a boundary of its own; the
 * one around the grid catches what the loading hooks throw.
 */
import { SectionErrorBoundary } from '../core/boundaries';
import { useAuthContext } from '../core/session';
import { isolated } from '../core/text';
import { CalendarDay, useNow } from '../core/time';
import { AnnouncementsCard } from './home/AnnouncementsCard';
import { firstName, greetingNow } from './home/greeting';
import { LatestTasksCard } from './home/LatestTasksCard';
import { useLatestTasks, useTodayMeetings } from './home/loaders';
import { MeetingsCard } from './home/MeetingsCard';
import { WeeklyProductivityCard } from './home/WeeklyProductivityCard';
import { WorkTimePill } from './work-time/WorkTimePill';

function Greeting({ now }: { now: number }) {
  const { employee, profileData } = useAuthContext();
  const { text, sign, picture } = greetingNow(now);
  // The name may be missing from both sources; the greeting then stands alone, without its comma.
  const name = firstName(employee?.name ?? profileData?.employee.name);
  return (
    <h1 className="flex min-w-0 animate-rise items-center gap-2.5 text-2xl font-semibold [animation-duration:var(--duration-slow)]">
      <span className="truncate">{name ? `${text}, ${isolated(name)}` : text}</span>
      <img className="size-6.5 shrink-0" src={picture} alt={sign} draggable={false} />
    </h1>
  );
}

/**
 * A component of its own, so that its hooks run inside the outer boundary and lose their state
 * when the key changes.
 */
function Panels({ now, today }: { now: number; today: CalendarDay }) {
  const tasks = useLatestTasks(now);
  const meetings = useTodayMeetings(today);
  return (
    <div className="mt-7 grid gap-px overflow-hidden rounded-lg border border-line bg-line md:grid-cols-2">
      <SectionErrorBoundary>
        <LatestTasksCard tasks={tasks.list} failed={tasks.failed} onRetry={tasks.reload} />
      </SectionErrorBoundary>
      <SectionErrorBoundary>
        <MeetingsCard events={meetings.list} now={now} failed={meetings.failed} onRetry={meetings.reload} />
      </SectionErrorBoundary>
      <SectionErrorBoundary>
        <AnnouncementsCard now={now} />
      </SectionErrorBoundary>
      <SectionErrorBoundary>
        <WeeklyProductivityCard now={now} />
      </SectionErrorBoundary>
    </div>
  );
}

export function HomePage() {
  const now = useNow();
  // Also the key of the panels, so it has to read the same at every moment of one day. A key that
  // moved with `now` would mount the panels, and load their data, again and again.
  const today = CalendarDay.at(now);
  return (
    <div className="mx-auto max-w-300 px-10 pt-9 pb-10 max-xl:px-6">
      <div className="flex flex-wrap items-center justify-between gap-x-6 gap-y-4">
        <Greeting now={now} />
        <WorkTimePill />
      </div>
      {/* Whatever happens in there, the employee can still check in. */}
      <SectionErrorBoundary>
        {/* A new day is a new visit: everything is asked for again. */}
        <Panels key={today} now={now} today={today} />
      </SectionErrorBoundary>
    </div>
  );
}
