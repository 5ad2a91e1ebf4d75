/** What a message wants, and whom it may speak of. */
import { normalizeQuotes, words } from '../words';

export type Intent =
  'assign_task' | 'create_task' | 'change_status' | 'query_workload' | 'query_task' | 'none';

/** One of the first words, and later one of the second. */
const pair = (first: string, second: string) => new RegExp(`\\b(?:${first})\\b.*\\b(?:${second})\\b`, 'is');

/** The first that matches counts. */
const INTENT_PATTERNS: readonly [Exclude<Intent, 'none'>, RegExp[]][] = [
  ['assign_task', [words('assign|give|hand (?:it )?(?:over )?to|delegate'), pair('put', 'on')]],
  ['create_task', [pair('create|add|make|new|open', 'task|ticket|issue|bug|story')]],
  ['change_status', [pair('move|mark|set|change|update', 'status|progress|done|complete|todo|blocked')]],
  ['query_workload', [words('working on|workload|busy|assigned to|pending'), pair('what', 'doing|on')]],
  ['query_task', [pair('who is|who are|status of|show me|list|find', 'task|ticket|issue|bug|assigned')]],
];

/**
 * The order of the patterns decides where several match: "Add a task and assign it to Ali" fits
 * both of the first two and is `assign_task`.
 */
export const detectIntent = (message: string): Intent =>
  INTENT_PATTERNS.find(([, patterns]) => patterns.some((pattern) => pattern.test(message)))?.[0] ?? 'none';

/** Capitalised at the start of a sentence, and nobody's name. */
const COMMAND_WORDS = new Set(
  [
    'i the a an assign create add make new task tasks ticket please can you what who show me my give move mark set update',
    'change status project bug issue to for and is are working on pending all it this that in progress done hi hey hello',
    'thanks thank yes yeah okay sure cancel modify could would should how why when where which tell explain write help let',
    'good morning afternoon evening today tomorrow also but then now just maybe does did will remember forget note sorry',
    'great nice cool draft summarise summarize remind send message post reply check start stop pause resume schedule book',
    'meeting call find search list read pin forward export save turn put prepare generate build delete remove open word doc',
    'docs document pdf report markdown excel sheet file rivive team channel chat thread weekly daily monthly urgent monday',
    'tuesday wednesday thursday friday saturday sunday january february march april june july august september october',
    'november december next last week month year',
    // As in "There's".
    'there here he she someone everyone',
  ].flatMap((line) => line.split(' ')),
);
/**
 * The word is put in lower case before the lookup, so the set may hold lower-case words only.
 */
const isName = (word: string) => !COMMAND_WORDS.has(word.toLowerCase());

/**
 * A capital, then at least one small letter: "PDF" and "I" are left out. The lookbehind takes the
 * place of `\b`, which knows no letters beyond ASCII and would see a word's edge next to "ë".
 */
const CAPITALISED = '(?<!\\p{L})\\p{Lu}\\p{Ll}\\p{L}*';
/**
 * Takes one or two capitalised words. The words before them must be in lower case, so "Assign
 * Figma to Zelda" yields Zelda and not Figma.
 */
const AFTER_PREPOSITION = new RegExp(
  `\\b(?:to|for|with|assign(?:ed)?(?: to)?)\\s+(${CAPITALISED}(?:\\s+${CAPITALISED})?)`,
  'gu',
);
/**
 * Knows the straight apostrophe only, so the text has to go through `normalizeQuotes` first. It
 * also matches "What's", which `isName` then drops.
 */
const OWNER = new RegExp(`(${CAPITALISED})'s(?!\\p{L})`, 'gu');
const LONGER_WORD = new RegExp(CAPITALISED, 'gu');
/**
 * "Me" counts only after such a word: "assign it to me" does, "tell me" does not.
 */
const SELF = words('(?:to|for|add|assign to|assigned to|include) (?:me|myself)');

/**
 * Returns the first group of each match. A pattern passed here needs that group and the `g` flag,
 * without which `matchAll` throws.
 */
const found = (text: string, pattern: RegExp) => [...text.matchAll(pattern)].map(([, name = '']) => name);
const once = <Value>(values: Value[]): Value[] => [...new Set(values)];

/** Those who are surely meant as people. */
export function extractPersonNames(message: string): string[] {
  const text = normalizeQuotes(message);
  // Command words are dropped from within a name, so "Zoë Task" becomes "Zoë". Where both words
  // go, an empty string is left, which the last filter removes.
  const addressed = found(text, AFTER_PREPOSITION).map((name) => name.split(/\s+/).filter(isName).join(' '));
  return once([...addressed, ...found(text, OWNER).filter(isName)].filter(Boolean));
}

/** Whatever may be the name of a person or a project, and "me". */
export function extractNameCandidates(message: string): string[] {
  // Two letters are too few here, but "Al" in "give it to Al" still comes in through
  // `extractPersonNames`.
  const capitalised = (message.match(LONGER_WORD) ?? []).filter((word) => word.length > 2 && isName(word));
  return once([...extractPersonNames(message), ...capitalised, ...(SELF.test(message) ? ['me'] : [])]);
}
