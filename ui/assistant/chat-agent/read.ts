import {
  type FlatChatMessage,
  fetchConversationMessages,
  normalizeAssistantChatMessages,
  rememberShown,
} from '../tools/messages';
import { apiPath, assistantGet } from '../tools/request';
import { firstArray, firstNumber } from '../tools/values';
import type { ChatAgentTarget } from './brief';

interface Row {
  [field: string]: Row | undefined;
}

const CHAT_AGENT_READ_LIMIT = 20;

async function readThread(parent: number, signal: AbortSignal): Promise<FlatChatMessage[]> {
  const path = `${apiPath`/employee/chat/messages/${parent}/thread`}?_=${Date.now()}`;
  const { data = {} } = await assistantGet<Row>(path, signal);
  const thread = data.thread ?? data;
  const start = data.parent_message ?? data.message ?? thread.parent_message ?? thread.message;
  const id = firstNumber(thread.id, data.thread_id);
  const answer = id
    ? await assistantGet<Row>(
        `${apiPath`/employee/chat/threads/${id}/replies`}?per_page=${CHAT_AGENT_READ_LIMIT}&_=${Date.now()}`,
        signal,
      ).catch((): Row => ({}))
    : {};
  const found = answer.data ?? {};
  const replies = firstArray(found.replies?.data, found.replies, found.data, found, data.reply_preview);
  const said = await normalizeAssistantChatMessages(start ? [start, ...replies] : replies);
  return said.slice(-CHAT_AGENT_READ_LIMIT);
}

async function readTaskChat(task: number, signal: AbortSignal): Promise<FlatChatMessage[]> {
  const path = apiPath`/employee/tasks/${task}/chat/messages`;
  const query = `?page=1&per_page=${CHAT_AGENT_READ_LIMIT}&_=${Date.now()}`;
  const { data } = await assistantGet<Row>(path + query, signal);
  const messages = firstArray(data?.messages?.data, data?.messages, data?.data, data);
  return (await normalizeAssistantChatMessages(messages)).slice(-CHAT_AGENT_READ_LIMIT);
}

/** What was said last where the assistant was tagged, the oldest first. */
export async function readConversationForAgent(
  { kind, id, threadParentId }: ChatAgentTarget,
  signal: AbortSignal,
): Promise<FlatChatMessage[]> {
  if (kind === 'task' && !threadParentId) return readTaskChat(id, signal);
  const place = kind === 'group' ? { channelId: id } : { personId: id };
  const messages = await (threadParentId
    ? readThread(threadParentId, signal)
    : fetchConversationMessages(place, CHAT_AGENT_READ_LIMIT, signal, true));
  // What stands in a thread is answered there as a whole.
  rememberShown(threadParentId ? messages.filter((message) => message.id === threadParentId) : messages);
  return messages;
}
