/** What the readers of answers have in common. */
import { UnexpectedForm } from './request';

/** A record of the server, before it is known to be one. */
export type Fields = Record<string, unknown>;

/** The record that stands in an answer. */
export function recordIn(value: unknown, answer = value): Fields {
  if (typeof value === 'object' && value !== null && !Array.isArray(value)) return value as Fields;
  throw new UnexpectedForm(answer);
}

/** The list of this name. Where it has no entries it may be missing, unless another list stands there in its place. */
export function listIn(record: unknown, name: string): Fields[] {
  const fields = recordIn(record);
  const list = fields[name];
  if (Array.isArray(list)) return list;
  if (list !== undefined || Object.values(fields).some(Array.isArray)) throw new UnexpectedForm(record);
  return [];
}
