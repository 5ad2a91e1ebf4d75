import { Check } from 'lucide-react';
import { type MouseEvent, memo, useState } from 'react';
import { cn } from '../../../core/controls';
import type { Task } from '../../data/records';
import {
  editPermissionReason,
  statusLabels,
  type TaskUiStatus,
  taskDisplayId,
  toUiStatus,
} from '../../data/status';
import { StatusIcon } from '../../glyphs';
import { AssigneeStack } from '../../pieces/AssigneeStack';
import type { TaskProperty } from '../display';
import { CreatedCell, DuePill, LabelCell, ProjectCell, TrackingMark, UnreadPill } from './cells';

/** What all rows of a list have in common. A new one has every row drawn anew. */
export interface RowContext {
  shown: ReadonlySet<TaskProperty>;
  /** When today began, of which it depends what is overdue. */
  today: number;
  /** In which the server writes when a task is due. */
  shiftZone: string | undefined;
  onTaskClick(task: Task): void;
  onStatusChange(task: Task, to: TaskUiStatus): void;
  /** Opens the one menu of the list at this button. */
  onStatusMenu(task: Task, button: HTMLElement): void;
  onToggleCheck(task: Task, isRange: boolean): void;
}

interface TaskRowProps {
  task: Task;
  context: RowContext;
  /** It lies open over the list. */
  isOpen: boolean;
  isChecked: boolean;
  /** It has just changed. */
  isFlashing: boolean;
  /** The menu of its status is open. */
  isChoosing: boolean;
}

/** A task that is struck out shows as done for so long before it is. */
const STRIKE_MS = 380;

const alone = (act: (event: MouseEvent<HTMLElement>) => void) => (event: MouseEvent<HTMLElement>) => {
  event.stopPropagation();
  act(event);
};

function useStrike(task: Task, context: RowContext) {
  const [isStruck, setStruck] = useState(false);
  function strike(): void {
    if (isStruck) return;
    setStruck(true);
    // Also when the row has left the list by then.
    setTimeout(() => {
      setStruck(false);
      context.onStatusChange(task, toUiStatus(task) === 'done' ? 'todo' : 'done');
    }, STRIKE_MS);
  }
  return { isStruck, strike };
}

/** One line of the list. Other tasks that change leave it as it is. */
export const TaskRow = memo(function TaskRow({
  task,
  context,
  isOpen,
  isChecked,
  isFlashing,
  isChoosing,
}: TaskRowProps) {
  const { shown, today, shiftZone } = context;
  const status = toUiStatus(task);
  const { isStruck, strike } = useStrike(task, context);
  const isClosed = status === 'done' || status === 'canceled';
  const reason = editPermissionReason(task);
  const markDone = status === 'done' ? 'Move back to To do' : 'Mark as done';
  const { title, unread_chat_count: unread = 0 } = task;
  return (
    // biome-ignore lint/a11y/useSemanticElements: a button cannot hold the buttons of the row
    <div
      role="button"
      tabIndex={0}
      aria-label={title}
      onClick={() => context.onTaskClick(task)}
      onKeyDown={(event) => {
        if (event.key === 'Enter' && event.target === event.currentTarget) context.onTaskClick(task);
      }}
      className={cn(
        'group ring-inside relative flex h-10 items-center gap-2.5 pr-4 pl-2.5 transition-colors hover:bg-hover focus-visible:bg-hover',
        isOpen && 'bg-selected',
        isChecked && 'bg-hover',
      )}
    >
      {isFlashing && <span className="flash-row pointer-events-none absolute inset-0 bg-brand" />}
      <button
        type="button"
        aria-label={isChecked ? 'Deselect task' : 'Select task'}
        aria-pressed={isChecked}
        onClick={alone(({ shiftKey }) => context.onToggleCheck(task, shiftKey))}
        className="grid size-4 shrink-0 place-items-center rounded-sm border border-transparent text-white transition-colors group-hover:border-edge group-hover:bg-surface group-data-checking/list:border-edge group-data-checking/list:bg-surface hover:border-brand focus-visible:border-edge aria-pressed:border-brand! aria-pressed:bg-brand!"
      >
        {isChecked && <Check className="size-3 stroke-[1.8px]" />}
      </button>
      {shown.has('id') && (
        <span
          className="w-(--id-width) shrink-0 truncate text-xs text-faint"
          title={task.is_personal ? 'Personal task' : undefined}
        >
          {taskDisplayId(task)}
        </span>
      )}
      {shown.has('status') && (
        <button
          type="button"
          title={`${statusLabels[status]} — change status`}
          aria-label={`Status: ${statusLabels[status]}. Change status`}
          aria-haspopup="menu"
          aria-expanded={isChoosing}
          onClick={alone(({ currentTarget }) => context.onStatusMenu(task, currentTarget))}
          className="relative grid size-6 shrink-0 place-items-center rounded-full transition-colors hover:bg-black/6 aria-expanded:bg-black/6"
        >
          <StatusIcon status={isStruck ? 'done' : status} animKey={`${task.id}`} />
        </button>
      )}
      <span
        className={cn(
          'relative min-w-0 truncate text-base transition-colors duration-base',
          (isStruck || status === 'done') && 'text-faint',
        )}
      >
        {title}
        {isStruck && <span className="strike absolute inset-x-0 top-1/2 h-px bg-faint" />}
      </span>
      {task.tracker?.is_running && <TrackingMark />}
      {unread > 0 && <UnreadPill count={unread} />}
      <span className="flex-1" />
      <span
        className={cn('flex shrink-0 items-center max-lg:hidden', isClosed && 'opacity-60 **:text-black')}
      >
        <span className="min-w-(--due-width) pr-2">
          <DuePill task={task} isDateShown={shown.has('dueDate')} today={today} shiftZone={shiftZone} />
        </span>
        {shown.has('labels') && <LabelCell task={task} />}
        {shown.has('project') && <ProjectCell task={task} />}
      </span>
      {reason ? (
        <span className="size-5.5 shrink-0" />
      ) : (
        <button
          type="button"
          title={markDone}
          aria-label={markDone}
          onClick={alone(strike)}
          className="grid size-5.5 shrink-0 place-items-center rounded-full border border-transparent text-transparent transition-colors group-hover:border-edge group-hover:bg-surface group-hover:text-quiet group-focus-visible:border-edge group-focus-visible:text-quiet hover:border-brand! hover:bg-brand! hover:text-white! focus-visible:border-edge focus-visible:text-quiet"
        >
          <Check className="size-3 stroke-[1.6px]" />
        </button>
      )}
      {shown.has('assignee') && (
        <span className={cn('flex w-15 shrink-0 justify-end', isClosed && 'opacity-60')}>
          <AssigneeStack members={task.assigned_members} />
        </span>
      )}
      {shown.has('created') && <CreatedCell task={task} today={today} />}
    </div>
  );
});
