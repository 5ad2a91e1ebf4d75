/** Reads what the API says in many ways. */

export const firstArray = <Row>(...candidates: unknown[]): Row[] =>
  (candidates.find(Array.isArray) as Row[] | undefined) ?? [];

/** What "<" begins in code or in a sum is no tag. */
export const stripHtmlToText = (value: unknown): string =>
  String(value ?? '')
    .replace(/<[/!]?[a-z-][^>]*>|&nbsp;/gi, ' ')
    .replace(/\s+/g, ' ')
    .trim();

/** The first of the values that is a number. */
export const firstNumber = (...values: unknown[]): number | undefined =>
  values
    .filter((value) => value !== null && value !== undefined && value !== '')
    .map(Number)
    .find(Number.isFinite);

export const firstText = (...values: unknown[]): string =>
  String(values.find((value) => typeof value === 'string' && value.trim()) ?? '').trim();

export type TaskStatusKey = 'todo' | 'in_progress' | 'done' | 'canceled';

export const TASK_STATUS_LABELS: Record<TaskStatusKey, string> = {
  todo: 'To do',
  in_progress: 'In progress',
  done: 'Done',
  canceled: 'Canceled',
};

const STATUS_WORDS: Record<TaskStatusKey, readonly string[]> = {
  todo: ['todo', 'to_do', 'pending'],
  in_progress: ['in_progress'],
  done: ['done', 'completed', 'complete'],
  canceled: ['canceled', 'cancelled', 'rejected', 'stopped'],
};

export function toTaskStatusKey(word: unknown): TaskStatusKey | undefined {
  const written = String(word ?? '')
    .trim()
    .toLowerCase()
    .replace(/[\s-]+/g, '_');
  const keys = Object.keys(STATUS_WORDS) as TaskStatusKey[];
  return keys.find((key) => STATUS_WORDS[key].includes(written));
}
