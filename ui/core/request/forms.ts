/** What the readers of answers have in common. */
import { type Fields, isRecord } from './api-error';
import { UnexpectedForm } from './request';

/** The record that stands in an answer. */
export function recordIn(value: unknown, answer = value): Fields {
  if (isRecord(value)) return value;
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

/** The list that stands in one of these places. An empty one may stand before the one that is meant. */
export function listAt<Row>(answer: unknown, ...places: unknown[]): Row[] {
  const lists = places.filter((place): place is Row[] => Array.isArray(place));
  const list = lists.find(({ length }) => length > 0) ?? lists[0];
  if (!list) throw new UnexpectedForm(answer);
  return list;
}
