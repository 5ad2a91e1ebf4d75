import { type Row, row } from './phrases';
import { assistantGet } from './request';
import { firstArray } from './values';

export const BOARD_PATH = '/employee/tasks/board?per_page=100';

const COLUMNS = ['in_progress', 'todo', 'done', 'rejected'] as const;

type BoardTask = Row & { id: number };

export interface BoardEntry {
  task: BoardTask;
  column: (typeof COLUMNS)[number];
}

/** The tasks of an answer of the board, each with the column in which it stands. */
export const boardEntries = (reply: unknown): BoardEntry[] =>
  COLUMNS.flatMap((column) =>
    firstArray<BoardTask>(row(row(reply).data)[column]).map((task) => ({ task, column })),
  );

export const entryOf = (entries: readonly BoardEntry[], id: unknown): BoardEntry | undefined =>
  entries.find(({ task }) => Number(task.id) === Number(id));

/** A task of the employee's own board. */
export const findBoardTask = async (id: number, signal?: AbortSignal): Promise<BoardEntry | undefined> =>
  entryOf(boardEntries(await assistantGet(BOARD_PATH, signal)), id);
