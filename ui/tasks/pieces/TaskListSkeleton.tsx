/*
 * Draws grey placeholder rows in the shape of a grouped task list while the tasks load.
 * TaskListSkeleton makes one block with a header for each number in groups and fills it with that
 * many TaskRowSkeleton rows. It hands each row a title width, so that neighbouring rows differ in
 * length.
 */
import { Loading, Skeleton } from '../../core/controls';

/**
 * Taken in turn across group borders, so the pattern does not start anew in each group.
 */
const TITLES = ['58%', '42%', '66%', '37%', '51%', '45%'] as const;
const GROUPS = [3, 4, 2];

export function TaskRowSkeleton({ width }: { width: string }) {
  return (
    <div className="flex h-10 items-center gap-2.5 pr-4 pl-2.5">
      <Skeleton className="size-4 shrink-0 rounded-sm" />
      <Skeleton className="h-3 w-11 shrink-0" />
      <span className="mx-1.25 size-3.5 shrink-0 rounded-full border border-dashed border-mute" />
      <span className="min-w-0 flex-1">
        <Skeleton className="h-3" style={{ width }} />
      </span>
      <Skeleton className="h-5 w-18 shrink-0 rounded-full max-lg:hidden" />
      <Skeleton className="size-5.5 shrink-0 rounded-full" />
      <Skeleton className="h-3 w-10 shrink-0" />
    </div>
  );
}

/** The shape of a task list, with so many rows in each of its groups. */
export function TaskListSkeleton({ groups = GROUPS }: { groups?: readonly number[] }) {
  // Counts the rows above a group. With 3, 4 and 2 rows, the second row of the last group gets (7
  // + 1) % 6 = 2, which is 66%.
  const rowsBefore = (group: number) => groups.slice(0, group).reduce((sum, rows) => sum + rows, 0);
  return (
    <Loading
      label="Loading tasks"
      className="divide-y divide-line overflow-clip rounded-lg border border-line"
    >
      {groups.map((rows, group) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they have nothing else
        <div key={group}>
          <div className="flex h-9 items-center gap-2 border-b border-line bg-sunken px-3">
            <Skeleton className="size-3.5 rounded-full" />
            <Skeleton className="h-3 w-16" />
            <Skeleton className="h-3 w-4" />
          </div>
          <div className="py-1">
            {Array.from({ length: rows }, (_, row) => (
              <TaskRowSkeleton
                // biome-ignore lint/suspicious/noArrayIndexKey: they have nothing else
                key={row}
                width={TITLES[(rowsBefore(group) + row) % TITLES.length] ?? TITLES[0]}
              />
            ))}
          </div>
        </div>
      ))}
    </Loading>
  );
}
