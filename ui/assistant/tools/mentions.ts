/**
 * Whom a message mentions. Chats have people by their ids, "@103"; the model and the employee read and write names,
 * "@Owen Treharne".
 */
import { asText } from '../../core/text/plain-signs';
import { CODE } from '../core/prompt/scrub';
import { type AssistantEntities, loadAssistantEntities } from './entities';
import { type Row, row } from './phrases';
import { firstArray, firstText } from './values';

type Person = AssistantEntities['employees'][number];

/** People by their ids. Those of the same name are told apart by what they do. */
export function namesOf(people: readonly Person[]): Map<number, string> {
  const bearers = new Map<string, number>();
  for (const { name } of people) bearers.set(name, (bearers.get(name) ?? 0) + 1);
  return new Map(
    people.map(({ id, name, role, email }) => {
      const difference = bearers.get(name) === 1 ? '' : role || email;
      return [id, difference ? `${name} (${difference})` : name];
    }),
  );
}

/** Ids by what people can be called, in small letters. A name that several have means none of them. */
function idsByName(people: readonly Person[], names: Map<number, string>): Map<string, number | undefined> {
  const ids = new Map<string, number | undefined>();
  const firstName = ({ name }: Person) => name.split(' ')[0] ?? '';
  for (const nameOf of [firstName, ({ name }: Person) => name, ({ id }: Person) => names.get(id) ?? '']) {
    const found = new Map<string, number | undefined>();
    for (const person of people) {
      const name = nameOf(person).toLowerCase();
      if (/\D/.test(name)) found.set(name, found.has(name) ? undefined : person.id);
    }
    for (const [name, id] of found) ids.set(name, id);
  }
  return ids;
}

const PARTS = new RegExp(`(${CODE})`);
const QUOTED = /"[^"\n]*"|“[^”\n]*”|^>.*$/gm;

const literally = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
/** Finds any of these words behind an "@" that is no part of a word or an address. */
const mentionOf = (words: readonly string[]) =>
  new RegExp(`(?<![\\p{L}\\p{N}_/]|://\\S*)@(${words.join('|')})(?![\\p{L}\\p{N}_])`, 'giu');
const TOKENS = ['all', '\\d+'];
const TOKEN = mentionOf(TOKENS);

export function mentionsAmong(people: readonly Person[]) {
  const names = namesOf(people);

  /** In code only what chats have is a mention: there "@mark" is no colleague. */
  function replace(text: string, write: (id: number | undefined, typed: string) => string): string {
    if (!text.includes('@')) return text;
    const ids = idsByName(people, names);
    const known = [...ids.keys()].sort((a, b) => b.length - a.length).map(literally);
    const named = mentionOf([...TOKENS, ...known]);
    const change = (_: string, typed: string) => write(ids.get(typed.toLowerCase()) ?? Number(typed), typed);
    const parts = text.split(PARTS);
    return parts.map((part, index) => part.replace(index % 2 ? TOKEN : named, change)).join('');
  }

  /** What mentions nobody: a name alone, or a time as in "see you @5". */
  const unmentioned = (typed: string): string => (/^\d/.test(typed) ? `@${asText(typed)}` : typed);

  /** Anyone who is not known is not mentioned. */
  const mentioning = (text: string, written: (id: number) => string | number | undefined): string =>
    replace(text, (id = 0, typed) => {
      if (typed.toLowerCase() === 'all') return '@all';
      return names.has(id) ? `@${written(id)}` : unmentioned(typed);
    });

  const silence = (text: string): string =>
    replace(text, (id = 0, typed) => names.get(id) ?? unmentioned(typed));

  return {
    /** Writes names for ids. A message lists whom it mentions, also those who have left the company. */
    decode(text: string, listed?: unknown): string {
      const own = firstArray<Row>(listed).map(({ employee }) => row(employee));
      return text.replace(TOKEN, (mention, id) => {
        const name = names.get(Number(id)) || firstText(own.find((one) => String(one.id) === id)?.name);
        return name ? `@${name}` : mention;
      });
    },
    /** Writes ids for names, as a message is sent. */
    encode: (text: string): string => mentioning(text, (id) => id),
    /** Leaves an "@" only before those who are mentioned when this is sent, and quotes without mentioning. */
    settle: (text: string): string => mentioning(text.replace(QUOTED, silence), (id) => names.get(id)),
    /** Says the same and mentions nobody. */
    silence,
  };
}

/** Without the list of people nobody is known by name. */
export const loadMentions = async () =>
  mentionsAmong((await loadAssistantEntities().catch(() => ({ employees: [] }))).employees);
