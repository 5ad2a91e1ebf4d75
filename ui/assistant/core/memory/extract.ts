/** What the assistant learns from an exchange. */
import { serverModeSync } from '../../backend/client';
import { completeJson } from '../completion';
import { currentScope } from '../scope';
import { newId } from '../storage';
import { cut, normalizeQuotes, words } from '../words';
import {
  type AssistantFact,
  type FactScope,
  loadMemoryFacts,
  memoryCategories,
  saveMemoryFacts,
  trimMemoryFacts,
} from './facts';
import MEMORY_PROMPT from './prompt.md?raw';
import { syncMemoryChanges } from './sync';

/**
 * The limit counts wishes as they come in one answer, before any is checked, so those that are
 * later skipped use it up too.
 */
const MOST_CHANGES = 12;
const PERSONAL = words("remember|forget|don't|dont|i am|i'm|im|my|we|our|call me");

/**
 * For a deletion, `fact` is the fact as it stood before. For the other two it is what is now kept.
 */
export interface MemoryChange {
  type: 'added' | 'updated' | 'deleted';
  fact: AssistantFact;
  previousValue?: string;
}

/** What the model wants changed. It may have written anything. */
type Wish = Partial<Record<'op' | 'id' | 'scope' | 'category' | 'subject' | 'value' | 'source', unknown>>;

/**
 * Numbers become text, so 0 is kept as "0". Objects, lists and booleans give an empty string,
 * which the callers take as missing.
 */
const textOf = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value).trim() : '';

/**
 * One sign is enough: a personal word, a question just before, or four words. "Hello there" after
 * "Good." has none of them and costs no call to the model, but after "Your role?" the same two
 * words would pass.
 */
const shouldExtractMemory = (message: string, previous: string): boolean =>
  PERSONAL.test(normalizeQuotes(message)) ||
  previous.trimEnd().endsWith('?') ||
  message.trim().split(/\s+/).length >= 4;

/**
 * The ids are listed because an update or a deletion can only name a fact by its id.
 */
const formatExistingMemory = (facts: readonly AssistantFact[]): string =>
  facts
    .map(
      ({ id, scope, category, subject, value, origin }) =>
        `- id=${id} [${scope}/${category}] ${subject}: ${value}${origin === 'manual' ? ' (added by user)' : ''}`,
    )
    .join('\n') || '(empty)';

/**
 * Cuts from the first "{" to the last "}", so that words around the JSON do no harm. "Sorry {" has
 * no closing brace: the cut is empty, parsing throws and no wish is left.
 */
function readWishes(answer: string): Wish[] {
  try {
    const { ops } = JSON.parse(answer.slice(answer.indexOf('{'), answer.lastIndexOf('}') + 1));
    // A null among the wishes would throw as soon as its `id` is read, so whatever is no object is
    // dropped here.
    return Array.isArray(ops) ? ops.filter((op) => typeof op === 'object' && op !== null) : [];
  } catch {
    return [];
  }
}

/** The place and name of a fact that is to be added. */
function placeOf({ scope, category, subject }: Wish) {
  const name = textOf(subject);
  if (!name || (scope !== 'user' && scope !== 'company')) return undefined;
  // A category that belongs to the other scope is unknown here: "skill" for a company becomes
  // "other".
  const known = memoryCategories(scope).find((one) => one === category);
  return { scope: scope as FactScope, category: known ?? 'other', subject: name };
}

/**
 * Case is ignored, so "Job_Title" finds the fact kept as "job_title".
 */
const keyOf = ({ scope, category, subject }: Pick<AssistantFact, 'scope' | 'category' | 'subject'>) =>
  `${scope}/${category}/${subject}`.toLowerCase();

