import { parseServerTimestamp } from '../../core/time';
import type { Task, TaskActivityEntry, TaskMember, TaskMembers } from '../data/records';
import type { ActivityPart, LocalActivityEntry } from './log';

export interface TimelineItem {
  key: string;
  name: string;
  /** Key or address of the picture. */
  image?: string;
  /** Milliseconds; missing where no time is known. */
  at?: number;
  parts: readonly ActivityPart[];
}

type Member = NonNullable<TaskMembers['members']>[number];

export const timeOf = (stamp: string | undefined): number | undefined =>
  Date.parse(parseServerTimestamp(stamp) ?? '') || undefined;

/** What is joined in one message, but was done one after the other. */
const NEXT_ACTION =
  / and (?=(?:changed|set|removed|added|assigned|unassigned|renamed|updated|moved|cleared|marked)\b)/;

/** Two people may have the same name. */
export function faceOf(people: readonly TaskMember[], name: string, id?: number): string | undefined {
  const person =
    people.find(({ employee_id }) => Number(employee_id) === Number(id)) ??
    people.find((one) => one.name === name);
  return person?.profile_image;
}

/** A line for each action of an entry; `next` stands between those that one message joins. */
export function itemsOf(
  { id, actor, messages, message = '', created_at }: TaskActivityEntry,
  people: readonly TaskMember[],
  next: RegExp | string = NEXT_ACTION,
): TimelineItem[] {
  const name = actor?.name || (actor?.type === 'system' ? 'Rivive' : 'Someone');
  const image = faceOf(people, name, actor?.type === 'employee' ? actor.id : undefined);
  const texts = messages?.length ? messages : message.split(next);
  return texts.filter(Boolean).map((text, place) => ({
    key: `s-${id}-${place}`,
    name,
    image,
    at: timeOf(created_at),
    parts: [{ text }],
  }));
}

function creationOf({ created_at }: Task, members: readonly Member[]): TimelineItem[] {
  const creator = members.find(({ is_creator }) => is_creator);
  const at = timeOf(created_at);
  if (!creator && !at) return [];
  const { name = 'Someone', profile_image } = creator ?? {};
  return [{ key: 'created', name, image: profile_image, at, parts: [{ text: 'created the task' }] }];
}

interface History {
  /** The server's; without entries the local one is shown. */
  entries: readonly TaskActivityEntry[] | undefined;
  log: readonly LocalActivityEntry[];
  members: readonly Member[];
}

/** The history of a task, the latest first, down to its creation. */
export function timelineOf(task: Task, { entries, log, members }: History): TimelineItem[] {
  if (entries?.length) {
    const isCreationTold = entries.some(({ action }) => action === 'created');
    return [
      ...entries.flatMap((entry) => itemsOf(entry, members)),
      ...(isCreationTold ? [] : creationOf(task, members)),
    ];
  }
  const own = log.toReversed().map(({ id, at, actor, parts }) => ({ key: id, ...actor, at, parts }));
  return [...own, ...creationOf(task, members)];
}
