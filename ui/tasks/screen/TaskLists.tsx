/*
 * Draws the task lists, one component for the user's own tasks and one for a project's. Each first
 * settles whether there is a list to show, and returns an error card or a skeleton if not. It then
 * picks the card for an empty result and hands both lists and card to the shared grouped list.
 * That list takes ticks, the open task and the flash from the view, the task store and the route,
 * and sends clicks back to them.
 */
import { CloudOff, Lock, Plus, Search, TriangleAlert } from 'lucide-react';
import { type ReactNode, useCallback, useLayoutEffect, useMemo, useRef } from 'react';
import { cn, Dots } from '../../core/controls';
import { useOnlineStatus } from '../../core/network';
import { loadBoard, loadRest } from '../data/board/loading';
import { useTasks } from '../data/board/store';
import type { Task } from '../data/records';
import { priorityLabels } from '../data/status';
import { PriorityIcon } from '../glyphs';
import { EmptyStateCard } from '../pieces/EmptyStateCard';
import { TaskListSkeleton } from '../pieces/TaskListSkeleton';
import { changeStatus } from './actions';
import { countFilters } from './filters';
import { TaskList } from './list/TaskList';
import { findTask, openTask } from './open-task';
import { changeQuery, showMyTasks, type TasksRoute } from './route';
import type { Lists } from './use-lists';
import { changeView, clearFilters, openComposer, select, useView } from './view';

interface ListProps {
  route: TasksRoute;
  lists: Lists;
}

/**
 * Clears the search as well as the filters, because either one alone can leave the list empty. The
 * search is part of the address, so it needs its own call.
 */
function clearAll(): void {
  clearFilters();
  changeQuery({ search: '' });
}

const plus = <Plus className="size-4" />;
const newTask = { label: 'New task', icon: plus, primary: true, onClick: () => openComposer() };
const clear = { label: 'Clear filters', onClick: clearAll };

/**
 * Decides which empty card is shown. A search of only spaces does not count as narrowing.
 */
const useIsNarrowed = ({ project, search }: TasksRoute): boolean =>
  useView((view) => search.trim() !== '' || countFilters(view, project) > 0);

function Groups({
  route,
  lists,
  empty,
  isLoadingMore,
}: ListProps & { empty: ReactNode; isLoadingMore?: boolean }) {
  const { selection, display, flash } = useView((view) => view);
  // Undefined when the route's task is not found, in which case no row is marked as open.
  const open = useTasks((state) => findTask(state, route.taskId)?.id);
  const groups = useMemo(
    () =>
      lists.groups.map(({ priority, tasks }) => {
        // The group key 'none' becomes undefined for the icon and the composer. Creating from the
        // 'high' group presets high, while creating from 'none' presets no priority.
        const chosen = priority === 'none' ? undefined : priority;
        return {
          key: `p-${priority}`,
          title: priorityLabels[priority] ?? '',
          icon: <PriorityIcon priority={chosen} />,
          tasks,
          total: tasks.length,
          onCreate: () => openComposer({ priority: chosen }),
        };
      }),
    [lists.groups],
  );
  // Holds the ids in the order they appear, across groups: groups with tasks 4, 9 and then 2 give
  // [4, 9, 2].
  const order = useRef<readonly number[]>([]);
  // Runs after the rows are committed and before they are painted, so a click on the new rows
  // already finds their order.
  useLayoutEffect(() => {
    order.current = groups.flatMap(({ tasks }) => tasks.map(({ id }) => id));
  }, [groups]);
  // Reads the order at the time of the click, so the callback needs no dependencies and stays the
  // same function as tasks change. Only a range passes the order on; a single tick passes
  // undefined.
  const toggle = useCallback(
    (task: Task, isRange: boolean) => select(task.id, isRange ? order.current : undefined),
    [],
  );
  return (
    <TaskList
      groups={groups}
      empty={empty}
      display={display.props}
      showProject={!route.project}
      checkedIds={selection.ids}
      selectedTaskId={open}
      flashId={flash}
      isLoadingMore={isLoadingMore}
      onTaskClick={openTask}
      onStatusChange={changeStatus}
      onToggleCheck={toggle}
    />
  );
}

