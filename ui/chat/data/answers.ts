/** Answers of the server, each taken over into the chat that it was asked for, whichever is open by then. */
import { type Chat, type ChatId, type ChatState, chatIn, chatKey, inChat } from './state/chats';
import { copiesFound } from './state/pages';
import { applyChange, chatStore, me, mergeResponse } from './store';
import { completeThreads } from './thread-details';

export const chatNow = (id: ChatId): Chat => chatIn(chatStore.getState(), chatKey(id));

export const setChat = (id: ChatId, fields: Partial<Chat>): void =>
  chatStore.setState((state) => inChat(state, id, (chat) => ({ ...chat, ...fields })), true);

/**
 * Takes only this chat out of `now` and leaves the other chats as they were in `before`.
 */
const partOf =
  (id: ChatId) =>
  (now: ChatState, before: ChatState): ChatState =>
    inChat(before, id, () => chatIn(now, chatKey(id)));

/**
 * A request that fails rejects here too, and none of the steps after the merge are run.
 */
export async function take<Data>(
  id: ChatId,
  request: Promise<Data>,
  merge: (chat: Chat, data: Data) => Chat,
): Promise<Data> {
  const data = await mergeResponse(
    request,
    (state, answer) => inChat(state, id, (chat) => merge(chat, answer)),
    partOf(id),
  );
  // Read after the merge, so it holds the rows that the answer brought.
  const { timeline } = chatNow(id);
  applyChange(copiesFound(id, timeline, me()));
  // A chat that is itself a thread is left out.
  if (!id.threadOf) completeThreads(id, timeline);
  return data;
}
