/** What the assistant remembers of the employee and their company. */
import { local } from '../../../core/storage/local';
import { assistantScope } from '../scope';
import { readScopedJson, writeScopedJson } from '../storage';

/**
 * `local` keeps it by scope, so each scope has a list of its own under this name.
 */
const MEMORY = 'rivive.gpt.memory.v2';
/** Where an earlier version kept them, for the whole device. */
const LEGACY_MEMORY = 'rivive.gpt.memory';
/**
 * Facts of both origins count towards it, but only "auto" ones give way. With more "manual" ones
 * than this, the list stays longer.
 */
export const MAX_MEMORY_FACTS = 300;

export type FactScope = 'user' | 'company';

export interface AssistantFact {
  id: string;
  scope: FactScope;
  category: string;
  /** In snake_case; "note" when there is none. */
  subject: string;
  value: string;
  /** The employee's own words for it. */
  source?: string;
  /** "manual" when the employee wrote it down themselves. */
  origin: 'auto' | 'manual';
  /**
   * Both times are compared as text when sorting, which gives the order in time as long as they
   * are ISO strings in the same form.
   */
  createdAt: string;
  updatedAt: string;
  /**
   * Set on recall. Until then trimming goes by `updatedAt`.
   */
  lastUsedAt?: string;
  /**
   * Rises by one with each recall that picks the fact, and decides first what is forgotten.
   */
  useCount: number;
}

/**
 * The order here is the order of the headings the model reads. A fact whose category is not in the
 * list of its scope does not appear there at all.
 */
const USER_MEMORY_CATEGORIES: readonly string[] = [
  'identity',
  'role',
  'work_style',
  'preference',
  'project',
  'goal',
  'skill',
  'relationship',
  'other',
];
const COMPANY_MEMORY_CATEGORIES: readonly string[] = [
  'company_profile',
  'product',
  'team',
  'process',
  'terminology',
  'tooling',
  'other',
];
export const memoryCategories = (scope: FactScope): readonly string[] =>
  scope === 'user' ? USER_MEMORY_CATEGORIES : COMPANY_MEMORY_CATEGORIES;

/**
 * Serves both scopes. A new category needs its title here, or its heading would read "undefined".
 */
export const MEMORY_CATEGORY_TITLES: Record<string, string> = {
  identity: 'Identity',
  role: 'Role',
  work_style: 'How they work',
  preference: 'Preferences',
  project: 'Projects',
  goal: 'Goals',
  skill: 'Skills & tools',
  relationship: 'People',
  company_profile: 'Company',
  product: 'Products',
  team: 'Team',
  process: 'Processes',
  terminology: 'Terminology',
  tooling: 'Tools & stack',
  other: 'Other',
};

type Place = Pick<AssistantFact, 'scope' | 'category'>;
/**
 * Kinds that are not listed end up as "other" of the user.
 */
const LEGACY_KINDS: Record<string, Place> = {
  identity: { scope: 'user', category: 'identity' },
  location: { scope: 'user', category: 'identity' },
  employer: { scope: 'company', category: 'company_profile' },
  project: { scope: 'user', category: 'project' },
  preference: { scope: 'user', category: 'preference' },
  relationship: { scope: 'user', category: 'relationship' },
  goal: { scope: 'user', category: 'goal' },
  tool: { scope: 'user', category: 'skill' },
};

/**
 * The answer says whether it was kept, and the migration relies on that before it removes the old
 * facts.
 */
export const saveMemoryFacts = (facts: readonly AssistantFact[], scope = assistantScope()): boolean =>
  writeScopedJson(MEMORY, { facts }, scope);

/**
 * Spread first, so that whatever the old fact has wins and only gaps are filled. A fact with
 * nothing but an id gets the subject "note" and an empty value.
 */
const UNUSED = { subject: 'note', value: '', createdAt: '', updatedAt: '', useCount: 0 };

/** Moves what an earlier version kept. It goes there only once it is kept here. */
function migrateLegacyMemory(scope: string): AssistantFact[] {
  const legacy = local.getJson<{ facts?: (AssistantFact & { kind?: string })[] }>(LEGACY_MEMORY);
  if (!legacy) return [];
  const known = Array.isArray(legacy.facts) ? legacy.facts : [];
  const facts = known.map(({ kind = '', ...fact }): AssistantFact => {
    const place = LEGACY_KINDS[kind] ?? { scope: 'user', category: 'other' };
    return { ...UNUSED, ...fact, ...place, origin: 'auto' };
  });
  // The first scope that loads without facts of its own takes them over. If saving fails they are
  // still returned, and the next load tries again.
  if (facts.length === 0 || saveMemoryFacts(facts, scope)) local.remove(LEGACY_MEMORY);
  return facts;
}

export function loadMemoryFacts(scope = assistantScope()): AssistantFact[] {
  // Null means that nothing was ever kept here. An emptied list is not null, so it does not set
  // off the migration.
  const stored = readScopedJson<{ facts?: AssistantFact[] } | null>(MEMORY, null, scope);
  if (!stored) return migrateLegacyMemory(scope);
  return Array.isArray(stored.facts) ? stored.facts : [];
}

export const latestFirst = (facts: readonly AssistantFact[]): AssistantFact[] =>
  facts.toSorted((a, b) => b.updatedAt.localeCompare(a.updatedAt));

export const listMemoryFactsNewestFirst = (scope = assistantScope()): AssistantFact[] =>
  latestFirst(loadMemoryFacts(scope));

/** The least used are forgotten first, what the employee wrote down never. */
export function trimMemoryFacts(facts: readonly AssistantFact[]): AssistantFact[] {
  const lastUse = ({ lastUsedAt, updatedAt }: AssistantFact) => lastUsedAt ?? updatedAt;
  // With 301 facts the one with the lowest use count goes, and among equals the one whose last use
  // is oldest. Filtering first makes a new array, so the sort leaves the caller's order alone.
  const spare = facts
    .filter(({ origin }) => origin === 'auto')
    .sort((a, b) => a.useCount - b.useCount || lastUse(a).localeCompare(lastUse(b)))
    .slice(0, Math.max(0, facts.length - MAX_MEMORY_FACTS));
  // Compared by identity, which holds because `spare` has the very same objects. The order of the
  // rest is kept.
  return facts.filter((fact) => !spare.includes(fact));
}