/** Stands below the list while tasks are missing from it. */
function LoadMore({ isLoading }: { isLoading: boolean }) {
  // Disabled while loading, which blocks a second request from this button.
  return (
    <button
      type="button"
      disabled={isLoading}
      aria-busy={isLoading}
      onClick={() => void loadRest()}
      className="mt-3 flex h-10 w-full items-center justify-center gap-2 rounded-lg border border-dashed border-edge text-sm text-quiet transition-colors hover:border-edge-hover hover:bg-sunken hover:text-ink disabled:pointer-events-none disabled:text-faint"
    >
      {isLoading && <Dots className="size-4" />}
      {isLoading ? 'Loading tasks…' : 'Load more tasks'}
    </button>
  );
}

export function MyTasks({ route, lists }: ListProps) {
  const isOnline = useOnlineStatus();
  const isNarrowed = useIsNarrowed(route);
  const { board, sections } = lists;
  // One column still loading is enough to mark the whole list as loading more.
  const isLoadingMore = useTasks(({ columns }) =>
    Object.values(columns).some(({ rest }) => rest === 'loading'),
  );
  const isIncomplete = sections.some(({ hasMore }) => hasMore);
  const retry = { label: 'Try again', primary: true, onClick: () => void loadBoard() };
  // Being offline is tested before failure, so a load that failed without a connection shows the
  // offline card. A board that is already loaded passes both tests and stays visible offline.
  if (board !== 'loaded' && !isOnline)
    return (
      <EmptyStateCard
        tone="error"
        icon={<CloudOff className="size-4.5" />}
        title="You're offline"
        text="Your tasks will load as soon as you're back online."
        actions={[retry]}
      />
    );
  if (board === 'failed')
    return (
      <EmptyStateCard
        tone="error"
        icon={<TriangleAlert className="size-4.5" />}
        title="Couldn't load your tasks"
        text="Something went wrong. Please try again."
        actions={[retry]}
      />
    );
  if (board !== 'loaded') return <TaskListSkeleton />;
  // A narrowed list offers to clear the search and filters; otherwise the card offers a way to the
  // projects through the menu in the header.
  const nothing = isNarrowed ? (
    <EmptyStateCard
      icon={<Search className="size-4.5" />}
      title="No matching tasks"
      text="Nothing matches your search or filters."
      actions={[clear]}
    />
  ) : (
    <EmptyStateCard
      title="You're all caught up"
      text="No tasks are assigned to you. Create one, or open a project to see its tasks."
      actions={[{ label: 'Browse projects', onClick: () => changeView({ isScopeMenuOpen: true }) }, newTask]}
    />
  );
  // While any section has more to load, the empty card is withheld, since the missing tasks could
  // still fill the list. The button below takes its place.
  return (
    <>
      <Groups route={route} lists={lists} empty={!isIncomplete && nothing} isLoadingMore={isLoadingMore} />
      {isIncomplete && <LoadMore isLoading={isLoadingMore} />}
    </>
  );
}

const back = { label: 'Back to my tasks', onClick: showMyTasks };

export function ProjectTasks({ route, lists }: ListProps) {
  const isNarrowed = useIsNarrowed(route);
  const { isHere, isFormer, error, reload } = lists.projectTasks;
  // An error replaces the list only if this project's tasks are not here; tasks already present
  // stay on screen. The kind of error is told from its message, so the words 'not a member', in
  // any case, lead to the card without a retry.
  if (!isHere && error)
    return /not a member/i.test(error) ? (
      <EmptyStateCard
        icon={<Lock className="size-4.5" />}
        title="You're not in this project"
        text="Ask the project's lead or an admin to add you, and its tasks will show up here."
        actions={[back]}
      />
    ) : (
      <EmptyStateCard
        tone="error"
        icon={<TriangleAlert className="size-4.5" />}
        title="Couldn't load this project's tasks"
        text={error}
        actions={[back, { label: 'Try again', primary: true, onClick: () => void reload() }]}
      />
    );
  if (!isHere) return <TaskListSkeleton />;
  const empty = isNarrowed ? (
    <EmptyStateCard
      icon={<Search className="size-4.5" />}
      title="No matching tasks"
      text="Nothing matches your search or filters."
      actions={[clear, newTask]}
    />
  ) : (
    <EmptyStateCard
      title="No tasks in this project yet"
      text="Create the first one — everyone in the project will see it."
      actions={[newTask]}
    />
  );
  // Former tasks are faded but stay mounted, so the list does not fall back to the skeleton.
  return (
    <div className={cn('transition-opacity duration-base', isFormer && 'opacity-60')}>
      <Groups route={route} lists={lists} empty={empty} />
    </div>
  );
}
