/*
 * Fetches the recent messages of the place where the assistant was tagged and returns them
 * flattened, the oldest first. A thread is read by its parent message whatever kind of chat it is
 * in; without a thread, a task chat has a reader of its own and other chats go through
 * fetchConversationMessages. What was read is then passed to rememberShown, of a thread just its
 * parent.
 */
import { chatService, taskChatService } from '../../chat';
import {
  type FlatChatMessage,
  fetchConversationMessages,
  normalizeAssistantChatMessages,
  rememberShown,
} from '../tools/messages';
import { forModel, reading } from '../tools/request';
import type { ChatAgentTarget } from './brief';

const CHAT_AGENT_READ_LIMIT = 20;

/** The latest replies. They come page by page with the oldest first. */
async function readReplies(thread: number | string, signal: AbortSignal): Promise<readonly unknown[]> {
  const read = (page: number) =>
    reading(chatService.getThreadReplies(thread, CHAT_AGENT_READ_LIMIT, page, forModel(signal)));
  const first = await read(1);
  const { lastPage: last = 1 } = first;
  // The last page may hold a single reply, so the one before it is read too. Promise.all keeps the
  // order of the pages, and with it the order of the replies.
  const pages = last > 1 ? await Promise.all([last - 1, last].map(read)) : [first];
  return pages.flatMap(({ items }) => items);
}

/** What began it stands first, however long it is. */
async function readThread(parentId: number, signal: AbortSignal): Promise<FlatChatMessage[]> {
  const { thread, parent, preview } = await reading(chatService.getMessageThread(parentId, forModel(signal)));
  // Where the replies fail to load or there are none, the preview that came with the thread takes
  // their place.
  const found = thread ? await readReplies(thread.id, signal).catch(() => []) : [];
  const replies = await normalizeAssistantChatMessages(found.length > 0 ? found : preview);
  const start = await normalizeAssistantChatMessages(parent ? [parent] : []);
  // The slice is -19, which leaves one of the 20 places for the parent.
  return [...start, ...replies.slice(1 - CHAT_AGENT_READ_LIMIT)];
}

async function readTaskChat(task: number, signal: AbortSignal): Promise<FlatChatMessage[]> {
  const { messages } = await reading(
    taskChatService.getTaskChatMessages(task, CHAT_AGENT_READ_LIMIT, 1, forModel(signal)),
  );
  return (await normalizeAssistantChatMessages(messages)).slice(-CHAT_AGENT_READ_LIMIT);
}

/** What was said last where the assistant was tagged, the oldest first. */
export async function readConversationForAgent(
  { kind, id, threadParentId }: ChatAgentTarget,
  signal: AbortSignal,
): Promise<FlatChatMessage[]> {
  if (kind === 'task' && !threadParentId) return readTaskChat(id, signal);
  // For a thread in a task chat this gives a personId that is not used, since readThread needs the
  // parent's id alone.
  const place = kind === 'group' ? { channelId: id } : { personId: id };
  const messages = await (threadParentId
    ? readThread(threadParentId, signal)
    : fetchConversationMessages(place, CHAT_AGENT_READ_LIMIT, signal));
  // What stands in a thread is answered there as a whole.
  rememberShown(threadParentId ? messages.filter((message) => message.id === threadParentId) : messages);
  return messages;
}
