/*
 * Turns realtime events into notices and unread counts. Most listeners first bring their event to
 * a shape that the notification service takes, and drop what the employee did themselves.
 * Messages, mentions and reactions also pass `isQuiet`, which silences muted, left or open chats;
 * only the two message events feed the counts. The hook keeps the listeners alive as long as there
 * is an enabled user, and a change of either ends the old set before another begins.
 */
import { useEffect } from 'react';
import type { Id } from '../../../bridge';
import { chatOf, type IncomingMessageEvent, lineOf, type ThreadEvent, transformMessage } from '../../chat';
import { listen } from '../../core/events';
import { answers } from '../../core/notifications/answers';
import { notificationService } from '../../core/notifications/notification-service';
import { countArrival, publishKnownCounts } from './unread';

const wordsIn = (text?: string | null): string => answers.wordsOf(text ?? '');

/**
 * The text goes through `wordsIn` before `lineOf` sees it; the other fields of the transformed
 * message stay as they are.
 */
function lineIn(message: Parameters<typeof transformMessage>[0]): string {
  const sent = transformMessage(message);
  return lineOf({ ...sent, message: wordsIn(sent.message) });
}

/**
 * Fields of the event itself win over those of the message nested in it. The preview is tested
 * with `||`, so one that holds no words also gives way to a line made from the message.
 */
function readMessage(event: IncomingMessageEvent) {
  const { message = {}, sender = message.sender } = event;
  const text = wordsIn(event.message_preview) || lineIn(message);
  const parentId = event.parent_message_id ?? message.parent_message_id ?? undefined;
  // A parent alone is enough to make a thread: with parent 7 and no thread id, both `threadId` and
  // `messageId` become 7.
  const threadId = event.thread_id ?? message.thread_id ?? parentId;
  return {
    ...chatOf(event),
    // A reply is read below the message that it answers.
    messageId: threadId ? parentId : (event.message_id ?? event.id ?? message.id),
    threadId,
    senderId: event.sender_id ?? sender?.id ?? message.sender_id,
    taskId: event.task_id ?? event.taskId ?? event.task?.id,
    name: event.sender_name ?? sender?.name ?? message.sender_name ?? 'Someone',
    icon: sender?.profile_image ?? event.sender_profile_img_url ?? event.sender_avatar,
    text,
  };
}

/**
 * The person is handed in because a reply names them as `sender` and a new thread as `creator`.
 */
function readThread(event: ThreadEvent, person: ThreadEvent['sender']) {
  const { groupId, conversationId } = chatOf(event);
  const { parent_message_id: parent = event.parentMessageId, message_preview } = event;
  // An answer to it would go to the whole chat.
  const { thread_id = parent } = event;
  const [name, picture] = [person?.name ?? 'Someone', person?.profile_image ?? ''];
  // The order is that of the parameters of `showThreadReply` and `showThreadCreated`, into which
  // this is spread; `as const` keeps it a tuple.
  return [name, wordsIn(message_preview), picture, conversationId, groupId, parent, thread_id] as const;
}

interface InSomeChat {
  groupId?: number;
  conversationId?: string;
  taskId?: Id;
  senderId?: Id;
}

/** Whether the employee wants to hear nothing of this chat, or sees it anyway. */
function isQuiet({ groupId, conversationId, taskId, senderId }: InSomeChat): boolean {
  // For a task's chat only this question counts; mutes and former groups are not asked about.
  if (taskId) return answers.isOpenTaskChatFocused(taskId);
  // Anyone who is muted as a partner is still heard in the channels.
  const partner = groupId ? undefined : senderId;
  return (
    answers.isMutedChat(groupId, partner) ||
    answers.isFormerGroup(groupId) ||
    answers.isOpenChatFocused(groupId, conversationId, senderId)
  );
}

