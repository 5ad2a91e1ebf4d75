/*
 * Turns a flat list of chats into headed groups; dateBucketLabel gives the heading while nothing
 * is searched for.
 */
import { plainLetters } from '../../../core/text';
import type { AssistantChat } from '../../core/chats';

const DAY = 86_400_000;

export function dateBucketLabel(updatedAt: string, now = Date.now()): string {
  const midnight = new Date(now).setHours(0, 0, 0, 0);
  // Counted back from the last local midnight: a change at 23:00 yesterday has an age of one hour,
  // one from today zero or less.
  const age = midnight - Date.parse(updatedAt);
  if (age <= 0) return 'Today';
  if (age <= DAY) return 'Yesterday';
  if (age <= 7 * DAY) return 'Previous 7 days';
  return age <= 30 * DAY ? 'Previous 30 days' : 'Older';
}

/** The chats under the days of their last change, or those that hold what is looked for. */
export function groupChats(
  chats: readonly AssistantChat[],
  query: string,
  now = Date.now(),
): [label: string, chats: AssistantChat[]][] {
  const wanted = plainLetters(query.trim());
  const groups = new Map<string, AssistantChat[]>();
  for (const chat of chats) {
    if (wanted && !plainLetters(`${chat.title}\n${chat.preview}`).includes(wanted)) continue;
    const label = wanted ? 'Results' : dateBucketLabel(chat.updatedAt, now);
    // A Map keeps the order of insertion, so the headings follow the order of the chats.
    groups.set(label, [...(groups.get(label) ?? []), chat]);
  }
  return [...groups];
}
