/** The answers that are being written in chats. */
import type { ReactNode } from 'react';
import { type ChatId, chatKey, partnerIn, showChatCard } from '../../chat';
import { forgetOnWorkspaceChange } from '../../core/data/workspace';
import { getCachedGroupName } from '../../core/people';
import { getSessionEmployee } from '../../core/session';
import { accountIsKnown } from '../backend/sync';
import { Decisions } from '../core/decisions';
import { describeAssistantError } from '../core/describe-error';
import { scrubInternalIds } from '../core/prompt';
import { currentScope } from '../core/scope';
import { readAssistantSettings } from '../core/settings';
import { NO_REPLY, replyAfter } from '../screen/steps';
import { loadAssistantEntities } from '../tools/entities';
import type { ChatAgentTarget } from './brief';
import { ChatAgentRunCard } from './ChatAgentRunCard';
import { type ChatAgentRun, hasDocument, isOver, isWaiting } from './progress';
import { NotPosted, runChatAgent } from './run';

/** So long the employee sees that the answer is there. */
const POSTED_MS = 5000;

/** What a chat shows of one answer. */
interface Shown {
  card?: ReactNode;
  /** Nothing goes on without the employee. */
  isIdle: boolean;
  /**
   * Aborts the answer if it is still being written and takes its card away.
   */
  close(): void;
}

/**
 * By chat key. A Set keeps the order of insertion, so cards stand in the order in which the
 * messages were tagged.
 */
const shownIn = new Map<string, Set<Shown>>();
// The entries are dropped without being closed. A later close() then finds nothing to delete and
// draws nothing in the new workspace.
forgetOnWorkspaceChange(() => shownIn.clear());

function draw(chat: ChatId): void {
  const cards = [...(shownIn.get(chatKey(chat)) ?? [])].map(({ card }) => card);
  // Among replies it scrolls with them.
  const height = chat.threadOf ? '' : 'max-h-[50dvh]';
  showChatCard(chat, cards.length > 0 && <div className={`mb-2 flex flex-col gap-2 ${height}`}>{cards}</div>);
}

async function targetOf(chat: ChatId, own: number): Promise<ChatAgentTarget> {
  const { groupId, conversationId = '', taskId, threadOf } = chat;
  // A missing threadOf becomes NaN, and both NaN and 0 end up as undefined, which means that there
  // is no thread.
  const threadParentId = Number(threadOf) || undefined;
  // The lists serve just to find a name, so the answer goes on without one if they fail to load.
  const { employees, tasks } = await loadAssistantEntities().catch(() => ({ employees: [], tasks: [] }));
  if (taskId) {
    const name = tasks.find(({ id }) => id === taskId)?.title;
    return { kind: 'task', id: taskId, name, threadParentId };
  }
  if (groupId) return { kind: 'group', id: groupId, name: getCachedGroupName(groupId), threadParentId };
  const partner = Number(partnerIn(conversationId, own));
  const name = employees.find(({ id }) => id === partner)?.name;
  return { kind: 'dm', id: partner, name, threadParentId };
}

/**
 * Answers a message in which the assistant was tagged. Of earlier ones in the same chat those go on that are being
 * answered; one that has ended, or asks whether it may do something, makes way.
 */
export async function answerInChat(chat: ChatId, messageId: number, text: string): Promise<void> {
  const stopping = new AbortController();
  // Taken before the first await, so the whole run keeps to the workspace in which the message was
  // tagged, even if the employee moves to another.
  const workspace = currentScope(stopping.signal);
  const { id, name = 'a teammate' } = getSessionEmployee() ?? {};
  if (!id || !readAssistantSettings().chatAgent) return;

  const key = chatKey(chat);
  const others = shownIn.get(key) ?? new Set();
  // Closing deletes from the very set that is being walked, which a JavaScript Set allows.
  for (const other of others) if (other.isIdle) other.close();
  const shown: Shown = {
    isIdle: false,
    close() {
      stopping.abort();
      // The delete succeeds once, so closing again is harmless. That happens when the timer fires
      // after the employee has closed the card, or when the abort ends up in the catch below.
      if (shownIn.get(key)?.delete(shown)) draw(chat);
    },
  };
  shownIn.set(key, others.add(shown));
  const decisions = new Decisions();

  let run: ChatAgentRun = { ...NO_REPLY, status: 'reading', startedAt: Date.now() };
  // Each change makes a new run object and draws all cards of the chat again. After an abort the
  // state is still updated, but nothing is drawn, so a late event cannot bring back a closed card.
  const change = (changes: Partial<ChatAgentRun>) => {
    run = { ...run, ...changes };
    if (workspace.signal.aborted) return;
    // Idle means that the next tag in this chat may close it. A finished answer with a document is
    // not idle, because closing the card would take the download away.
    shown.isIdle = isWaiting(run) || (isOver(run) && !hasDocument(run));
    // The key by message id lets React keep each card's state when one beside it goes.
    shown.card = (
      <ChatAgentRunCard
        key={messageId}
        run={run}
        place={chat.taskId ? 'chat' : 'thread'}
        isReply={Boolean(chat.threadOf)}
        onDecision={decisions.decide}
        onClose={shown.close}
      />
    );
    draw(chat);
  };
  // Draws the card at once, before anything is loaded.
  change({});
  try {
    // Has to come before the second look at the settings, which may have changed by the time this
    // resolves.
    await accountIsKnown();
    // It may be switched off on another device.
    if (!readAssistantSettings(workspace.scope).chatAgent) return shown.close();
    const target = await targetOf(chat, Number(id));
    // If the card was closed while the names were loading, this leads to the catch before a turn
    // is started.
    workspace.signal.throwIfAborted();
    await runChatAgent({
      target,
      messageId,
      text,
      requester: { id: Number(id), name },
      workspace,
      onEvent: (event) => {
        if (event.type === 'status') return change({ status: event.status });
        // Builds on the current run, so the steps and the text grow from event to event.
        const grown = replyAfter(run, event);
        // Set by the first text alone: started at 1000 and first words at 3500 gives 2500, and
        // later text leaves it so.
        const isFirstText = event.type === 'text' && run.thoughtMs === undefined;
        change({
          ...grown,
          status: 'thinking',
          text: scrubInternalIds(grown.text, text),
          ...(isFirstText && { thoughtMs: Date.now() - run.startedAt }),
        });
      },
      // The card's onDecision answers by the same step id. An abort while the question is open
      // counts as a refusal.
      requestApproval: (step) => decisions.waitFor(step.id, workspace.signal),
    });
    change({ status: 'posted' });
    // An answer with a document stays until the employee closes it.
    if (!hasDocument(run)) setTimeout(shown.close, POSTED_MS);
  } catch (error) {
    // Asked first, because an abort also arrives here as an error and must not be shown as a
    // failure.
    if (workspace.signal.aborted) shown.close();
    else if (error instanceof NotPosted)
      change({ status: 'not-posted', text: error.reply, error: error.message });
    else change({ status: 'failed', error: describeAssistantError(error) });
  }
}
