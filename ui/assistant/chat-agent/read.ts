import { messagesPage } from '../../chat';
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

/** The latest replies. They come page by page with the oldest first. */
async function readReplies(thread: number, signal: AbortSignal): Promise<unknown[]> {
  const path = apiPath`/employee/chat/threads/${thread}/replies`;
  const read = async (page: number): Promise<Row> =>
    (await assistantGet<Row>(`${path}?page=${page}&per_page=${CHAT_AGENT_READ_LIMIT}`, signal)).data ?? {};
  const first = await read(1);
  const last = firstNumber(first.replies?.last_page) ?? 1;
  const pages = last > 1 ? await Promise.all([last - 1, last].map(read)) : [first];
  return pages.flatMap((page) => firstArray(page.replies?.data, page.replies, page.data, page));
}

/** What began it stands first, however long it is. */
async function readThread(parent: number, signal: AbortSignal): Promise<FlatChatMessage[]> {
  const path = apiPath`/employee/chat/messages/${parent}/thread`;
  const { data = {} } = await assistantGet<Row>(path, signal);
  const thread = data.thread ?? data;
  const start = data.parent_message ?? data.message ?? thread.parent_message ?? thread.message;
  const id = firstNumber(thread.id, data.thread_id);
  const found = id ? await readReplies(id, signal).catch(() => []) : [];
  const replies = found.length > 0 ? found : firstArray(data.reply_preview);
  const latest = (await normalizeAssistantChatMessages(replies)).slice(1 - CHAT_AGENT_READ_LIMIT);
  return [...(await normalizeAssistantChatMessages(start ? [start] : [])), ...latest];
}

async function readTaskChat(task: number, signal: AbortSignal): Promise<FlatChatMessage[]> {
  const path = apiPath`/employee/tasks/${task}/chat/messages`;
  const query = `?page=1&per_page=${CHAT_AGENT_READ_LIMIT}`;
  const { messages } = await assistantGet(path + query, signal, messagesPage);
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
    : fetchConversationMessages(place, CHAT_AGENT_READ_LIMIT, signal));
  // What stands in a thread is answered there as a whole.
  rememberShown(threadParentId ? messages.filter((message) => message.id === threadParentId) : messages);
  return messages;
}
