/** What the model is told when an answer cannot stand. */
import type { ModelAnswer } from '../model';
import {
  ACTION_REQUEST_PATTERN,
  APPROVAL_ASK_PATTERN,
  DOCUMENT_REQUEST_PATTERN,
  findRequestedActions,
  hasToolArgumentsText,
  WORK_DATA_PATTERN,
} from '../reply-checks';
import { requestsIn } from '../requests-in';
import { normalizeQuotes } from '../words';

/** How far a turn has come. */
export interface TurnProgress {
  message: string;
  /**
   * What the employee wrote, apart from what others wrote in the message. The corrections that
   * press for an action read this one, so a request quoted from somebody else does not set them
   * off.
   */
  ownWords: string;
  /** The assistant was tagged, and has the conversation before it. */
  hasChatContext: boolean;
  /**
   * At 0 an answer about the work has looked at nothing; above 0 an empty answer counts as
   * silence.
   */
  toolCalls: number;
  hasDocument: boolean;
  hasAskedApproval: boolean;
  /**
   * Set by ToolCalls when an action was not asked for or the preflight objected. The model was
   * then told to make no change, and the last correction must not tell it the opposite.
   */
  isBlocked: boolean;
  /** How often each of the corrections below was made. */
  made: Record<string, number>;
}

/**
 * The entries are tried in the order of the list, and at most one is made for an answer.
 */
interface Correction {
  name: string;
  /** Corrections with one name share how often they may be made. */
  most: number;
  applies(progress: TurnProgress, answer: ModelAnswer): boolean;
  text(progress: TurnProgress): string;
  /** The model sees again what it said. */
  keepsAnswer?: true;
}

/** Such a question may be answered from the conversation. */
const ABOUT_CONVERSATION = /\b(?:messages?|conversation|chat|thread|discuss\w*|said|above|here|this)\b/i;

/**
 * The order is the precedence. An empty answer after a tool call is first met with "silence"; once
 * that is used up, a correction further down can have its turn.
 */
const CORRECTIONS: readonly Correction[] = [
  {
    name: 'silence',
    most: 1,
    // An answer with malformed calls is often empty as well, so it is left to the correction that
    // names the real trouble.
    applies: ({ toolCalls }, { text, malformed }) => toolCalls > 0 && malformed.length === 0 && !text.trim(),
    text: () =>
      'You have not answered yet. Reply to the user now, in words, from the tool results above. Call no tool again that has been run.',
  },
  {
    name: 'work data',
    most: 1,
    // With the conversation at hand, a message that has a word such as "thread" or "this" may be
    // answered without a tool; without it, the same message is corrected.
    applies: ({ message, toolCalls, hasChatContext }) =>
      toolCalls === 0 &&
      WORK_DATA_PATTERN.test(message) &&
      !(hasChatContext && ABOUT_CONVERSATION.test(message)),
    text: () =>
      "You answered without calling any tools, so that answer was not based on the user's real data and has been discarded. Call the relevant read tools now (in parallel), then answer only from their results.",
  },
  {
    name: 'document',
    most: 1,
    // Once a card was shown the document is no longer pressed for, and malformed calls get their
    // own correction first.
    applies: ({ message, hasDocument, hasAskedApproval }, { malformed }) =>
      !hasDocument &&
      !hasAskedApproval &&
      malformed.length === 0 &&
      DOCUMENT_REQUEST_PATTERN.test(requestsIn(message)),
    text: () =>
      'The user asked for a document file and none was made — nothing is ready to download. Call create_document now with the full content in markdown (use the facts from the tool results above; call read tools first only if you have none). Then reply in one or two sentences.',
  },
  {
    name: 'arguments as text',
    most: 1,
    keepsAnswer: true,
    // The message is passed along because JSON may be what the question is about: a reply that
    // repairs the JSON of the user has to stand.
    applies: ({ message }, { text }) => hasToolArgumentsText(text, message),
    text: () =>
      'You wrote tool arguments as plain text instead of calling the tool, so NOTHING was done. Call the tool now using the function-calling interface (not text). Never write JSON in your reply.',
  },
  {
    name: 'malformed',
    most: 1,
    applies: (_, { malformed }) => malformed.length > 0,
    text: () =>
      'Your last tool call had malformed arguments and was not run. Call the tool again with valid JSON arguments that match its schema.',
  },
  {
    name: 'action',
    most: 2,
    keepsAnswer: true,
    // The model asks for consent in words although no card has come up. The quotes are made
    // uniform first, so that curly apostrophes do not keep the pattern from matching.
    applies: ({ ownWords, hasAskedApproval }, { text }) =>
      !hasAskedApproval &&
      ACTION_REQUEST_PATTERN.test(requestsIn(ownWords)) &&
      APPROVAL_ASK_PATTERN.test(normalizeQuotes(text)),
    // Read before the count is raised, so it is empty the first time and 1 the second. Both
    // entries named "action" share it, so the firmer words may also follow the other entry's
    // correction.
    text: ({ made }) =>
      made.action
        ? 'Do not ask for confirmation in text — the user already asked for this, and the app will show them an Approve / Deny card. Call the action tool NOW with the details you have.'
        : 'You asked the user to approve in text, but you did not call the action tool, so nothing was shown to approve. Call the action tool now (look up any ids you still need first). The app shows the approval card itself.',
  },
  {
    name: 'action',
    most: 2,
    keepsAnswer: true,
    // Does not look at the answer at all: an action was asked for, no card was shown and nothing
    // blocked it, so whatever was said is not enough.
    applies: ({ ownWords, hasAskedApproval, isBlocked }) =>
      !hasAskedApproval && !isBlocked && findRequestedActions(ownWords).length > 0,
    text({ ownWords }) {
      // Cannot be empty here, as applies has just found something in the same words.
      const actions = findRequestedActions(ownWords);
      const what = actions.map((action) => action.what).join(' and ');
      // Two actions that name the same tool leave it once in the sentence.
      const tools = [...new Set(actions.flatMap((action) => action.tools))].join(' or ');
      return `The user also asked you to ${what}, and you haven't called the tool, so nothing was prepared. Call ${tools}, each once, now (look up any ids you still need first). The app shows the user an Approve / Deny card with the exact message — never ask "Proceed?" in text. Put any summary or answer they asked for in your final reply after the tool result.`;
    },
  },
];

/** For an answer without calls in a turn that has tools. It counts what it answers. */
export function correct(
  progress: TurnProgress,
  answer: ModelAnswer,
): { text: string; keepsAnswer: boolean } | undefined {
  // The limit is checked before applies. With a shared limit of 2, two corrections named "action"
  // in any mix use up both entries.
  const correction = CORRECTIONS.find(
    ({ name, most, applies }) => (progress.made[name] ?? 0) < most && applies(progress, answer),
  );
  if (!correction) return undefined;
  const text = correction.text(progress);
  // Counted on the progress and not in this module, so the limits hold for one turn and begin anew
  // with the next.
  progress.made[correction.name] = (progress.made[correction.name] ?? 0) + 1;
  return { text, keepsAnswer: correction.keepsAnswer ?? false };
}
