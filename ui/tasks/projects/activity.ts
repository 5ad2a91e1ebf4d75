/*
 * Turns stored entries into timeline lines through itemsOf, keeping their order, and closes with a
 * line made from the project's own creator and creation time.
 */
import { faceOf, itemsOf, type TimelineItem, timeOf } from '../activity/timeline';
import type { Project, TaskActivityEntry } from '../data/records';

/** What happened to a project, a line for each change, down to its creation. */
export function projectTimeline(project: Project, entries: readonly TaskActivityEntry[]): TimelineItem[] {
  const { members, created_by, created_at } = project;
  const items = entries.flatMap((entry) => itemsOf(entry, members, '; '));
  const at = timeOf(created_at);
  // No closing line without a creation time, or when an entry already records the creation.
  if (!at || entries.some(({ action }) => action === 'created')) return items;
  const name = created_by?.name || 'Someone';
  const image = faceOf(members, name, created_by?.id);
  return [...items, { key: 'created', name, image, at, parts: [{ text: 'created the project' }] }];
}
