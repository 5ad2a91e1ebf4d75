/** The answers that are being written in chats: one in each. */
import { type ChatId, chatKey, getCachedGroupName, partnerIn, showChatCard } from '../../chat';
import { getSessionEmployee } from '../../core/session';
import { isServerMode } from '../backend/client';
import { Decisions } from '../core/decisions';
import { describeAssistantError } from '../core/describe-error';
import { scrubInternalIds } from '../core/prompt';
import { readAssistantSettings } from '../core/settings';
import { currentStay } from '../core/stay';
import { type GrowingReply, NO_REPLY, replyAfter } from '../screen/steps';
import { loadAssistantEntities } from '../tools/entities';
import type { ChatAgentTarget } from './brief';
import { ChatAgentRunCard } from './ChatAgentRunCard';
import { NotPosted, runChatAgent } from './run';

export interface ChatAgentRun extends GrowingReply {
  status: 'reading' | 'thinking' | 'posting' | 'posted' | 'not-posted' | 'failed';
  startedAt: number;
  /** Milliseconds until the first words. */
  thoughtMs?: number;
  error?: string;
}

/** So long the employee sees that the answer is there. */
const POSTED_MS = 5000;

const running = new Map<string, AbortController>();

async function targetOf(chat: ChatId, own: number): Promise<ChatAgentTarget | undefined> {
  const { groupId, conversationId = '', taskId, threadOf } = chat;
  const threadParentId = Number(threadOf) || undefined;
  const { employees, tasks } = await loadAssistantEntities().catch(() => ({ employees: [], tasks: [] }));
  if (taskId) {
    const name = tasks.find(({ id }) => id === taskId)?.title;
    return { kind: 'task', id: taskId, name, threadParentId };
  }
  if (groupId) return { kind: 'group', id: groupId, name: getCachedGroupName(groupId), threadParentId };
  const partner = Number(partnerIn(conversationId, own));
  const name = employees.find(({ id }) => id === partner)?.name;
  return partner ? { kind: 'dm', id: partner, name, threadParentId } : undefined;
}

/** Answers a message in which the assistant was tagged. Another one in the same chat takes its place. */
export async function answerInChat(chat: ChatId, messageId: number, text: string): Promise<void> {
  const stopping = new AbortController();
  const stay = currentStay(stopping.signal);
  const { id, name = 'a teammate' } = getSessionEmployee() ?? {};
  if (!id || !readAssistantSettings().chatAgent || !(await isServerMode())) return;
  const target = await targetOf(chat, Number(id));
  if (!target || stay.signal.aborted) return;

  const key = chatKey(chat);
  running.get(key)?.abort();
  running.set(key, stopping);
  const decisions = new Decisions();
  const close = () => {
    stopping.abort();
    if (running.get(key) !== stopping) return;
    running.delete(key);
    showChatCard(chat, null);
  };

  let run: ChatAgentRun = { ...NO_REPLY, status: 'reading', startedAt: Date.now() };
  const change = (changes: Partial<ChatAgentRun>) => {
    run = { ...run, ...changes };
    if (running.get(key) !== stopping || stay.signal.aborted) return;
    showChatCard(chat, <ChatAgentRunCard run={run} onDecision={decisions.decide} onClose={close} />);
  };
  change({});
  try {
    await runChatAgent({
      target,
      messageId,
      text,
      requester: { id: Number(id), name },
      stay,
      onEvent: (event) => {
        if (event.type === 'status') return change({ status: event.status });
        const grown = replyAfter(run, event);
        const isFirstText = event.type === 'text' && run.thoughtMs === undefined;
        change({
          ...grown,
          status: 'thinking',
          text: scrubInternalIds(grown.text),
          ...(isFirstText && { thoughtMs: Date.now() - run.startedAt }),
        });
      },
      requestApproval: (step) => decisions.waitFor(step.id, stay.signal),
    });
    change({ status: 'posted' });
    // A document can be downloaded only here.
    if (!run.steps.some(({ document }) => document)) setTimeout(close, POSTED_MS);
  } catch (error) {
    if (stay.signal.aborted) close();
    else if (error instanceof NotPosted)
      change({ status: 'not-posted', text: error.reply, error: error.message });
    else change({ status: 'failed', error: describeAssistantError(error) });
  }
}
