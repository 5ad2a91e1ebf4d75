/** Reads what the API says in many ways. */

export const firstArray = <Row>(...candidates: unknown[]): Row[] =>
  (candidates.find(Array.isArray) as Row[] | undefined) ?? [];

const TAG =
  /<\/?(a|b|blockquote|br|code|div|em|h\d|hr|i|img|li|ol|p|pre|s|span|strong|t[dhr]|table|tbody|thead|u|ul)(?=[\s/>])[^>]*>|&nbsp;/gi;

/** What else "<" begins is text, as in code, in a sum, or in "Owen <owen@tarnfield.com>". */
export const stripHtmlToText = (value: unknown): string =>
  String(value ?? '')
    .replace(TAG, ' ')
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
