/*
 * Shows a moving mark while a task's tracker runs, and a resume button while it is paused on a
 * task in progress. In other cases it draws nothing.
 */
import { Play, Timer } from 'lucide-react';
import { continueTimer } from '../data/board/changes';
import type { Task } from '../data/records';
import { toUiStatus } from '../data/status';

const LOOK = 'flex shrink-0 items-center gap-1.5 text-xs font-medium max-sm:hidden';

/** Whether the employee's time on a task is being counted. Where it stands still, a press has it go on. */
export function TimerMark({ task }: { task: Task }) {
  // A task without a tracker leaves both flags undefined and ends at the null below.
  const { is_running, is_paused } = task.tracker ?? {};
  if (is_running)
    return (
      <span title="Timer running" className={`${LOOK} text-brand`}>
        <span className="relative size-1.5 rounded-full bg-brand">
          <span className="absolute inset-0 animate-ring rounded-full bg-brand" />
        </span>
        <Timer className="size-3.5" />
        Tracking
      </span>
    );
  // A paused timer on a task with another status gets no button.
  if (!is_paused || toUiStatus(task) !== 'inProgress') return null;
  return (
    <button
      type="button"
      title="Timer paused — resume"
      onClick={(event) => {
        // Keeps the press from also reaching click handlers of the elements around it.
        event.stopPropagation();
        void continueTimer(task);
      }}
      className={`${LOOK} h-6 rounded-full px-1.5 text-faint transition-colors hover:bg-black/6 hover:text-ink`}
    >
      <Play className="size-3" />
      Resume
    </button>
  );
}
