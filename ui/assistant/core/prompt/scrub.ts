import { forgetOnWorkspaceChange } from '../../../core/data/workspace';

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

const numbersIn = (text: string): string[] => text.match(/\d+/g) ?? [];

function scrubbed(text: string, own: string): string {
  /** "Meeting 101 is full" is no secret to whoever has written it. */
  const isOwn = (match: string): boolean => {
    const numbers = numbersIn(match);
    return numbers.length > 0 && numbers.every((number) => numbersIn(own).includes(number));
  };
  return patterns.reduce(
    (rest, [pattern, replacement]) =>
      rest.replace(pattern, (match, kept: string | undefined, word: unknown) =>
        kept || isOwn(match) ? match : replacement.replace('$1', String(word)),
      ),
    text,
  );
}

const NOTHING = { raw: '', clean: '', own: '' };
/** The whole blocks of the text that was asked for last: a reply grows at its end, and is read at every word. */
let done = NOTHING;
forgetOnWorkspaceChange(() => {
  done = NOTHING;
});

/** Takes the ids out of a reply that only the model may know. `own` is what the employee has written. */
export function scrubInternalIds(text: string, own = ''): string {
  if (!text.startsWith(done.raw) || own !== done.own) done = { ...NOTHING, own };
  const blocks = text.slice(done.raw.length, text.lastIndexOf('\n\n') + 1);
  const isInCode = blocks.split('```').length % 2 === 0;
  if (blocks && !isInCode) done = { raw: done.raw + blocks, clean: done.clean + scrubbed(blocks, own), own };
  return done.clean + scrubbed(text.slice(done.raw.length), own);
}
