/** What an employee does to messages that the server has. It shows at once and is taken back where it is refused. */
import { alertDialog } from '../../core/controls';
import { beforeReplacing, reportApiError } from '../../core/request';
import { storageUploadService } from '../../core/uploads';
import { chatNow } from './answers';
import { reloadMessage } from './loading';
import { isOfDevice } from './records/file-names';
import { contentsOf } from './records/files';
import { type ChatMessage, isSystemMessage } from './records/message';
import { isSameId } from './records/sender';
import { messageRequests } from './requests/messages';
import { taskChatService } from './requests/task-chats';
import { threadRequests } from './requests/threads';
import type { ChatId } from './state/chats';
import { deleted, edited, messageChanged } from './state/messages';
import { dropped, entryOf } from './state/outbox';
import { reacted, unreacted } from './state/reactions';
import { numberOf } from './state/timeline';
import { applyChange, chatStore, me, self } from './store';

const { editThreadReply, deleteThreadReply, addThreadReplyReaction, removeThreadReplyReaction } =
  threadRequests;

interface Requests {
  edit(id: string, text: string): Promise<unknown>;
  remove(id: string): Promise<unknown>;
  react(id: string, emoji: string, customEmoji?: string | null): Promise<unknown>;
  unreact(id: string, emoji: string): Promise<unknown>;
}

const inChats: Requests = {
  edit: messageRequests.editMessage,
  remove: messageRequests.deleteMessage,
  react: (id, emoji, customEmoji) => messageRequests.addReaction(id, emoji, null, customEmoji),
  unreact: messageRequests.removeReaction,
};

const inThreads: Requests = {
  edit: editThreadReply,
  remove: deleteThreadReply,
  react: addThreadReplyReaction,
  unreact: removeThreadReplyReaction,
};

const ofTask = (task: number, chat: ChatId): Requests => ({
  edit: (id, text) => taskChatService.editMessage(task, id, text),
  async remove(id) {
    const pins = chatNow(chat).pinned ?? [];
    const isPinned = pins.some((pin) => pin.messageId === id && isSameId(me(), pin.pinnedById));
    if (isPinned) await taskChatService.unpinMessage(task, id);
    await taskChatService.deleteMessage(task, id);
  },
  react: (id, emoji, customEmoji) => taskChatService.addReaction(task, id, emoji, customEmoji),
  unreact: (id, emoji) => taskChatService.removeReaction(task, id, emoji),
});

/** Replies in threads and the chats of tasks have requests of their own. */
const requestsIn = (chat: ChatId): Requests =>
  (chat.threadOf && inThreads) || (chat.taskId && ofTask(chat.taskId, chat)) || inChats;

function messageNow(chat: ChatId, id: string): ChatMessage | undefined {
  const { timeline, around } = chatNow(chat);
  const item = [...(around?.timeline ?? []), ...timeline].find((one) => one.id === id);
  return item && !isSystemMessage(item) ? item : undefined;
}

type Words = Pick<ChatMessage, 'message' | 'is_edited'>;

/** The edits of a message that are under way, with what the server has of it so far. */
const edits = new Map<string, { accepted: Words; last: Promise<unknown> }>();

/**
 * Whether another device has changed a message unheard, as during a gap of the line: an edit replaces the whole text, and nobody
 * would learn of what went with it.
 */
async function isOvertaken(chat: ChatId, id: string, known: string, text: string): Promise<boolean> {
  await beforeReplacing(reloadMessage(chat, id));
  const now = messageNow(chat, id)?.message.trim();
  return now !== undefined && now !== known.trim() && now !== text.trim();
}

class Overtaken extends Error {}

/**
 * Sends the edits of one message in their order. The last one to be accepted stays. Returns whether this one was: whoever has
 * written it sees now what another device has made of the message.
 */
export async function editMessage(chat: ChatId, id: string, text: string): Promise<boolean> {
  const row = messageNow(chat, id);
  if (!numberOf(id) || !row) {
    console.warn('Cannot edit a message that the server does not have');
    return false;
  }
  const { message, is_edited } = row;
  const underWay = edits.get(id);
  const edit = underWay ?? { accepted: { message, is_edited }, last: Promise.resolve() };
  edits.set(id, edit);
  const show = () => applyChange(messageChanged(chat, id, edited(text)));
  show();
  const request = edit.last.then(async () => {
    if (!underWay && (await isOvertaken(chat, id, message, text))) throw new Overtaken();
    show();
    await requestsIn(chat).edit(id, text);
  });
  const failure = request.then(undefined, (error: unknown) => error);
  const settled = request.then(
    () => {
      edit.accepted = { message: text, is_edited: true };
      return true;
    },
    () => false,
  );
  edit.last = settled;
  const isAccepted = await settled;
  if (edit.last !== settled) return isAccepted;
  edits.delete(id);
  if (isAccepted) return true;
  if ((await failure) instanceof Overtaken) return false;
  const now = await whatServerHas(chat, id, (last) =>
    last.message === text ? { ...last, ...edit.accepted } : last,
  );
  if (now?.message.trim() === text.trim()) return true;
  reportApiError(await failure, chat.threadOf ? 'Failed to edit reply' : 'Failed to edit message');
  return false;
}

