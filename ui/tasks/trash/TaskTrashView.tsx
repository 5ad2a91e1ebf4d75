/*
 * Shows the deleted tasks of the workspace and lets each be restored. The list lives in the query
 * cache under one key: the loader fills it, the view reads it, and a finished restore takes its
 * entry out there without loading again. The view keeps only the ids that are being restored, and
 * each row hands its own element up so that the view can fold it before the entry goes. A restore
 * that outlives a change of workspace leaves the list alone and shows no toast.
 */
import { RotateCcw, Trash2 } from 'lucide-react';
import { useRef, useState } from 'react';
import { Button, cn, FieldError } from '../../core/controls';
import { queryClient, useAnswer } from '../../core/data/queries';
import { watchWorkspace } from '../../core/data/workspace';
import { apiErrorText } from '../../core/request';
import { isStill } from '../../core/theme/motion';
import { parseServerTimestamp } from '../../core/time';
import { toast } from '../../core/toast';
import type { TrashedTask } from '../data/records';
import { taskService } from '../data/service';
import { taskDisplayId, toUiStatus } from '../data/status';
import { relativeTimeAgo, trashDaysLeft } from '../data/times';
import { StatusIcon } from '../glyphs';
import { EmptyStateCard } from '../pieces/EmptyStateCard';
import { TaskListSkeleton } from '../pieces/TaskListSkeleton';

const TRASH = ['tasks trash'];

type Trash = Awaited<ReturnType<typeof taskService.getTrash>>;

async function loadTrash(): Promise<Trash> {
  try {
    // The `await` is needed: without it a rejected request would pass by this `catch` and keep its
    // raw error.
    return await taskService.getTrash();
  } catch (failure) {
    throw new Error(apiErrorText(failure, "Couldn't load the trash."));
  }
}

/**
 * Matches the entry's own id, not `task_id`. With nothing cached the updater returns undefined,
 * which leaves the cache as it is.
 */
const removeEntry = (id: number) =>
  queryClient.setQueryData<Trash>(
    TRASH,
    (trash) => trash && { ...trash, tasks: trash.tasks.filter((entry) => entry.id !== id) },
  );

const displayIdOf = ({ identifier, task_id }: TrashedTask): string =>
  taskDisplayId({ identifier, id: task_id });

/**
 * Three days or fewer count as short, which colours the text: 3 gives "3 days left" in the danger
 * colour, 4 stays faint, and 0 is worded as today.
 */
function timeLeft(entry: TrashedTask): { text: string; isShort: boolean } {
  const days = trashDaysLeft(entry.purge_after);
  const text = days === 0 ? 'Removed today' : `${days} ${days === 1 ? 'day' : 'days'} left`;
  return { text, isShort: days <= 3 };
}

function deletion({ deleted_at, deleted_by }: TrashedTask): string {
  // A missing or unreadable time becomes NaN and its part is dropped, as is a missing name, so the
  // least this returns is "Deleted".
  const at = Date.parse(parseServerTimestamp(deleted_at) ?? '');
  const when = Number.isNaN(at) ? '' : ` ${relativeTimeAgo(at)}`;
  return `Deleted${when}${deleted_by?.name ? ` by ${deleted_by.name}` : ''}`;
}

/** Lets a row fade and the ones below it move up. */
async function fold(row: HTMLElement | null): Promise<void> {
  // The start height is measured in pixels, since a height of `auto` can't be animated from. A
  // cancelled animation counts as finished, so the caller still goes on to remove the entry.
  const to = { opacity: 0, height: '0px' };
  if (!isStill())
    await row?.animate?.([{ height: `${row.offsetHeight}px` }, to], 150).finished.catch(() => {});
}

interface TrashRowProps {
  entry: TrashedTask;
  isRestoring: boolean;
  onRestore(row: HTMLElement | null): void;
}