/** Tells the employee of what happens at the company, until the returned operation ends it. */
export function routeNotifications(userId: Id): () => void {
  // Compared as text, so 5 and '5' are the same person.
  const isMe = (id: Id | undefined) => String(id) === String(userId);

  function onMessage(event: IncomingMessageEvent): void {
    const message = readMessage(event);
    if (isMe(message.senderId)) return;
    // A quiet message of a task is still counted though not shown; a quiet message of another chat
    // is neither.
    const isHeard = !isQuiet(message);
    // The tasks tell by themselves what was read of their chats.
    if (isHeard || message.taskId) countArrival(message);
    if (isHeard) void notificationService.showMessage(message);
  }

  publishKnownCounts();
  // Each `listen` returns the operation that ends it. A listener left out of this list would
  // outlive the user it was started for.
  const ends = [
    listen('pusher:incoming_message', onMessage),
    listen('pusher:new_task_message', onMessage),
    listen('pusher:mention_notification', (event) => {
      const message = readMessage(event);
      if (!isMe(message.senderId) && !isQuiet(message)) void notificationService.showMention(message);
    }),
    listen('pusher:reaction_notification', (event) => {
      const { emoji, custom_emoji, action, user_id, task_id: taskId } = event;
      const chat = { ...chatOf(event), taskId };
      // Whoever reacted is passed as the sender, so the reactions of a muted partner stay quiet in
      // a direct chat.
      if (!emoji || action === 'remove' || isMe(user_id) || isQuiet({ ...chat, senderId: user_id })) return;
      void notificationService.showReaction({
        ...chat,
        messageId: event.message_id,
        threadId: event.thread_id,
        name: event.user_name ?? 'Someone',
        icon: event.user_profile_image ?? event.user_avatar,
        text: wordsIn(event.message_preview),
        emoji,
        customEmoji: custom_emoji,
      });
    }),
    listen('pusher:thread_notification', (event) => {
      if (event.type === 'thread_reply' && !isMe(event.sender?.id))
        void notificationService.showThreadReply(...readThread(event, event.sender));
    }),
    listen('pusher:thread_created', (event) => {
      const { created_by, creator = event.user, parent_message, parent_sender_id, parent_message_id } = event;
      const owner =
        event.parent_message_sender_id ??
        parent_sender_id ??
        parent_message?.sender_id ??
        answers.senderOfMessage(parent_message_id ?? '');
      // An agent answers for the employee who asked it to.
      const isAgent = Number(creator?.id) < 0;
      // For employee 7, a thread by agent -3 with `created_by` 7 counts as another's and may be
      // shown; with `created_by` 8 it does not. Without an agent it is the reverse: `created_by` 7
      // is the employee's own thread. A missing creator id gives NaN, which is not below 0, so it
      // counts as a person.
      const isOthers = isAgent ? isMe(created_by) : !isMe(created_by ?? creator?.id);
      if (isOthers && (owner === undefined || isMe(owner)))
        void notificationService.showThreadCreated(...readThread(event, creator));
    }),
    listen('pusher:announcement_created', ({ id, title = 'New announcement', description = '' }) => {
      void notificationService.showAnnouncement({ id, title, text: description });
    }),
    // The whole company hears of an assigned task; in the employee's own activity it is theirs.
    listen('pusher:new_activity', (event) => {
      // The activity may be nested or be the event itself.
      const { title = 'You have a new task', message = '', data } = event.activity ?? event;
      const taskId = data?.task_id ?? data?.taskId;
      if (data?.type === 'task_assigned' && taskId)
        void notificationService.showTaskAssigned({ taskId, title, text: message });
    }),
  ];
  return () => {
    for (const end of ends) end();
  };
}

interface NotificationsSettings {
  userId: number | undefined;
  enabled?: boolean;
}

export function useNotifications({ userId, enabled = true }: NotificationsSettings): void {
  useEffect(() => (enabled && userId ? routeNotifications(userId) : undefined), [enabled, userId]);
}
