import type { Id } from '../../../../bridge';
import { replaceEmoticons, shortcodesToAliases } from '../../../core/emoji';
import { normalizeTypography } from '../../../core/text';
import type { MentionCandidate } from '../text/MentionList';

/** Somebody who was picked from the list of people. */
export interface PickedPerson {
  userName: string;
  userId: Id;
}

/** An "@" that begins a word and is no part of an address. */
const AT = '(?<![\\p{L}\\p{N}_/]|://\\S*)@';

/** Writes the id for a name behind an "@", where both are words of their own: "@owen.mark" is another account. */
function nameToId(text: string, name: string, id: Id, flags = ''): string {
  if (!name || /^\d+$/.test(name)) return text;
  const literal = name.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
  return text.replace(new RegExp(`${AT}${literal}(?![.-]?[\\p{L}\\p{N}_])`, `gu${flags}`), `@${id}`);
}

/** Code is sent as it was written: there "@mark" is no colleague and "<3" no heart. */
const outsideCode = (text: string, change: (words: string) => string): string =>
  text
    .split(/(```[\s\S]*?(?:```|$)|`[^`\n]+`)/)
    .map((part, index) => (index % 2 ? part : change(part)))
    .join('');

/**
 * Parts an "@" from a number that is no id, and a mention from the word that it stands in. Nobody sees it, and unlike the sign
 * in front of other signs it stays in the text.
 */
export const APART = '\u2063';
const NUMBER = new RegExp(`${AT}(\\d+)(?![\\p{L}\\p{N}_]|[:.]\\d)`, 'gu');

/** "2 clamps @12" names a price, and no colleague who happens to have that id. */
export const numbersAsText = (text: string, isMeant: (id: string) => boolean): string =>
  outsideCode(text, (words) =>
    words.replace(NUMBER, (typed, id) => (isMeant(id) ? typed : `@${APART}${id}`)),
  );

/** Writes the ids of colleagues for their names, of which the first may stand alone. */
export function namesToIds(
  text: string,
  candidates: readonly MentionCandidate[],
  picked: readonly PickedPerson[] = [],
): string {
  const people = candidates
    .filter(({ isAgent, id }) => !isAgent && id !== 'all')
    .toSorted((one, other) => other.name.length - one.name.length);
  return outsideCode(text, (words) => {
    let sent = words;
    for (const { userName, userId } of picked) sent = nameToId(sent, userName, userId);
    for (const { name, id } of people) sent = nameToId(sent, name, id, 'i');
    for (const { name, id } of people) sent = nameToId(sent, name.split(' ')[0] ?? '', id, 'i');
    return sent;
  });
}

/** Without the blank lines and blanks around it. The first of several lines stays indented like the others. */
const trimmed = (text: string): string => {
  const lines = text.replace(/^(?:[^\S\n]*\n)+/, '').trimEnd();
  return lines.includes('\n') ? lines : lines.trim();
};

/** Joiners and spaces without a width are no text by themselves. */
const isBlank = (text: string): boolean => /^[\s\p{Cf}]*$/u.test(text);

/** A text as it travels: people by their ids, and emoji as characters. */
export function prepareSendText(
  text: string,
  picked: readonly PickedPerson[],
  candidates: readonly MentionCandidate[],
): string {
  const named = namesToIds(text, candidates, picked);
  const withEmoji = outsideCode(named, (words) => shortcodesToAliases(replaceEmoticons(words)));
  const sent = trimmed(normalizeTypography(withEmoji));
  return isBlank(sent) ? '' : sent;
}
