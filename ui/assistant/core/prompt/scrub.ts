const KINDS = 'task|message|msg|employee|project|channel|person|event|meeting';
const ID = `(?:(?:${KINDS}|user|label|trash) )?id ?[:#]? ?\\d+`;
/** Finished or still being written. */
export const CODE = '```[\\s\\S]*?(?:```|$)|`[^`\\n]+`';
/** Of code and addresses nothing may change. */
const UNTOUCHED = `${CODE}|https?://\\S+`;
/** Blanks go with what follows them, but not those that indent a line. */
const BEFORE = '(?:(?<=\\S)[ \\t]+)?';

const STEPS: readonly [pattern: string, replacement: string][] = [
  [`${BEFORE}[([](?:internal )?(?:${ID}(?:, (?:${ID}|project \\d+))*|reminder id [\\w-]+)[)\\]]`, ''],
  [`${BEFORE}\\((?:${KINDS}) #?\\d+\\)`, ''],
  [`(?:(?<=\\S)[ \\t]*,?[ \\t]*)?\\b(?:${KINDS})[ _-]id ?[:#=]? ?\\d+`, ''],
  // "The timer on task 9014" is still told without it; "on task" alone is no English.
  [`${BEFORE}\\b(?:for|of|on) task #?\\d{3,}\\b`, ''],
  ['\\b(message|task|employee) #?\\d{3,}\\b', '$1'],
  // "Project 2027" is named after a year.
  ['\\b(project|channel|meeting|event) (?!(?:19|20)\\d\\d\\b)#?\\d{3,}\\b', '$1'],
  // Two blanks at the end of a line break it.
  ['(?<=\\S)[ \\t]{2,}(?=\\S)', ' '],
];
const patterns = STEPS.map(
  ([pattern, replacement]) => [new RegExp(`(?<kept>${UNTOUCHED})|${pattern}`, 'gi'), replacement] as const,
);

/** Takes the ids out of a reply that only the model may know. */
export const scrubInternalIds = (text: string): string =>
  patterns.reduce(
    (rest, [pattern, replacement]) =>
      rest.replace(pattern, (match, kept: string | undefined, word: unknown) =>
        kept ? match : replacement.replace('$1', String(word)),
      ),
    text,
  );
