/*
 * Renders the header of an open task: the way back to the list, its project or a Personal mark,
 * its ID, its title and the actions on it. The parent decides through `canDelete` and `onEditTask`
 * which of the actions appear. Deleting asks for a confirmation first, then hands the close
 * callback to deleteTask, which calls it only once the server has agreed. Nothing here changes the
 * task itself.
 */
import { Check, ChevronRight, Copy, Eye, Link, Lock, SquarePen, Trash2, X } from 'lucide-react';
import { useRef, useState } from 'react';
import { servers } from '../../core/config';
import { Button, IconButton, Popover, PopoverContent, PopoverTrigger, useCopy } from '../../core/controls';
import type { Task } from '../data/records';
import { taskDisplayId } from '../data/status';
import { ProjectIcon } from '../projects/ProjectIcon';
import { deleteTask } from './delete-task';
import { isPersonal } from './permissions';

/**
 * The `[button&]` variants match only where the element is itself a button, so Tasks and the ID
 * react to the pointer while the spans in Place stay still.
 */
const STEP =
  'inline-flex h-7 shrink-0 items-center gap-1.5 rounded-md px-1.5 text-quiet [button&]:transition-colors [button&]:hover:bg-hover [button&]:hover:text-ink';
const Next = () => <ChevronRight className="size-3.5 text-mute" />;

/** Opens in the browser too, for anyone who has no application. */
const linkTo = ({ id }: Task): string => new URL(`/tasks?taskId=${id}`, servers.website ?? servers.api).href;

function Place({ task }: { task: Task }) {
  // Asked first, because isPersonal also holds for a task with neither project id nor project
  // name. What gets past it without a name has an id alone, and then no step is shown.
  if (isPersonal(task))
    return (
      <>
        <span className={STEP}>
          <Lock className="size-3.5" />
          Personal
        </span>
        <Next />
      </>
    );
  if (!task.project_name) return null;
  // `contents` gives the wrapper no box of its own: the step and its chevron lie in the header's
  // row like the others, and on narrow screens both go together.
  return (
    <span className="contents max-sm:hidden">
      <span className={`${STEP} min-w-0 shrink`}>
        {task.project_id && <ProjectIcon icon={task.project?.icon} size={14} />}
        <span className="truncate">{task.project_name}</span>
      </span>
      <Next />
    </span>
  );
}

function DeleteButton({ task, onDeleted }: { task: Task; onDeleted(): void }) {
  const [isRunning, setRunning] = useState(false);
  // React sets this to null when the button is unmounted, which is how `remove` learns that its
  // page has gone.
  const button = useRef<HTMLButtonElement>(null);
  async function remove(): Promise<void> {
    // Disables the button while the request runs, so a second click sends no second one. After a
    // refusal deleteTask returns without closing, and the button can be pressed again.
    setRunning(true);
    // An event may have taken the page away by then, or the employee writes in another task.
    const isOtherOpen = () => !button.current && document.querySelector('article[data-page]');
    // While the button is mounted, isOtherOpen gives false and `onDeleted` closes the page. Once
    // it is gone and another `article[data-page]` is there, closing is skipped, as it would take
    // that page away.
    await deleteTask(task, () => isOtherOpen() || onDeleted());
    setRunning(false);
  }
  return (
    <Popover>
      <PopoverTrigger>
        <IconButton ref={button} label="Delete task">
          <Trash2 />
        </IconButton>
      </PopoverTrigger>
      {/* Its button has the focus: the next blank of a sentence would press it. */}
      <PopoverContent align="end" aria-label="Delete this task?" data-only-read className="w-72 p-3.5">
        <h2 className="text-sm font-semibold">Delete this task?</h2>
        <p className="mt-1 text-sm text-quiet">
          It moves to the trash for 30 days and can be restored with its chat and time.
        </p>
        <Button variant="danger" disabled={isRunning} onClick={remove} className="mt-3 w-full">
          {isRunning ? 'Deleting…' : 'Delete task'}
        </Button>
      </PopoverContent>
    </Popover>
  );
}

interface TopBarProps {
  task: Task;
  canDelete: boolean;
  onClose(): void;
  /**
   * Left out, the button for the form doesn't appear.
   */
  onEditTask?(): void;
}

export function TopBar({ task, canDelete, onClose, onEditTask }: TopBarProps) {
  // One hook for each text: `id.isCopied` changes the icon beside the ID, `link.isCopied` the icon
  // and label of the link button.
  const id = useCopy(taskDisplayId(task));
  const link = useCopy(linkTo(task));
  return (
    <header className="flex h-head shrink-0 items-center gap-0.5 border-b border-line pr-3 pl-4.5 text-sm">
      <button type="button" onClick={onClose} className={STEP}>
        Tasks
      </button>
      <Next />
      <Place task={task} />
      <button type="button" title="Copy ID" onClick={id.copy} className={`group ${STEP}`}>
        {taskDisplayId(task)}
        {id.isCopied ? (
          <Check className="size-3 text-brand" />
        ) : (
          <Copy className="size-3 opacity-0 group-hover:opacity-100 group-focus-visible:opacity-100" />
        )}
      </button>
      <span className="min-w-0 flex-1 truncate pl-1">{task.title}</span>
      {task.is_assignee === false && (
        <span
          title="You're a project member but not assigned"
          className="mr-1 inline-flex h-6 shrink-0 items-center gap-1.5 rounded-full bg-ground px-2 text-xs text-quiet"
        >
          <Eye className="size-3.5" />
          Viewing
        </span>
      )}
      <IconButton label={link.isCopied ? 'Link copied' : 'Copy link'} onClick={link.copy}>
        {link.isCopied ? <Check className="text-brand" /> : <Link />}
      </IconButton>
      {onEditTask && (
        <IconButton label="Edit in form" onClick={onEditTask}>
          <SquarePen />
        </IconButton>
      )}
      {canDelete && <DeleteButton task={task} onDeleted={onClose} />}
      <span className="mx-1 h-4 w-px bg-line" />
      <IconButton label="Close" onClick={onClose}>
        <X className="size-4.5" />
      </IconButton>
    </header>
  );
}
