/*
 * Draws the month's attendance as a ring with rows beneath it, and today's hours in a box of their
 * own. Ring and rows take the same list of shares, so their figures agree. The hours come from a
 * summary that is first brought up to the live count of minutes.
 */
import { Coffee, type LucideIcon, UserCheck, UserX } from 'lucide-react';
import type { AttendanceOverviewStats, AttendanceSummary } from '../state/records';
import { useWorkedMinutes } from '../state/use-work-time-timer';
import { countedOn } from '../state/work-time';
import { AttendanceDonut } from './AttendanceDonut';
import { type Share, sharesOf } from './shares';

interface AttendanceStatRowProps extends Share {
  Icon: LucideIcon;
}

/**
 * The text of the share is also the width of the bar, so it has to be a valid CSS percentage such
 * as "84.5%".
 */
function AttendanceStatRow({ label, text, Icon }: AttendanceStatRowProps) {
  return (
    <li className="flex items-center gap-3">
      <span className="grid size-8 shrink-0 place-items-center rounded-md bg-ground text-quiet">
        <Icon />
      </span>
      <span className="flex-1">
        <span className="flex justify-between text-sm">
          <span>{label}</span>
          <span className="font-medium">{text}</span>
        </span>
        <span className="mt-1.5 block h-1 overflow-hidden rounded-full bg-track">
          <span className="block h-full rounded-full bg-brand" style={{ width: text }} />
        </span>
      </span>
    </li>
  );
}

/** The parts that have a row of their own; anyone who came late was present all the same. */
const ICONS: Record<string, LucideIcon> = { Present: UserCheck, Break: Coffee, Absent: UserX };

/** How the month's attendance divides. */
export function AttendanceShares({ stats }: { stats: AttendanceOverviewStats }) {
  const shares = sharesOf(stats);
  // The total lies over the whole ring and lets the pointer through; otherwise it would keep the
  // tooltips of the parts from opening.
  return (
    <>
      <div className="relative mx-auto my-5 size-45" data-walkthrough="attendance-chart">
        <AttendanceDonut shares={shares} />
        <p className="pointer-events-none absolute inset-0 flex flex-col items-center justify-center">
          <span className="text-2xl font-semibold">{stats.total_attendance ?? 0}</span>
          <span className="max-w-28 text-center text-xs text-faint">Total Attendance</span>
        </p>
      </div>
      <ul className="space-y-3.5">
        {shares.map((share) => {
          // A label without an icon, such as Late, gives undefined, and React renders nothing for
          // it. The ring still has that part.
          const Icon = ICONS[share.label];
          return Icon && <AttendanceStatRow key={share.label} {...share} Icon={Icon} />;
        })}
      </ul>
    </>
  );
}

/** Today's work and the week's, which grow with the count. */
export function WorkedHours({ today }: { today: AttendanceSummary }) {
  // The hook gives minutes and the count goes in as seconds: 482 become 28,920. This countedOn
  // takes a day's summary, unlike its namesake for a whole month.
  const summary = countedOn(today, 60 * useWorkedMinutes());
  // An empty text falls back just as a missing one does.
  return (
    <div className="relative mt-7 rounded-lg border border-line px-4 py-3.5">
      <span className="absolute -top-2.5 right-3 rounded-full border border-line bg-surface px-2 text-2xs leading-4.5 text-quiet">
        {summary.expected_shift_time || '40 Hours'}
      </span>
      <dl className="grid grid-cols-2">
        <div>
          <dt className="text-xs text-faint">Active Time</dt>
          <dd className="text-lg font-medium">{summary.active_time || '0h 0m'}</dd>
        </div>
        <div className="border-l border-line pl-4">
          <dt className="text-xs text-faint">Weekly Total</dt>
          <dd className="text-lg font-medium">{summary.weekly_working_time || '0h 0m'}</dd>
        </div>
      </dl>
    </div>
  );
}
