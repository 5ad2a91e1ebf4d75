import { assistantGet } from './request';

const COLUMNS = ['in_progress', 'todo', 'done', 'rejected'] as const;

type BoardTask = Record<string, unknown> & { id: number };

/** A task of the employee's own board, with the column in which it stands. */
export async function findBoardTask(
  id: number,
  signal?: AbortSignal,
): Promise<{ task: BoardTask; column: (typeof COLUMNS)[number] } | undefined> {
  const board = await assistantGet<{ data?: Record<string, BoardTask[] | undefined> }>(
    '/employee/tasks/board?per_page=100',
    signal,
  );
  for (const column of COLUMNS) {
    const task = board?.data?.[column]?.find((one) => Number(one.id) === id);
    if (task) return { task, column };
  }
  return undefined;
}
