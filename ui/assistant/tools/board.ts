import { type Task, type TaskBoard, type TaskUiStatus, taskService } from '../../tasks';
import { reading } from './request';

/** As the board has its columns, from the one that counts most. */
export const COLUMN_LABELS: Record<TaskUiStatus, string> = {
  inProgress: 'In progress',
  todo: 'To do',
  done: 'Done',
  canceled: 'Rejected',
};
export const COLUMNS = Object.keys(COLUMN_LABELS) as TaskUiStatus[];

/** The employee's own tasks: all that are open, and of the others the latest. */
export async function loadBoard(): Promise<TaskBoard> {
  const board = await reading(taskService.getTaskBoard(true));
  const open = (['inProgress', 'todo'] as const).map(async (status) => {
    const column = board[status];
    return column?.hasMore
      ? { [status]: { ...column, tasks: await reading(taskService.getColumn(status)) } }
      : {};
  });
  return Object.assign({}, board, ...(await Promise.all(open)));
}

export const tasksOn = (board: TaskBoard): Task[] => COLUMNS.flatMap((status) => board[status]?.tasks ?? []);

/** A task of the employee's own board. */
export const findBoardTask = async (id: number): Promise<Task | undefined> =>
  tasksOn(await loadBoard()).find((task) => task.id === id);
