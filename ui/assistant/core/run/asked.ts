/** Finds out what the employee asks for in a turn, by their own words alone. */
import { ACTION_TOOLS } from '../../tools/catalogue';
import { CONFIRMATION_PATTERN } from '../../tools/gates';
import type { HistoryMessage } from '../prompt';
import { normalizeQuotes, oneLine, words } from '../words';

export interface Asked {
  /** The message, after the request that it completes. */
  request: string;
  /** The question of the assistant that it answers. */
  question?: string;
}

/** What others have said or written asks nothing of the employee. */
const QUOTED = /```[\s\S]*?(?:```|$)|^>.*$|"[^"\n]*"/gm;
/** Finds these at the beginning, whatever sighs come before them. */
const begins = (alternatives: string, followed = ''): RegExp =>
  new RegExp(
    `^\\W*(?:(?:actually|and|also|now|oh|sorry|then|well)\\W+)*(?:${alternatives})\\b${followed}`,
    'i',
  );
const IT = '(?:it|that|this|them|these|those)\\b';

const DECLINES: readonly RegExp[] = [
  /^[^\p{L}]*(?:non|nein|nö|não|nee|لا|كلا)(?!\p{L})/iu,
  // "No project" is an answer like any other.
  begins('no', '(?! (?:project|labels?|deadline|due date|description|priority)\\b)'),
  begins("nope|nah|nahi|none|neither|nothing|not|don't|do not|never ?mind"),
  // "Cancel the old order" may be the name of a task.
  begins('forget|leave|stop|cancel|drop|wait', `(?: about)?(?: ${IT}|,|\\W*$)`),
];
const ASKS: readonly RegExp[] = [
  /\?\W*$/,
  begins(
    'what|when|where|which|who|whose|why|how|is|are|was|were|do|does|did|have|has|am|can|could|would|will',
  ),
];
/** "Put it into Gauge firmware" and "Add it there" go on with what was asked for before. */
const BEGINS_ANEW = begins(
  [
    'add|archive|assign|book|cancel|change|check|clock|create|delete|draft|edit|explain|find|forward|give|help',
    'invite|list|look|make|mark|message|move|open|pin|post|prepare|read|remind|remove|rename|reply|restore',
    'schedule|search|send|set|share|show|start|stop|summari[sz]e|take|tell|track|translate|turn|update|wrap|write',
  ].join('|'),
  `(?! ${IT})`,
);

const isAny = (patterns: readonly RegExp[], text: string): boolean =>
  patterns.some((pattern) => pattern.test(text));
const plain = (text: string): string => oneLine(text.replace(/[^\p{L}\p{M}\p{N}]+/gu, ' ')).toLowerCase();

/** What the assistant itself asks in a reply. */
const questionsIn = (reply: string): string =>
  normalizeQuotes(reply)
    .replace(QUOTED, '')
    .match(/[^.?!\n]+\?(?!\w)/g)
    ?.join('') ?? '';

function answers(reply: string, message: string): boolean {
  const questions = questionsIn(reply);
  const text = normalizeQuotes(message);
  if (!questions || isAny(DECLINES, text)) return false;
  // What it proposed may read like a request: "Update the manual" is a task.
  if (` ${plain(reply)} `.includes(` ${plain(text)} `)) return true;
  return !isAny(ASKS, text) && (words('what').test(questions) || !BEGINS_ANEW.test(text));
}

/**
 * Anyone who asks for a task and is asked for its project answers with a name alone. Such an answer continues the request, unless
 * something was done or declined meanwhile.
 */
export function askedFor(history: readonly HistoryMessage[], message: string): Asked {
  const [before, reply] = history.slice(-2);
  const isDecided = reply?.tools?.some(({ name, status }) => ACTION_TOOLS.has(name) && status !== 'error');
  const continues =
    before?.role === 'user' &&
    reply?.role === 'assistant' &&
    !isDecided &&
    // A "yes" agrees to whatever was proposed.
    !CONFIRMATION_PATTERN.test(message) &&
    answers(reply.content, message);
  if (!continues) return { request: message };
  const { request } = askedFor(history.slice(0, -2), before.ownWords ?? before.content);
  return { request: `${request}\n${message}`, question: reply.content };
}