/**
 * After a request that failed: it may have been heard all the same. Returns the message as the server has it, which is
 * shown. Where the server cannot be asked, `undo` takes the change back.
 */
async function whatServerHas(
  chat: ChatId,
  id: string,
  undo: (message: ChatMessage) => ChatMessage,
): Promise<ChatMessage | undefined> {
  try {
    await reloadMessage(chat, id);
  } catch {
    applyChange(messageChanged(chat, id, undo));
  }
  return messageNow(chat, id);
}

async function deleteFile(source: string): Promise<void> {
  try {
    await storageUploadService.deleteFile(source);
  } catch (error) {
    console.warn('[useMessages] A file of a deleted message is left in the store:', error);
  }
}

/** Takes a message back, with its files. One that was refused has only its row. */
export async function deleteMessage(chat: ChatId, id: string): Promise<void> {
  if (entryOf(chatStore.getState(), id)?.state === 'failed') return applyChange(dropped(id));
  if (id.startsWith('temp-'))
    return alertDialog({ title: 'Please wait for the message to be sent before deleting' });
  if (!numberOf(id)) return alertDialog({ title: 'Cannot delete: Invalid message ID' });
  const row = messageNow(chat, id);
  if (!row) return alertDialog({ title: 'Cannot delete: Message not found' });
  applyChange(messageChanged(chat, id, deleted));
  try {
    await requestsIn(chat).remove(id);
  } catch (error) {
    const { message, reactions } = row;
    const now = await whatServerHas(chat, id, (last) => ({ ...last, is_deleted: false, message, reactions }));
    if (!now?.is_deleted) {
      const reason = (error as Error).message || 'Failed to delete message';
      // The message stands there again, whether or not anybody has read this.
      void alertDialog({ title: `Error deleting message: ${reason}` });
      return;
    }
  }
  // The files of a forwarded message are those of the original.
  if (row.isForwarded) return;
  for (const { file_url } of contentsOf(row)) if (!isOfDevice(file_url)) void deleteFile(file_url);
}

/** Reactions that are being sent: a second click changes nothing. */
const reactionsInFlight = new Set<string>();

async function sendReaction(
  chat: ChatId,
  id: string,
  key: string,
  change: (message: ChatMessage) => ChatMessage,
  send: () => Promise<unknown>,
): Promise<void> {
  if (!numberOf(id) || reactionsInFlight.has(key)) return;
  reactionsInFlight.add(key);
  applyChange(messageChanged(chat, id, change));
  try {
    await send();
  } catch {
    // What the server has is shown again.
    await reloadMessage(chat, id).catch(() => {});
  } finally {
    reactionsInFlight.delete(key);
  }
}

export const addReaction = (chat: ChatId, id: string, emoji: string, custom_emoji?: string | null) =>
  sendReaction(chat, id, `add_${id}_${emoji}`, reacted(self(), true, { emoji, custom_emoji }), () =>
    requestsIn(chat).react(id, emoji, custom_emoji),
  );

export const removeReaction = (chat: ChatId, id: string, emoji: string) =>
  sendReaction(chat, id, `remove_${id}_${emoji}`, unreacted(self(), true, emoji), () =>
    requestsIn(chat).unreact(id, emoji),
  );

/** The same for code that has no screen, in a chat that need not be loaded: a refusal is the caller's. */
export const changeMessage = {
  async edit(chat: ChatId, id: string, text: string): Promise<void> {
    await requestsIn(chat).edit(id, text);
    applyChange(messageChanged(chat, id, edited(text)));
  },
  async remove(chat: ChatId, id: string): Promise<void> {
    await requestsIn(chat).remove(id);
    applyChange(messageChanged(chat, id, deleted));
  },
  async react(chat: ChatId, id: string, emoji: string): Promise<void> {
    await requestsIn(chat).react(id, emoji);
    applyChange(messageChanged(chat, id, reacted(self(), true, { emoji })));
  },
  async unreact(chat: ChatId, id: string, emoji: string): Promise<void> {
    await requestsIn(chat).unreact(id, emoji);
    applyChange(messageChanged(chat, id, unreacted(self(), true, emoji)));
  },
};
