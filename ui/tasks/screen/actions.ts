import { moveTaskStatus } from '../data/board/changes';
import type { Task } from '../data/records';
import type { TaskUiStatus } from '../data/status';
import { flashTask } from './view';

/** Gives a task another status, and shows where it went. */
export function changeStatus(task: Task, to: TaskUiStatus): Promise<boolean> {
  flashTask(task.id);
  return moveTaskStatus(task, to);
}
