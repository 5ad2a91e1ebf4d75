/** What the assistant did or proposed, and what the employee thought of its answers. */
import { assistantLogChanged } from './logs';
import { assistantScope } from './scope';
import { readScopedJson, writeScopedJson } from './storage';

const ACTIONS = 'rivive.gpt.actions.v1';
const FEEDBACK = 'rivive.gpt.feedback.v1';
const MOST_ACTIONS = 300;
const MOST_VOTES = 200;

/**
 * One tool call of the assistant. The same entry is written again as its status moves on, found by
 * its id.
 */
export interface ActionLogEntry {
  /** Of the tool call. */
  id: string;
  tool: string;
  preview: string;
  status: 'blocked' | 'approved' | 'denied' | 'done' | 'error' | 'undone';
  result?: string;
  source: 'gpt' | 'team-chat' | 'task-chat';
  /** Who tagged the assistant in a chat. */
  requestedBy?: string;
  /** When it was first written. */
  at: string;
}

export interface FeedbackEntry {
  messageId: string;
  vote: 'up' | 'down';
  question: string;
  answer: string;
  at: string;
}

/**
 * Changes to both lists go through here, so that assistantLogChanged is called after each write
 * and whoever reads then finds the new list.
 */
function write(base: string, list: unknown[], scope?: string): void {
  writeScopedJson(base, list, scope);
  assistantLogChanged();
}

export const listAssistantActions = (scope = assistantScope()): ActionLogEntry[] =>
  readScopedJson<ActionLogEntry[]>(ACTIONS, [], scope);

/** Adds an entry, or what is new of one that is there. */
export function recordAssistantAction(
  entry: Omit<ActionLogEntry, 'at'> & { at?: string },
  scope = assistantScope(),
): void {
  const list = listAssistantActions(scope);
  const before = list.find(({ id }) => id === entry.id);
  // The first time stays, however often the entry is updated.
  const at = before?.at ?? entry.at ?? new Date().toISOString();
  // A field that the new entry leaves out keeps its old value, but one passed as undefined
  // overwrites it.
  const now = { ...before, ...entry, at };
  // An update keeps its place in the list, so the order is that of the first writing.
  const all = before ? list.map((one) => (one === before ? now : one)) : [...list, now];
  // Cuts from the front: a 301st entry pushes out the one that was added first.
  write(ACTIONS, all.slice(-MOST_ACTIONS), scope);
}

export function markAssistantActionUndone(id: string, text = ''): void {
  const list = listAssistantActions();
  // An unknown id returns before the write, so nobody is told of a change that did not happen.
  if (!list.some((entry) => entry.id === id)) return;
  // Without a text the earlier result stays.
  write(
    ACTIONS,
    list.map((entry) =>
      entry.id === id ? { ...entry, status: 'undone', result: text || entry.result } : entry,
    ),
  );
}

export const clearAssistantActions = (): void => write(ACTIONS, []);

export const listAnswerFeedback = (): FeedbackEntry[] => readScopedJson<FeedbackEntry[]>(FEEDBACK, []);

export function recordAnswerFeedback({ messageId, vote, question, answer }: Omit<FeedbackEntry, 'at'>): void {
  // A second vote on the same message replaces the first and moves to the end, so each message
  // counts once.
  const others = listAnswerFeedback().filter((entry) => entry.messageId !== messageId);
  // Cut before storing, so that 200 votes with long answers stay small.
  const entry = { messageId, vote, question: question.slice(0, 300), answer: answer.slice(0, 600) };
  write(FEEDBACK, [...others, { ...entry, at: new Date().toISOString() }].slice(-MOST_VOTES));
}