function TrashRow({ entry, isRestoring, onRestore }: TrashRowProps) {
  // The list item itself, passed to `onRestore` for the fold.
  const row = useRef<HTMLLIElement>(null);
  const { text, isShort } = timeLeft(entry);
  return (
    <li
      ref={row}
      className="col-span-full grid h-11 grid-cols-subgrid items-center overflow-hidden px-4 transition-colors hover:bg-hover"
    >
      <span className="max-w-24 truncate text-xs text-faint">{displayIdOf(entry)}</span>
      <StatusIcon status={toUiStatus(entry.status)} />
      <span title={entry.title} className="truncate text-faint line-through">
        {entry.title}
      </span>
      <span className="max-w-60 truncate text-xs text-faint max-lg:hidden">{deletion(entry)}</span>
      <span className={cn('-col-start-3 text-xs whitespace-nowrap text-faint', isShort && 'text-danger-ink')}>
        {text}
      </span>
      <span className="-col-start-2 flex justify-end">
        <Button
          variant="outline"
          size="sm"
          disabled={isRestoring}
          aria-label={`${isRestoring ? 'Restoring' : 'Restore'} ${entry.title}`}
          onClick={() => onRestore(row.current)}
        >
          <RotateCcw className="size-3.5" />
          {isRestoring ? 'Restoring…' : 'Restore'}
        </Button>
      </span>
    </li>
  );
}

/** The deleted tasks, which can be brought back until the server removes them for good. */
export function TaskTrashView({ onRestored }: { onRestored(task: number): void }) {
  // With a `staleTime` of 0 a cached list counts as old at once, so opening the trash again asks
  // the server anew.
  const { value, error } = useAnswer({ queryKey: TRASH, queryFn: loadTrash, staleTime: 0 });
  // Holds entry ids, several at a time, because rows can be restored side by side.
  const [restoring, setRestoring] = useState<readonly number[]>([]);

  async function restore(entry: TrashedTask, row: HTMLElement | null): Promise<void> {
    // Taken before the request, so that it can tell afterwards whether the workspace changed
    // meanwhile.
    const hasWorkspaceChanged = watchWorkspace();
    setRestoring((ids) => [...ids, entry.id]);
    try {
      const { message, data } = await taskService.restoreTrashedTask(entry.id);
      // The `finally` below still runs on this return and frees the row's id.
      if (hasWorkspaceChanged()) return;
      toast.success(
        'Task restored',
        data?.skipped_items
          ? `${message ?? ''} Some parts couldn't come back.`.trim()
          : `${displayIdOf(entry)} is back with its chat and time.`,
      );
      onRestored(entry.task_id);
      // The entry leaves the cache only after the fold. Removed first, the row would be unmounted
      // with nothing left to animate.
      await fold(row);
      removeEntry(entry.id);
    } catch (failure) {
      if (!hasWorkspaceChanged()) toast.error("Couldn't restore", apiErrorText(failure, 'Please try again.'));
    } finally {
      // Runs after success and failure alike, so a failed row gets its button back. The updater
      // form keeps ids that other restores added in the meantime.
      setRestoring((ids) => ids.filter((id) => id !== entry.id));
    }
  }

  // A failed first load doesn't stay on the skeleton: it goes on with an empty list, showing the
  // error above the empty card. The 30 days stand in only while no answer has given a number.
  if (!value && !error) return <TaskListSkeleton groups={[4]} />;
  const { retention_days, tasks } = value ?? { retention_days: 30, tasks: [] };
  return (
    <>
      <p className="text-sm text-quiet">
        {`Deleted tasks stay here for ${retention_days} days, then they're removed for good.`}
      </p>
      {error && <FieldError className="text-sm">{error}</FieldError>}
      {tasks.length === 0 ? (
        <div className="pt-24">
          <EmptyStateCard
            icon={<Trash2 className="size-4" />}
            title="Trash is empty"
            text={`Deleted tasks you can restore show up here for ${retention_days} days.`}
          />
        </div>
      ) : (
        <section className="mt-4 overflow-clip rounded-lg border border-line">
          <h2 className="flex h-9 items-center gap-2 border-b border-line bg-sunken px-4 text-sm font-medium">
            <Trash2 className="size-3.5 text-faint" />
            Deleted
            <span className="font-normal text-faint">{tasks.length}</span>
          </h2>
          <ul className="grid grid-cols-[auto_auto_minmax(0,1fr)_auto_auto_auto] gap-x-4 py-1">
            {tasks.map((entry) => (
              <TrashRow
                key={entry.id}
                entry={entry}
                isRestoring={restoring.includes(entry.id)}
                onRestore={(row) => void restore(entry, row)}
              />
            ))}
          </ul>
        </section>
      )}
    </>
  );
}
