import type { Id } from '../../../../bridge';
import { toMentionCandidates } from '../composer/mentions';
import { APART, namesToIds } from '../composer/send-text';
import { findMentions } from '../text/mentions';
import { type MentionContext, memberId, memberName } from '../text/people';

/** Whom the names in a text under way stand for, "all" excepted. */
export type MentionMap = ReadonlyMap<string, Id>;

/** Stands unseen behind the name of somebody whose namesake is mentioned as well. */
const NAMESAKE = '\u2064';

/** The name by which a text under way tells who is meant. */
export function nameIn(ids: MentionMap, name: string, id: Id): string {
  const isTaken = ids.has(name) && String(ids.get(name)) !== String(id);
  return isTaken ? nameIn(ids, name + NAMESAKE, id) : name;
}

/** Finds any of these names behind an "@" that begins a word, the longest first. */
function patternOf(names: Iterable<string>, otherwise = ''): string {
  const known = [...names]
    .toSorted((one, other) => other.length - one.length)
    .map((name) => name.replace(/[.*+?^${}()|[\]\\]/g, '\\$&'));
  return `(?<![\\p{L}\\p{N}_/])@(?:${[...known, otherwise].filter(Boolean).join('|')})`;
}

/** A text under way in pieces, of which every second one is a mention. */
export const splitMentions = (text: string, ids: MentionMap): string[] =>
  text.split(new RegExp(`(${patternOf(ids.keys(), '[\\p{L}\\p{N}_]+')})`, 'u'));

/** Writes names where a stored text has ids: nobody can edit those. */
export function mentionIdsToNames(text: string, context: MentionContext): { text: string; ids: MentionMap } {
  const ids = new Map<string, Id>();
  let written = '';
  let end = 0;
  for (const { start, end: tokenEnd, label, target } of findMentions(text, context)) {
    const token = text.slice(start, tokenEnd);
    const name = label.slice(1);
    const id = target?.id ?? context.currentUserId;
    if (!/^@\d+$/.test(token) || id === undefined) continue;
    const told = nameIn(ids, name, id);
    ids.set(told, id);
    written += `${text.slice(end, start)}@${told}`;
    // Some messages have the rest of the name behind the id.
    const rest = name.slice(name.indexOf(' '));
    end = name.includes(' ') && text.startsWith(rest, tokenEnd) ? tokenEnd + rest.length : tokenEnd;
  }
  return { text: written + text.slice(end), ids };
}

/** The reverse, for the server. A name that goes on as another word names nobody but those who were picked. */
export function mentionNamesToIds(text: string, picked: MentionMap, context: MentionContext): string {
  const ids = new Map<string, Id | undefined>();
  const know = (name: string | undefined, id: Id | undefined) => {
    if (name && /^\d+$/.test(String(id)) && !ids.has(name)) ids.set(name, id);
  };
  for (const [name, id] of picked) know(name, id);
  for (const { employee } of context.mentions ?? []) know(employee?.name, employee?.id);
  for (const member of context.groupMembers ?? []) know(memberName(member), memberId(member));
  if (ids.size === 0) return text;
  const mention = new RegExp(`(${patternOf(ids.keys())})([\\p{L}\\p{N}_])?`, 'gu');
  const stored = text.replace(mention, (_, named, joined) => {
    const name = named.slice(1);
    if (joined && !picked.has(name)) return name + joined;
    return `@${ids.get(name)}${joined ? APART + joined : ''}`;
  });
  return namesToIds(stored, toMentionCandidates(context.groupMembers ?? [], context.currentUserId));
}

export interface MentionQuery {
  /** Where its "@" stands. */
  start: number;
  text: string;
}

/** What is being typed after an "@" in front of the caret, unless it names somebody already. */
export function mentionQueryAt(text: string, caret: number, ids: MentionMap): MentionQuery | null {
  const [, query] = /(?:^|\s)@(\S*)$/.exec(text.slice(0, caret)) ?? [];
  if (query === undefined || query === 'all' || ids.has(query)) return null;
  return { start: caret - query.length - 1, text: query };
}
