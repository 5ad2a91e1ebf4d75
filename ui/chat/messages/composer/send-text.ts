import type { Id } from '../../../../bridge';
import { replaceEmoticons, shortcodesToAliases } from '../../../core/emoji';
import { normalizeTypography } from '../../../core/text';
import type { MentionCandidate } from '../text/MentionList';

/** Somebody who was picked from the list of people. */
export interface PickedPerson {
  userName: string;
  userId: Id;
}

/** Writes the id for a name behind an "@", where both are words of their own. */
function nameToId(text: string, name: string, id: Id, flags = ''): string {
  if (!name || /^\d+$/.test(name)) return text;
  const literal = name.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
  return text.replace(
    new RegExp(`(?<![\\p{L}\\p{N}_])@${literal}(?![\\p{L}\\p{N}_])`, `gu${flags}`),
    `@${id}`,
  );
}

/** A text as it travels: people by their ids, emoji as characters, and no typographic signs. */
export function prepareSendText(
  text: string,
  picked: readonly PickedPerson[],
  candidates: readonly MentionCandidate[],
): string {
  const people = candidates
    .filter(({ isAgent, id }) => !isAgent && id !== 'all')
    .toSorted((one, other) => other.name.length - one.name.length);
  let sent = text;
  for (const { userName, userId } of picked) sent = nameToId(sent, userName, userId);
  for (const { name, id } of people) sent = nameToId(sent, name, id, 'i');
  for (const { name, id } of people) sent = nameToId(sent, name.split(' ')[0] ?? '', id, 'i');
  return normalizeTypography(shortcodesToAliases(replaceEmoticons(sent))).trim();
}
