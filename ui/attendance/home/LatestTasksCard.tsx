/*
 * Draws the tasks that selectLatestTasks picks as rows of one grid, with the number of open ones
 * beside the heading. The caller hands in the entries and the state of loading, and from these the
 * card chooses between a skeleton, a failed note, a note for no tasks and the rows. The selection
 * also takes the recent items, which are read here and not by the caller. Each row links to /tasks
 * with the id of its task in the query.
 */
import { CircleCheck } from 'lucide-react';
import { Link } from 'react-router';
import { cn, Loading, Skeleton } from '../../core/controls';
import { useRecentItems } from '../../core/storage/recents';
import { PriorityIcon, StatusIcon, statusLabels, taskDisplayId } from '../../tasks';
import { FailedNote, PANEL_ACTION, Panel, PanelArrow, PanelNote } from './Panel';
import { dueText, type LatestTaskEntry, selectLatestTasks } from './tasks';

/**
 * The heading row and the task rows borrow the columns of the grid around them, so their cells
 * line up. Below xl that grid has three columns and the Status cells are hidden; a cell added to
 * one kind of row has to be added to the other and to both column lists.
 */
const ROW = 'col-span-full grid grid-cols-subgrid';

function TaskRow({ entry }: { entry: LatestTaskEntry }) {
  const { task, status, overdue } = entry;
  return (
    <Link
      to={`/tasks?taskId=${task.id}`}
      className={cn(
        ROW,
        'ring-inside -mx-2 h-11 items-center rounded-md px-2 transition-colors hover:bg-hover',
      )}
    >
      <span className="flex items-center gap-2 text-faint">
        <PriorityIcon priority={task.task_priority} />
        {taskDisplayId(task)}
      </span>
      <span className="truncate text-base">{task.title}</span>
      <span className="flex items-center gap-2 text-quiet max-xl:hidden">
        <StatusIcon status={status} />
        {statusLabels[status]}
      </span>
      <span className={cn('text-right', overdue ? 'font-medium text-danger-ink' : 'text-quiet')}>
        {dueText(entry)}
      </span>
    </Link>
  );
}

interface LatestTasksCardProps {
  /** Nothing until the board was loaded. */
  tasks?: LatestTaskEntry[];
  /**
   * While there are no tasks, this decides between the skeleton and the failed note.
   */
  failed: boolean;
  onRetry(): void;
}

export function LatestTasksCard({ tasks, failed, onRetry }: LatestTasksCardProps) {
  // The empty list lets the selection run before anything is loaded. The note for no tasks does
  // not show then, as it asks for loaded tasks besides an empty selection.
  const { openCount, latest } = selectLatestTasks(tasks ?? [], useRecentItems());
  return (
    <Panel
      name="Latest tasks"
      Icon={CircleCheck}
      badge={
        openCount > 0 && (
          <span className="shrink-0 rounded-full bg-ground px-2 text-xs leading-5 text-quiet">
            {openCount} open
          </span>
        )
      }
      action={
        <Link to="/tasks" className={PANEL_ACTION}>
          View all
          <PanelArrow />
        </Link>
      }
    >
      {failed && <FailedNote what="your tasks" onRetry={onRetry} />}
      {!tasks && !failed && (
        <Loading className="mt-11 space-y-7 py-3.5">
          {[1, 2, 3].map((row) => (
            <Skeleton key={row} className="h-4" />
          ))}
        </Loading>
      )}
      {tasks && latest.length === 0 && (
        <PanelNote Icon={CircleCheck} title="No open tasks" text="Tasks assigned to you will show up here." />
      )}
      {latest.length > 0 && (
        <div className="mt-3 grid grid-cols-[auto_minmax(0,1fr)_auto] gap-x-4 text-sm xl:grid-cols-[auto_minmax(0,1fr)_auto_auto]">
          <div className={cn(ROW, 'mb-1 border-b border-line pb-2 text-xs text-faint')}>
            <span>ID</span>
            <span>Task</span>
            <span className="max-xl:hidden">Status</span>
            <span className="text-right">Due</span>
          </div>
          {latest.map((entry) => (
            <TaskRow key={entry.task.id} entry={entry} />
          ))}
        </div>
      )}
    </Panel>
  );
}
