import type { Id } from '../../../../bridge';
import { profileLookupCache } from '../../../core/images';
import type { MentionData } from '../../data/records';
import { isSameId } from '../../data/records/sender';
import { AGENT_DISPLAY_NAME, guestInChats } from './agents';
import { findAgent, type MentionContext, type MentionTarget, memberId, memberName, personOf } from './people';

interface Mentioned {
  label: string;
  /** Absent for everybody, and for a name that nobody bears any more. */
  target?: MentionTarget;
  /** It means anyone who reads it. */
  isForReader?: boolean;
}

/** A mention in a text, from its "@" on. */
export interface Mention extends Mentioned {
  start: number;
  end: number;
}

/** One way in which a text may name somebody, without the "@". */
interface Form {
  text: string;
  isExact?: boolean;
  isAgent?: boolean;
  who(): Mentioned | undefined;
}

const WORD = /^[\p{L}\p{N}_]+/u;
/** Older messages name people like this; the word in front of a small letter is meant as it stands. */
const NAMED_USER = /^user (\p{Lu}[^\s.,;:!?]*(?: \p{Lu}[^\s.,;:!?]*)?)/u;

const EVERYBODY: Mentioned = { label: '@all', isForReader: true };

/** The name, its first word and what follows that. */
function partsOf(name = ''): string[] {
  const [first = '', ...rest] = name.split(' ');
  return [name, first, rest.join(' ')].filter(Boolean);
}

function whoIs(id: Id | undefined, context: MentionContext, known?: MentionData['employee']) {
  const target = personOf(id, context.groupMembers ?? [], known);
  const isForReader = isSameId(id, context.currentUserId);
  if (target) return { label: `@${target.name}`, target, isForReader };
  return isForReader && context.currentUserName
    ? { label: `@${context.currentUserName}`, isForReader }
    : undefined;
}

function agentForms({ groupMembers = [] }: MentionContext): Form[] {
  const agent = findAgent(groupMembers);
  if (!agent) return [];
  const who = () => ({ label: `@${agent.name}`, target: { ...agent, email: '' } });
  return [agent.slug, AGENT_DISPLAY_NAME, agent.name].map((text) => ({ text, isAgent: true, who }));
}

function guestForms(): Form[] {
  const guest = guestInChats();
  return guest ? [{ text: guest.name, isAgent: true, who: () => ({ label: `@${guest.name}` }) }] : [];
}

/** The message's own list names those whom it mentions by id, by name or by first name. */
function listedForms(context: MentionContext): Form[] {
  return (context.mentions ?? []).flatMap<Form>(({ type, employee, display_text }) => {
    if (type === 'all')
      return { text: 'all', who: () => ({ ...EVERYBODY, label: display_text || EVERYBODY.label }) };
    const names = [String(employee?.id ?? ''), ...partsOf(employee?.name).slice(0, 2)];
    return names.filter(Boolean).map((text) => ({ text, who: () => whoIs(employee?.id, context, employee) }));
  });
}

/** Without such a list everybody is meant by "all", and in a chat of two the other one by the name. */
function unlistedForms(context: MentionContext): Form[] {
  const forms: Form[] = [{ text: 'all', isExact: true, who: () => EVERYBODY }];
  const [partner, ...others] = context.groupMembers ?? [];
  const name = partner && memberName(partner);
  if (name && others.length === 0) forms.push({ text: name, who: () => whoIs(memberId(partner), context) });
  return forms;
}

/** "@user Owen Treharne", with any part of the name. */
function userForms(context: MentionContext): Form[] {
  const people: (readonly [Id | undefined, string | undefined])[] = [
    ...(context.mentions ?? []).map(({ employee }) => [employee?.id, employee?.name] as const),
    ...(context.groupMembers ?? []).map((member) => [memberId(member), memberName(member)] as const),
    ...profileLookupCache.entries().map(([id, { name }]) => [id, name] as const),
  ];
  return people.flatMap(([id, name]) =>
    partsOf(name).map((part) => ({ text: `user ${part}`, who: () => whoIs(id, context, { id, name }) })),
  );
}

function fits(rest: string, { text, isExact, isAgent }: Form): boolean {
  const typed = rest.slice(0, text.length);
  if (isExact ? typed !== text : typed.toLowerCase() !== text.toLowerCase()) return false;
  const next = rest.slice(text.length);
  return !WORD.test(next) && !(isAgent && next.startsWith('-'));
}

/** An id; or, in a message of a chat of two that has no list, any beginning of the other one's first name. */
function whoIsWord(word: string, context: MentionContext): Mentioned | undefined {
  if (/^\d+$/.test(word)) return whoIs(word, context);
  if (context.mentions?.length) return undefined;
  const [partner, ...others] = context.groupMembers ?? [];
  if (!partner || others.length > 0) return undefined;
  const [first = ''] = memberName(partner).toLowerCase().split(' ');
  const isMeant = first === word.toLowerCase() || (first.length > 2 && first.startsWith(word.toLowerCase()));
  return isMeant ? whoIs(memberId(partner), context) : undefined;
}

/** Whom the text after an "@" begins with, and how much of it names them. */
function readMention(rest: string, forms: Form[], context: MentionContext) {
  for (const form of forms) {
    const who = fits(rest, form) && form.who();
    if (who) return { ...who, length: form.text.length };
  }
  const [named, name] = NAMED_USER.exec(rest) ?? [];
  if (named) return { label: `@${name}`, length: named.length };
  const [word = ''] = WORD.exec(rest) ?? [];
  const who = word && whoIsWord(word, context);
  return who ? { ...who, length: word.length } : undefined;
}

/**
 * Finds the mentions of a text. Each stands alone: what goes on in letters or digits on either side, as a mail address
 * or "@2pm" does, is none, and neither is "@12:30".
 */
export function findMentions(text: string, context: MentionContext): Mention[] {
  const found: Mention[] = [];
  let forms: Form[] | undefined;
  let end = 0;
  for (let start = text.indexOf('@'); start >= 0; start = text.indexOf('@', Math.max(end, start + 1))) {
    // One may follow directly on another.
    if (start > end && /[\p{L}\p{N}_/]/u.test(text.charAt(start - 1))) continue;
    // The longest name that fits is meant.
    forms ??= [
      ...agentForms(context),
      ...guestForms(),
      ...(context.mentions?.length ? listedForms(context) : unlistedForms(context)),
      ...(/@user /i.test(text) ? userForms(context) : []),
    ].toSorted((one, other) => other.text.length - one.text.length);
    const mention = readMention(text.slice(start + 1), forms, context);
    if (!mention || /^[:.]\d/.test(text.slice(start + 1 + mention.length))) continue;
    const { length, ...who } = mention;
    end = start + 1 + length;
    found.push({ start, end, ...who });
  }
  return found;
}