/** Does what the model wants, as far as it makes sense. What the employee wrote down is never overwritten. */
export function changeMemory(
  facts: readonly AssistantFact[],
  wishes: readonly Wish[],
  now = new Date().toISOString(),
): { facts: AssistantFact[]; changes: MemoryChange[] } {
  // The caller's list stays as it is. Later wishes see what earlier ones did to this copy.
  let list = [...facts];
  const changes: MemoryChange[] = [];
  for (const wish of wishes.slice(0, MOST_CHANGES)) {
    const named = list.find(({ id }) => id === textOf(wish.id));
    if (wish.op === 'delete' && named) {
      list = list.filter((fact) => fact !== named);
      changes.push({ type: 'deleted', fact: named });
    }
    // A deletion goes no further than the check below, whether or not it found its fact.
    const value = textOf(wish.value);
    if (!value || (wish.op !== 'add' && wish.op !== 'update')) continue;
    // An addition brings its own place, an update takes that of the fact it names. An update with
    // an unknown id has none and is skipped.
    const place = wish.op === 'add' ? placeOf(wish) : named;
    if (!place) continue;
    // Only an "auto" fact is ever replaced. An update that names a "manual" one goes to the "auto"
    // fact of the same place and name, or makes a new one beside it: "manual" updated to "Lead"
    // leaves both.
    const known =
      wish.op === 'update' && named?.origin === 'auto'
        ? named
        : list.find((fact) => fact.origin === 'auto' && keyOf(fact) === keyOf(place));
    // The value is trimmed by now, so " auto " for "auto" changes nothing and is not reported.
    if ((known ?? named)?.value === value) continue;
    // A wish without a source keeps the one already known.
    const source = textOf(wish.source) || known?.source;
    const said = { value, ...(source && { source }), updatedAt: now };
    if (known) {
      // The id, place, creation time and use count survive an update.
      const fact = { ...known, ...said };
      list = list.map((one) => (one === known ? fact : one));
      changes.push({ type: 'updated', fact, previousValue: known.value });
    } else {
      const { scope, category, subject } = place;
      const made = {
        id: newId(),
        scope,
        category,
        subject,
        origin: 'auto',
        createdAt: now,
        useCount: 0,
      } as const;
      list.push({ ...made, ...said });
      changes.push({ type: 'added', fact: { ...made, ...said } });
    }
  }
  return { facts: list, changes };
}

/** Has the model say what to remember of an exchange, and answers what changed. It never fails. */
export async function extractMemory(
  message: string,
  reply: string,
  previous = '',
  signal?: AbortSignal,
  turnId?: string,
): Promise<MemoryChange[]> {
  if (!shouldExtractMemory(message, previous) || !serverModeSync() || !turnId) return [];
  // Taken once before the wait, so that reading, saving and sending all concern the workspace of
  // this exchange, even if the employee switches meanwhile.
  const workspace = currentScope(signal);
  const exchange = [
    previous && `Assistant (previous turn): ${cut(previous, 1500)}`,
    `User: ${message}`,
    `Assistant: ${cut(reply, 3000)}`,
  ].filter(Boolean);
  const known = formatExistingMemory(loadMemoryFacts(workspace.scope));
  const request = `EXISTING MEMORY:\n${known}\n\nLATEST EXCHANGE:\n${exchange.join('\n\n')}`;
  try {
    const answer = await completeJson(MEMORY_PROMPT, request, {
      turnId,
      feature: 'memory',
      maxOutputTokens: 2000,
      signal: workspace.signal,
    });
    // An answer that comes after the workspace was left ends in the catch below, before anything
    // is saved.
    workspace.signal.throwIfAborted();
    // Other things may have been learned meanwhile.
    const { facts, changes } = changeMemory(loadMemoryFacts(workspace.scope), readWishes(answer));
    if (changes.length === 0) return [];
    saveMemoryFacts(trimMemoryFacts(facts), workspace.scope);
    // Not awaited: the caller learns of the changes without waiting for the server.
    void syncMemoryChanges(changes, workspace);
    return changes;
  } catch {
    return [];
  }
}
