/** What the assistant has answered in each chat, so that it understands "change it to Friday". */
import type { HistoryMessage } from '../core/prompt';
import { readScopedJson, writeScopedJson } from '../core/storage';
import { cut } from '../core/words';
import { formatToolTime } from '../tools/times';

export interface ChatAgentLogEntry {
  at: string;
  requester: string;
  request: string;
  answer: string;
  /** What was changed, as "create_task: Created ...", or declined. */
  actions: string[];
}

const LOG = 'rivive.gpt.chatagent.v1';
const CHAT_AGENT_LOG_LIMIT = 6;
const REQUEST_LENGTH = 300;
const ANSWER_LENGTH = 400;

const read = (scope: string): Record<string, ChatAgentLogEntry[]> => readScopedJson(LOG, {}, scope);

export const readChatAgentLog = (chat: string, scope: string): ChatAgentLogEntry[] => read(scope)[chat] ?? [];

export function appendChatAgentLog(chat: string, entry: ChatAgentLogEntry, scope: string): void {
  const kept = { ...entry, request: cut(entry.request, REQUEST_LENGTH) };
  const entries = [...readChatAgentLog(chat, scope), kept].slice(-CHAT_AGENT_LOG_LIMIT);
  writeScopedJson(LOG, { ...read(scope), [chat]: entries }, scope);
}

/** What was said since something was last changed or declined: a question of the assistant may still be open. */
export const openExchange = (entries: readonly ChatAgentLogEntry[]): HistoryMessage[] =>
  entries
    .slice(entries.findLastIndex(({ actions }) => actions.length > 0) + 1)
    .flatMap(({ request, answer }) => [
      { role: 'user', content: request },
      { role: 'assistant', content: answer },
    ]);

export function buildEarlierRepliesBlock(entries: readonly ChatAgentLogEntry[]): string {
  if (entries.length === 0) return '';
  const lines = entries.flatMap(({ at, requester, request, answer, actions }) => [
    `  - ${formatToolTime(at)} — ${requester} asked: "${request}"`,
    `    You answered: ${cut(answer, ANSWER_LENGTH)}`,
    ...(actions.length > 0 ? [`    Actions taken: ${actions.join('; ')}`] : []),
  ]);
  return [
    'YOUR EARLIER REPLIES in this conversation (most recent last) — use them to understand follow-ups like "also…", "change it to…" and "that task":',
    ...lines,
  ].join('\n');
}
