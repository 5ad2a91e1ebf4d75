/**
 * Turns the counts of a project's tasks into a bar, a line of text and one button. The counts come
 * in ready-made and the percentage is worked out here. Whether `total` is zero decides the wording
 * and the button together: with tasks it opens them, without any it creates the first.
 */
export interface Progress {
  /** Of those that are counted. */
  total: number;
  /** A large project has more tasks than are loaded. */
  uncounted?: number;
  done: number;
  inProgress: number;
}

interface ProjectProgressProps {
  progress: Progress;
  onOpenTasks(): void;
  onCreateTask(): void;
}

/** How many of the project's tasks are done, and the way to them. */
export function ProjectProgress({ progress, onOpenTasks, onCreateTask }: ProjectProgressProps) {
  const { total, uncounted = 0, done, inProgress } = progress;
  // Without tasks the division would be 0 / 0 and the width "NaN%", hence the fixed 0. Two of
  // three done gives 66.7, shown as 67%.
  const percent = total ? Math.round((done * 100) / total) : 0;
  return (
    <div className="mt-6 flex min-h-11 items-center gap-4 border-y border-line text-sm">
      <span className="font-medium">Progress</span>
      <span className="h-1.5 min-w-16 flex-1 overflow-hidden rounded-full bg-track">
        <span
          className="block h-full rounded-full bg-brand transition-[width] duration-500 starting:w-0!"
          style={{ width: `${percent}%` }}
        />
      </span>
      <span className="text-quiet">
        {total ? `${percent}% · ${done} of ${total} done` : 'No tasks yet'}
        {inProgress > 0 && ` · ${inProgress} in progress`}
        {uncounted > 0 && ` · ${uncounted} more not counted`}
      </span>
      <button
        type="button"
        onClick={total ? onOpenTasks : onCreateTask}
        className="-mr-2 inline-flex h-7 shrink-0 items-center rounded-md px-2 font-medium text-brand transition-colors hover:bg-brand-tint"
      >
        {total ? 'View tasks' : 'Create first task'}
      </button>
    </div>
  );
}
