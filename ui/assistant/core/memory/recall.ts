/** What the assistant is reminded of before it answers. */
import { formatInZone, getActiveTimezone } from '../../../core/time';
import { assistantScope, getCurrentUserIdentity } from '../scope';
import { oneLine, tellingWords } from '../words';
import {
  type AssistantFact,
  type FactScope,
  latestFirst,
  loadMemoryFacts,
  MEMORY_CATEGORY_TITLES,
  memoryCategories,
  saveMemoryFacts,
} from './facts';

/**
 * Without these, a question such as "what is my role" would share words with facts that have
 * nothing to do with it.
 */
const MEMORY_STOP_WORDS = new Set(
  'the a an is are was were i me my you your do does did what where when who how why to in on at of for and or it that this be can will am we our us'.split(
    ' ',
  ),
);
/** These change over time: the assistant sees since when it knows them. */
const DATED_MEMORY_CATEGORIES = ['project', 'goal', 'role', 'team', 'product'];

const wordsOf = (text: string) => tellingWords(text, MEMORY_STOP_WORDS, 1);

function chooseFacts(facts: readonly AssistantFact[], message: string, limit: number): AssistantFact[] {
  // When all fit, they keep their stored order and the message is not looked at.
  if (facts.length <= limit) return [...facts];
  const asked = wordsOf(message);
  const scored = facts.map((fact) => {
    const own = new Set(wordsOf(`${fact.subject} ${fact.value} ${fact.category}`));
    const shared = asked.filter((word) => own.has(word)).length;
    // Half a point ranks a manual fact above others with as many shared words, but below any with
    // one more. It also keeps manual facts out of `others`, even when they share nothing.
    return { fact, score: shared + (fact.origin === 'manual' ? 0.5 : 0) };
  });
  // The sort is stable, so equal scores stay in stored order.
  const fitting = scored.filter(({ score }) => score > 0).sort((a, b) => b.score - a.score);
  const others = scored.filter(({ score }) => score === 0).map(({ fact }) => fact);
  // What fits fills the places first, and the newest of the rest take what is left of the limit.
  return [...fitting.map(({ fact }) => fact), ...latestFirst(others)].slice(0, limit);
}

/** The facts that fit a message, the best first. It notes that they were used. */
export function recallMemoryFacts(message: string, limit: number, scope = assistantScope()): AssistantFact[] {
  const facts = loadMemoryFacts(scope);
  if (facts.length === 0) return [];
  // A set keeps the order of insertion, so the ranking is still there when the result is built.
  const chosen = new Set(chooseFacts(facts, message, limit).map(({ id }) => id));
  const lastUsedAt = new Date().toISOString();
  const used = facts.map((fact) =>
    chosen.has(fact.id) ? { ...fact, lastUsedAt, useCount: fact.useCount + 1 } : fact,
  );
  // The whole list is written back, the facts not chosen included, as saving replaces what was
  // there.
  saveMemoryFacts(used, scope);
  // Goes by `chosen` for the order and by `used` for the facts, so the caller gets them with the
  // new count.
  return [...chosen].flatMap((id) => used.find((fact) => fact.id === id) ?? []);
}

function sinceWhen({ origin, category, updatedAt }: AssistantFact): string {
  if (origin === 'manual') return " (user's note)";
  const changed = Date.parse(updatedAt);
  // Facts moved from an earlier version may have an empty `updatedAt`, which is no date and gets
  // no remark.
  if (!DATED_MEMORY_CATEGORIES.includes(category) || Number.isNaN(changed)) return '';
  return ` (as of ${formatInZone(changed, getActiveTimezone(), { month: 'short', year: 'numeric' })})`;
}

export function formatMemoryFacts(facts: readonly AssistantFact[], scope: FactScope): string[] {
  return memoryCategories(scope).flatMap((category) => {
    // Going through the known categories gives the headings a fixed order, whatever the order of
    // the facts.
    const own = facts.filter((fact) => fact.scope === scope && fact.category === category);
    if (own.length === 0) return [];
    const lines = own.map((fact) => {
      // "job_title" reads as "job title: ", while "note" stands for no subject and is left out.
      // Both parts are put on one line, so that a line break in a fact can't look like a heading
      // or a new paragraph of the prompt.
      const subject = fact.subject === 'note' ? '' : `${oneLine(fact.subject.replaceAll('_', ' '))}: `;
      return `    - ${subject}${oneLine(fact.value)}${sinceWhen(fact)}`;
    });
    return [`  ${MEMORY_CATEGORY_TITLES[category]}:`, ...lines];
  });
}

export function buildMemoryBlock(facts: readonly AssistantFact[]): string {
  // Without facts there is no introduction either, so the prompt does not announce an empty
  // memory.
  if (facts.length === 0) return '';
  const ofUser = formatMemoryFacts(facts, 'user');
  const ofCompany = formatMemoryFacts(facts, 'company');
  const { companyName } = getCurrentUserIdentity();
  // A scope without facts gives false and is filtered out together with its heading.
  return [
    'MEMORY — what you know about this user from earlier conversations and from notes they added. Use it naturally; do not recite it unless asked. Dated items may be out of date — if one matters to the answer and might have changed, check with the user.',
    ofUser.length > 0 && ['About the user:', ...ofUser].join('\n'),
    ofCompany.length > 0 &&
      [`About their company${companyName ? ` (${companyName})` : ''}:`, ...ofCompany].join('\n'),
  ]
    .filter(Boolean)
    .join('\n\n');
}
