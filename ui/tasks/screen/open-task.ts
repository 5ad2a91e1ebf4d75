/** The task that lies open over the screen: the one that the address names. */
import { useEffect, useEffectEvent, useState } from 'react';
import type { Id } from '../../../bridge';
import { draftOfTask } from '../../chat';
import { watchWorkspace } from '../../core/data/workspace';
import { listen } from '../../core/events';
import { apiErrorText } from '../../core/request';
import { getSessionEmployee } from '../../core/session';
import { isKept } from '../../core/session/kept';
import { pushRecentItem } from '../../core/storage/recents';
import { toast } from '../../core/toast';
import { afterTyping } from '../../core/window/after-typing';
import { typeOnWhereLeft } from '../../core/window/go-on';
import { currentRoute } from '../../core/window/navigation';
import { loadTask } from '../data/board/changes';
import type { TasksState } from '../data/board/state';
import { tasksStore, useTasks } from '../data/board/store';
import type { Task } from '../data/records';
import { canEditTask, taskDisplayId } from '../data/status';
import { offerText } from '../detail/offer-text';
import { formOfTask } from '../detail/unsaved-texts';
import { type TaskEvent, taskIdOf } from '../events';
import { changeQuery, type TasksRoute } from './route';
import { followRemovals, loadShown, tellWhoLeft } from './taken-off';
import { changeView } from './view';

/** By its id, or by its identifier in any spelling. */
export function findTask({ tasks }: TasksState, named: string): Task | undefined {
  if (!named) return undefined;
  const wanted = named.toLowerCase();
  return (
    tasks.get(Number(named)) ??
    [...tasks.values()].find(({ identifier }) => identifier?.toLowerCase() === wanted)
  );
}

/** The place in the window's history where a task was opened from its list, which stands right before it. */
let openedAt: number | undefined;

/** The router numbers the entries of the history. */
const placeInHistory = (): number | undefined => history.state?.idx;

/** Opens a task that the employee has chosen, in its form if that was left half-written. Back leads to the list again. */
export function openTask(task: Task): void {
  const { id, title = '', project_name } = task;
  pushRecentItem({ kind: 'task', id, title, sub: task.identifier || project_name || taskDisplayId(task) });
  const isFromList = !new URLSearchParams(currentRoute().search).has('taskId');
  const place = placeInHistory();
  if (isFromList && place !== undefined) openedAt = place + 1;
  changeQuery({ taskId: String(id) }, { replace: !isFromList });
  if (canEditTask(task) && isKept(formOfTask(id))) changeView({ editing: id });
  typeOnWhereLeft();
}

export function closeTask(): void {
  changeView({ editing: undefined });
  // Else the list would stand in the history twice.
  if (openedAt !== undefined && placeInHistory() === openedAt) history.back();
  else changeQuery({ taskId: '', tab: '' });
  openedAt = undefined;
}

/**
 * The task that the address names. The router shows a new address once the machine finds the time, while a click and the
 * words after it still went to the task before: another one that was chosen takes its place at once.
 */
function useNamedTask({ taskId }: TasksRoute): string {
  const [chosen, setChosen] = useState<{ task: string; insteadOf: string }>();
  const choose = useEffectEvent((task: string) => setChosen({ task, insteadOf: taskId }));
  useEffect(() => listen('app:navigate-to-task', ({ taskId: task }) => task && choose(String(task))), []);
  const isAhead = chosen?.insteadOf === taskId;
  if (chosen && !isAhead) setChosen(undefined);
  return isAhead ? chosen.task : taskId;
}

/** The task that lies open. The server says more of it than the lists do. */
export function useOpenTask(route: TasksRoute): Task | undefined {
  const named = useNamedTask(route);
  const task = useTasks((state) => findTask(state, named));

  const giveUp = useEffectEvent((error: unknown) => {
    if (findTask(tasksStore.getState(), named)) return;
    toast.error("Couldn't open task", apiErrorText(error, 'Task not found.'));
    closeTask();
  });
  useEffect(() => {
    // The list is here: whatever comes to stand behind it was not opened from it yet.
    if (!named) {
      openedAt = undefined;
      // Back leads here as well.
      changeView({ editing: undefined });
      return;
    }
    let isWanted = true;
    const hasWorkspaceChanged = watchWorkspace();
    loadTask(named).catch((error) => {
      if (isWanted && !hasWorkspaceChanged()) giveUp(error);
    });
    return () => {
      isWanted = false;
    };
  }, [named]);

  return task;
}

/** The row that was opened takes the focus back. */
const returnTo = (id: number): void =>
  document.querySelector<HTMLElement>(`[data-key="${id}"] .row-title`)?.focus({ preventScroll: true });

/** What others do to the open task shows at once; when they take it away, it closes. */
export function useLiveTask(task: Task | undefined): void {
  const id = task?.id;
  useEffect(() => {
    if (!id) return;
    return () => {
      if (document.activeElement === document.body) returnTo(id);
    };
  }, [id]);

  useEffect(() => listen('open-task', ({ taskId }) => changeQuery({ taskId: String(taskId) })), []);

  useEffect(() => {
    const isByOther = (person: { id?: Id } | undefined) =>
      String(person?.id) !== String(getSessionEmployee()?.id);
    if (!id) return;
    const reload = (event: TaskEvent) => {
      if (taskIdOf(event) !== id || !isByOther(event.updated_by)) return;
      const before = tasksStore.getState().tasks.get(id);
      loadShown(id).then(
        (now) => tellWhoLeft(before, now),
        () => {},
      );
    };
    const leave = () =>
      ends.push(
        afterTyping(() => {
          closeTask();
          offerText(draftOfTask(id));
        }),
      );
    const ends: (() => void)[] = [
      listen('pusher:task_updated', reload),
      listen('pusher:task_member_changed', reload),
      listen('pusher:task_deleted', (event) => {
        if (taskIdOf(event) !== id || !isByOther(event.deleted_by)) return;
        leave();
        const by = event.deleted_by?.name ? ` by ${event.deleted_by.name}` : '';
        toast.info('Task deleted', `${event.task_title || 'This task'} was deleted${by}.`);
      }),
      followRemovals(id, leave),
    ];
    return () => {
      for (const end of ends) end();
    };
  }, [id]);
}
