/** Reads what a model sent, which may be of any kind. */

export const isEmpty = (value: unknown): boolean =>
  value === undefined || value === null || (typeof value === 'string' && !value.trim());

/** `null` is something that was sent. */
export const wasSent = (value: unknown): boolean => value !== undefined;

/** Events of other calendars have ids below 0. */
export const isId = (value: unknown): boolean =>
  (typeof value === 'number' || typeof value === 'string') &&
  Number.isInteger(Number(value)) &&
  Number(value) !== 0;

export const textOf = (value: unknown): string => String(value ?? '').trim();

export const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);
