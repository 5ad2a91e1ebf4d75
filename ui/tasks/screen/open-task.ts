/** The task that lies open over the screen: the one that the address names. */
import { useEffect, useEffectEvent } from 'react';
import { useRouteParameter } from '../../core/navigation';
import { pushRecentItem } from '../../core/recents';
import { apiErrorText } from '../../core/request';
import { toast } from '../../core/toast';
import { watchWorkspace } from '../../core/workspace';
import { loadTask } from '../data/board/changes';
import type { TasksState } from '../data/board/state';
import { tasksStore, useTasks } from '../data/board/store';
import type { Task } from '../data/records';
import { taskDisplayId } from '../data/status';

/** By its id, or by its identifier in any spelling. */
function findTask({ tasks }: TasksState, named: string): Task | undefined {
  if (!named) return undefined;
  const wanted = named.toLowerCase();
  return (
    tasks.get(Number(named)) ??
    [...tasks.values()].find(({ identifier }) => identifier?.toLowerCase() === wanted)
  );
}

export const useTaskAddress = () => useRouteParameter('taskId');

/** Opens a task that the employee has chosen. */
export function useOpenTask(): (task: Task) => void {
  const [, setNamed] = useTaskAddress();
  return (task) => {
    const { id, title = '', project_name } = task;
    pushRecentItem({ kind: 'task', id, title, sub: task.identifier || project_name || taskDisplayId(task) });
    setNamed(String(id));
  };
}

/** The open task, and what closes it. The server says more of it than the lists do. */
export function useOpenedTask(): { task?: Task; close(): void } {
  const [named, setNamed] = useTaskAddress();
  const task = useTasks((state) => findTask(state, named));
  const close = () => setNamed('');

  const giveUp = useEffectEvent((error: unknown) => {
    if (findTask(tasksStore.getState(), named)) return;
    toast.error("Couldn't open task", apiErrorText(error, 'Task not found.'));
    close();
  });
  useEffect(() => {
    if (!named) return;
    let isWanted = true;
    const hasWorkspaceChanged = watchWorkspace();
    loadTask(named).catch((error) => {
      if (isWanted && !hasWorkspaceChanged()) giveUp(error);
    });
    return () => {
      isWanted = false;
    };
  }, [named]);

  return { task, close };
}
