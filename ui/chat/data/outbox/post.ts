/** The requests by which messages leave. */
import { fire } from '../../../core/events';
import { loadPart } from '../../../core/on-demand';
import { chatNow } from '../answers';
import type { SendMessageOptions } from '../records/message';
import type { ServerChatMessage } from '../records/server';
import { channelRequests } from '../requests/channels';
import { messageRequests, type Sent, type SentFile } from '../requests/messages';
import { taskChatService } from '../requests/task-chats';
import { threadRequests } from '../requests/threads';
import { type ChatId, inChat } from '../state/chats';
import { partnerIn } from '../state/contacts';
import { entryOf, type OutboxEntry, written } from '../state/outbox';
import { applyChange, chatStore, me, self } from '../store';
import { loadThread } from '../threads';

/**
 * Without a `keyPath` there is no single file. `attachments` is taken out here because lists of
 * files have requests of their own.
 */
const fileOf = ({ keyPath, attachments, type, ...about }: SendMessageOptions): SentFile | undefined =>
  keyPath ? { ...about, fileUrl: keyPath, type } : undefined;

/** An audio file goes among the files of the chat. */
function sentFile(options: SendMessageOptions): SentFile | undefined {
  const file = fileOf(options);
  return file?.type === 'audio' ? { ...file, type: 'file' } : file;
}

function postAboutTask(task: number, text: string, options: SendMessageOptions): Sent {
  const { sendMessage, sendMessageWithAttachments } = taskChatService;
  return options.attachments?.length
    ? sendMessageWithAttachments(task, text, options.attachments)
    : sendMessage(task, text, sentFile(options));
}

async function postMessage(chat: ChatId, text: string, options: SendMessageOptions): Sent {
  // A task comes first, whatever other ids the chat carries.
  if (chat.taskId) return postAboutTask(chat.taskId, text, options);
  const partner = partnerIn(chat.conversationId ?? '', me());
  const who = chat.groupId || partner;
  // Thrown before any request, so nothing has reached the server.
  if (!who) throw new Error('Invalid conversation ID');
  const { sendGroupMessage, sendMessage } = messageRequests;
  const { sendGroupMessageWithAttachments, sendMessageWithAttachments } = messageRequests;
  if (options.attachments?.length) {
    const send = chat.groupId ? sendGroupMessageWithAttachments : sendMessageWithAttachments;
    return send(who, text, options.attachments);
  }
  return (chat.groupId ? sendGroupMessage : sendMessage)(who, text, sentFile(options));
}

/** Posts a reply. The first one makes the thread. */
async function postReply(chat: ChatId, text: string, options: SendMessageOptions): Sent {
  const { threadOf: parentMessageId = '' } = chat;
  // Whether a thread exists decides which request is right, so it is loaded first if it is not
  // known yet.
  if (!chatNow(chat).thread) await loadThread(chat);
  const known = chatNow(chat).thread;
  const { createThread, createThreadWithAttachments } = threadRequests;
  const { replyToThread, replyToThreadWithAttachments } = threadRequests;
  const { attachments = [] } = options;
  // Two kinds of number: the id of the thread for a further reply, that of the parent message for
  // the one that makes the thread.
  const to = known?.id ?? Number(parentMessageId);
  const { thread, reply, count } = await (attachments.length > 0
    ? (known ? replyToThreadWithAttachments : createThreadWithAttachments)(to, text, attachments)
    : (known ? replyToThread : createThread)(to, text, fileOf(options)));
  // Keeps the new thread, so that the next reply finds it and does not try to create another.
  if (thread) applyChange((state) => inChat(state, chat, (now) => ({ ...now, thread })));
  // Where the server gives no count, one is added to the last known: 2 replies become 3, and a
  // first reply makes 1.
  fire('thread:reply-count-updated', {
    parentMessageId,
    replyCount: count ?? (known?.reply_count ?? 0) + 1,
    senderParticipant: self(),
    lastReplyAt: reply?.created_at ?? thread?.last_reply_at ?? undefined,
    threadId: thread?.id,
    replyId: reply?.id,
  });
  // Some servers make a reply of each file.
  if (attachments.length > 0) loadThread(chat).catch(() => {});
  return reply as ServerChatMessage | undefined;
}

/** A name behind an "@". */
const NAMED = /(?<![\p{L}\p{N}_])@\p{L}/u;

/**
 * Names colleagues by their ids whom the field did not know yet when somebody wrote their names there: they would never hear of
 * it. Returns the text to send.
 */
async function withIds({ id, chat, row, isByAssistant }: OutboxEntry): Promise<string> {
  const { messageText = '', options } = row._resendArgs ?? {};
  if (isByAssistant || chat.conversationId || !NAMED.test(messageText)) return messageText;
  // The members are those of the chat around the thread, hence no `threadOf`. They are requested
  // only if that chat does not hold them yet.
  const { members = chat.groupId && (await channelRequests.getGroupMembers(chat.groupId)) } = chatNow({
    ...chat,
    threadOf: undefined,
  });
  const [{ namesToIds }, { toMentionCandidates }] = await loadPart(() =>
    Promise.all([import('../../messages/composer/send-text'), import('../../messages/composer/mentions')]),
  );
  const message = namesToIds(messageText, toMentionCandidates(members || [], me()));
  // Read again, as the entry may have changed or been deleted during the loads above; a deleted
  // one must not be written back.
  const entry = entryOf(chatStore.getState(), id);
  // Its copy is known by the text.
  if (entry && message !== messageText)
    applyChange(
      written({ ...entry, row: { ...entry.row, message, _resendArgs: { messageText: message, options } } }),
    );
  return message;
}

export async function post(entry: OutboxEntry): Sent {
  const { chat, row } = entry;
  const { messageText = '', options = {} } = row._resendArgs ?? {};
  // Finding the ids is an extra: if the members or the code cannot be loaded, the message goes out
  // as it was written.
  const text = await withIds(entry).catch(() => messageText);
  // `threadOf` decides before group or partner do, since a reply may carry those ids as well.
  return (chat.threadOf ? postReply : postMessage)(chat, text, options);
}
