/** Puts together what the model reads before it answers a message. */
import { formatInZone, getActiveTimezone } from '../../../core/time';
import { ASSISTANT_LIMITS, MODE_INSTRUCTIONS } from '../config';
import type { Intent } from '../context/names';
import { PAST_CHAT_PATTERN, type PastChatExcerpt, recallPastChats } from '../context/past-chats';
import { buildWorkspaceContext } from '../context/workspace';
import { buildMemoryBlock, recallMemoryFacts } from '../memory';
import type { ModelMessage } from '../model';
import { currentScope, getCurrentUserIdentity } from '../scope';
import { readAssistantSettings } from '../settings';
import type { AssistantAttachment, ResponseMode } from '../types';
import {
  attachmentTokenEstimate,
  buildUserContent,
  estimateTokens,
  type HistoryMessage,
  historyTokenEstimate,
  trimHistory,
} from './content';
import { buildProfileLines, buildSessionBlock } from './session';
import SYSTEM_PROMPT from './system.md?raw';

export { estimateTokens, type HistoryMessage } from './content';
export { scrubInternalIds } from './scrub';

/** So many of the last messages tell what a short one is about. */
const RECENT_MESSAGES = 6;

interface PromptOptions {
  /**
   * Under "auto" there are no instructions to add, so the prompt gets no message for it.
   */
  mode?: ResponseMode;
  /**
   * Those of the new message only. Earlier ones come with the history.
   */
  attachments?: readonly AssistantAttachment[];
  /** The open chat, which is not searched as an earlier one. */
  chatId?: string;
  /** What is known of the chat in which the assistant was tagged. */
  chatContext?: string;
  /**
   * Joined with the workspace's own signal, so either of them stops the building.
   */
  signal?: AbortSignal;
}

export interface BuiltPrompt {
  messages: ModelMessage[];
  /** An estimate of all of it. */
  inputTokens: number;
  /** So many of the oldest messages had no room. */
  droppedTurns: number;
  /**
   * Zero when the employee has turned memory off.
   */
  recalledFacts: number;
  intent: Intent;
  /** People, projects and tasks that the message names. */
  entityCount: number;
  pastChats: number;
}

/**
 * Gives an empty text when nothing was found, which keeps the heading out of the prompt as well.
 */
function formatPastChats(excerpts: readonly PastChatExcerpt[]): string {
  if (excerpts.length === 0) return '';
  const zone = getActiveTimezone();
  // A time that can't be parsed leaves out the day, not the excerpt.
  const dayOf = (time: string) =>
    Number.isNaN(Date.parse(time))
      ? ''
      : ` (${formatInZone(Date.parse(time), zone, { dateStyle: 'medium' })})`;
  return [
    "PAST CONVERSATIONS — excerpts from this user's earlier chats that match what they are referring to. They may be outdated; say so if it matters.",
    ...excerpts.map(({ title, updatedAt, excerpt }) => `From "${title}"${dayOf(updatedAt)}:\n${excerpt}`),
  ].join('\n\n');
}

/** It fails only when the workspace changes meanwhile, or the signal ends it. */
export async function buildPrompt(
  history: readonly HistoryMessage[],
  message: string,
  { mode = 'auto', attachments = [], chatId, chatContext = '', signal }: PromptOptions = {},
): Promise<BuiltPrompt> {
  // Taken before anything is awaited, so that settings, facts and chats are all read from the same
  // workspace.
  const workspace = currentScope(signal);
  const { name, companyName, employeeId } = getCurrentUserIdentity();
  const { customInstructions, memoryEnabled } = readAssistantSettings(workspace.scope);
  const session = buildSessionBlock({
    userName: name,
    companyName,
    employeeId,
    customInstructions,
    profileLines: buildProfileLines(),
  });
  // Not a mere lookup: each prompt built with memory on raises the use count of the facts it
  // recalls.
  const facts = memoryEnabled
    ? recallMemoryFacts(message, ASSISTANT_LIMITS.maxMemoryFactsInPrompt, workspace.scope)
    : [];
  const memory = buildMemoryBlock(facts);
  // Earlier chats count as memory too, and are searched only when the wording of the message
  // refers to them.
  const excerpts =
    memoryEnabled && PAST_CHAT_PATTERN.test(message)
      ? recallPastChats(message, chatId, 3, workspace.scope)
      : [];
  const pastChats = formatPastChats(excerpts);
  // Passed on apart from the message, so that a short one like "mark it as done" can be understood
  // from what was said before.
  const recent = history.slice(-RECENT_MESSAGES).map(({ content }) => content);
  const live = await buildWorkspaceContext(message, recent.join('\n'));
  // The workspace may have changed during the wait. Without this check, a prompt with the old
  // company's data would be handed back.
  workspace.signal.throwIfAborted();

  // These go in at full length. When room is short, only the history gives way.
  const fixed = [SYSTEM_PROMPT, session, memory, live.block, pastChats, chatContext, message];
  const fixedTokens =
    fixed.reduce((sum, text) => sum + estimateTokens(text), 0) + attachmentTokenEstimate(attachments, true);
  // Becomes negative when the fixed texts alone exceed the limit. trimHistory then drops the whole
  // history, and the prompt is built without it.
  const budget = ASSISTANT_LIMITS.maxInputTokens - ASSISTANT_LIMITS.maxOutputTokens - fixedTokens;
  const { kept, dropped } = trimHistory(history, budget);
  // One message for each text that isn't empty, so a block with nothing to say leaves no trace.
  const system = (...texts: string[]): ModelMessage[] =>
    texts.filter(Boolean).map((content) => ({ role: 'system', content }));
  // The order matters and is tested: standing instructions, session and memory first, then the
  // history, then what was gathered for this message, and the message itself last. Pictures and
  // PDFs in the history turn into notes here, because buildUserContent is called for them without
  // isCurrent. The token estimate covers the kept messages only.
  return {
    messages: [
      ...system(SYSTEM_PROMPT, session, memory),
      ...kept.map(
        ({ role, content, attachments: files }): ModelMessage => ({
          role,
          content: role === 'user' ? buildUserContent(content, files) : content,
        }),
      ),
      ...system(pastChats, chatContext, live.block, MODE_INSTRUCTIONS[mode]),
      { role: 'user', content: buildUserContent(message, attachments, true) },
    ],
    inputTokens: fixedTokens + historyTokenEstimate(kept),
    droppedTurns: dropped,
    recalledFacts: facts.length,
    intent: live.intent,
    entityCount: live.employees.length + live.projects.length + live.tasks.length,
    pastChats: excerpts.length,
  };
}
