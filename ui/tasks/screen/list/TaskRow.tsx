/*
 * Draws one task as a row and turns clicks on it into calls of the list's handlers. The list hands
 * every row the same `context`, while flags such as `isChecked` belong to one row, so ticking a
 * task redraws that row and not its neighbours. A click anywhere opens the task, except on the
 * inner buttons that stop the event and act for themselves. The round button at the end first
 * strikes the title out and changes the status a moment later; the status button only asks the
 * list to open its shared menu.
 */
import { Check } from 'lucide-react';
import { type MouseEvent, memo, useState } from 'react';
import { TaskDraftMark, UnsentMark } from '../../../chat';
import { cn } from '../../../core/controls';
import { isKept } from '../../../core/session/kept';
import type { Task } from '../../data/records';
import {
  editPermissionReason,
  statusLabels,
  type TaskUiStatus,
  taskDisplayId,
  toUiStatus,
} from '../../data/status';
import { UnsavedMark } from '../../description/UnsavedMark';
import { formOfTask, TASK_TEXTS } from '../../detail/unsaved-texts';
import { StatusIcon } from '../../glyphs';
import { AssigneeStack } from '../../pieces/AssigneeStack';
import { TimerMark } from '../../pieces/TimerMark';
import type { TaskProperty } from '../display';
import { CreatedCell, DuePill, LabelCell, ProjectCell, UnreadPill } from './cells';

/** What all rows of a list have in common. A new one has every row drawn anew. */
export interface RowContext {
  /**
   * The list takes `project` out of this set where it is told not to show projects, so the row
   * need not check that itself.
   */
  shown: ReadonlySet<TaskProperty>;
  /** When today began, of which it depends what is overdue. */
  today: number;
  /** In which the server writes when a task is due. */
  shiftZone: string | undefined;
  onTaskClick(task: Task): void;
  onStatusChange(task: Task, to: TaskUiStatus): void;
  /** Opens the one menu of the list at this button. */
  onStatusMenu(task: Task, button: HTMLElement): void;
  /**
   * `isRange` is true when Shift was held during the click.
   */
  onToggleCheck(task: Task, isRange: boolean): void;
}

/**
 * `memo` compares these one by one by identity, so a task has to be replaced by a new object, not
 * altered in place, for its row to be drawn again.
 */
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

/**
 * Wraps a click handler so that the event ends at the button. Without it the click would reach the
 * row's own `onClick` and open the task as well.
 */
const alone = (act: (event: MouseEvent<HTMLElement>) => void) => (event: MouseEvent<HTMLElement>) => {
  event.stopPropagation();
  act(event);
};

/**
 * Holds back the change of status until the line through the title has been seen. The row shows as
 * done from the click on, while the task itself is changed only when the timer fires.
 */
function useStrike(task: Task, context: RowContext) {
  const [isStruck, setStruck] = useState(false);
  function strike(): void {
    // A second click within the 380 ms does nothing; otherwise two timers would run and the change
    // would be sent twice.
    if (isStruck) return;
    setStruck(true);
    // Also when the row has left the list by then.
    setTimeout(() => {
      // Taken back before the change is passed on, so that from here the row shows the status of
      // its task again and can be struck anew.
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
  // Both ways of being closed fade the cells on the right, but only `done` greys the title.
  const isClosed = status === 'done' || status === 'canceled';
  // With a reason, an empty span as wide as the done button takes its place, so the cells after it
  // stay in line with other rows. The status button remains, and its menu is given the reason.
  const reason = editPermissionReason(task);
  const markDone = status === 'done' ? 'Move back to To do' : 'Mark as done';
  // Where the count is missing it is 0, and no pill is drawn.
  const { title, unread_chat_count: unread = 0 } = task;
  // The title button has no handler of its own: pressing Enter on it makes a click, which rises to
  // the row and opens the task. It must therefore not be wrapped in `alone`. Its class `row-title`
  // is also how the keyboard control of the list finds what to focus. The height `h-10` has to
  // agree with the 40 pixels that the layout reckons for a row, as rows are placed without being
  // measured.
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents lint/a11y/noStaticElementInteractions: its title is the button, which the pointer need not hit
    <div
      onClick={() => context.onTaskClick(task)}
      className={cn(
        'group relative flex h-10 items-center gap-2.5 pr-4 pl-2 transition-colors hover:bg-hover has-[.row-title:focus-visible]:bg-hover',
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
        className="group/check -mr-1 grid size-6 shrink-0 place-items-center rounded-sm"
      >
        <span className="grid size-4 place-items-center rounded-sm border border-transparent text-white transition-colors group-hover:border-edge group-hover:bg-surface group-data-checking/list:border-edge group-data-checking/list:bg-surface group-hover/check:border-brand group-focus-visible/check:border-edge group-aria-pressed/check:border-brand! group-aria-pressed/check:bg-brand!">
          {isChecked && <Check className="size-3 stroke-[1.8px]" />}
        </span>
      </button>
      {shown.has('id') && (
        <span
          className="w-(--id-width) shrink-0 truncate text-xs text-faint max-sm:hidden"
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
      <button
        type="button"
        // The whole row shows that it has the focus.
        className="row-title min-w-0 outline-none after:pointer-events-none after:absolute after:inset-0 focus-visible:after:outline-2 focus-visible:after:-outline-offset-2 focus-visible:after:outline-brand"
      >
        <span
          className={cn(
            'relative block truncate text-base transition-colors duration-base',
            (isStruck || status === 'done') && 'text-faint',
          )}
        >
          {title}
          {isStruck && <span className="strike absolute inset-x-0 top-1/2 h-px bg-faint" />}
        </span>
      </button>
      <TimerMark task={task} />
      {unread > 0 && <UnreadPill count={unread} />}
      <TaskDraftMark groupId={task.chat_group_id} isBegun={isKept(formOfTask(task.id))} />
      <UnsentMark chat={{ taskId: task.id }} />
      <UnsavedMark id={task.id} texts={TASK_TEXTS} />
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
          className="grid size-5.5 shrink-0 place-items-center rounded-full border border-transparent text-transparent transition-colors group-hover:border-edge group-hover:bg-surface group-hover:text-quiet group-has-[.row-title:focus-visible]:border-edge group-has-[.row-title:focus-visible]:text-quiet hover:border-brand! hover:bg-brand! hover:text-white! focus-visible:border-edge focus-visible:text-quiet"
        >
          <Check className="size-3 stroke-[1.6px]" />
        </button>
      )}
      {shown.has('assignee') && (
        <span className={cn('flex w-20 shrink-0 justify-end max-sm:hidden', isClosed && 'opacity-60')}>
          <AssigneeStack members={task.assigned_members} />
        </span>
      )}
      {shown.has('created') && <CreatedCell task={task} today={today} />}
    </div>
  );
});
