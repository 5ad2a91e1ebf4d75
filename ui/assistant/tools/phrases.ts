/** Puts together the lines that tools write for the model. */
import { cut } from '../core/words';

export type Row = Record<string, unknown>;

/** What is there of the parts, joined. */
export const joined = (separator: string, parts: readonly unknown[]): string =>
  parts
    .filter((part) => part !== undefined && part !== null && part !== false && part !== '')
    .join(separator);

export const dotted = (...parts: unknown[]): string => joined(' · ', parts);
export const lines = (...parts: unknown[]): string => joined('\n', parts);

export const counted = (count: number, one: string, many = `${one}s`): string =>
  `${count} ${count === 1 ? one : many}`;

/** `text` around a value that is there, else nothing. */
export const when = <Value>(value: Value, text: (value: NonNullable<Value>) => string): string =>
  value === undefined || value === null || value === '' || value === false
    ? ''
    : text(value as NonNullable<Value>);

const LONGEST_NAME = 40;

/** A title in the one line that says what came of a step. */
export const inShort = (title: unknown): string => {
  const text = String(title);
  return `"${text.length > LONGEST_NAME ? `${cut(text, LONGEST_NAME).trimEnd()}…` : text}"`;
};

/** Ids in brackets after a record, as the model needs them for its next call. */
export const ids = (named: Record<string, unknown>): string => {
  const known = Object.entries(named).filter(([, id]) => id !== undefined && id !== null && id !== '');
  return known.length > 0 ? `  [${known.map(([name, id]) => `${name} id ${id}`).join(', ')}]` : '';
};

export const row = (value: unknown): Row =>
  typeof value === 'object' && value !== null ? (value as Row) : {};
