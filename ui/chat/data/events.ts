/**
 * What the realtime service tells, done to the chats of this window. Every event of every subscribed channel passes here,
 * whichever chat is open.
 */
import type { Id } from '../../../bridge';
import { listen, type WindowEvents } from '../../core/events';
import { buildDmConversationId } from '../../core/realtime';
import { nowIso } from '../../core/time';
import { chatNow } from './answers';
import { refreshContacts } from './contacts';
import { chatFocusState, isShown, noteSeen, shownChats } from './focus';
import { GROUP_HANDLERS } from './group-events';
import { invalidate } from './loading';
import { forgetMedia, mediaArrived, mediaDeleted, refreshMedia } from './media-lists';
import {
  chatOf,
  type InChat,
  type IncomingMessageEvent,
  type NewMessageEvent,
  type ReactionEvent,
} from './records/payloads';

import { isSameId } from './records/sender';
import type { ServerChatMessage } from './records/server';
import { transformMessage } from './records/transform-message';
import { type Change, type ChatId, chatKey, NO_CHATS, UNKNOWN_CHAT } from './state/chats';
import { chatRead, chatUnread, inEntry, messageNoticed, previewChanged } from './state/contacts';
import { cleared, deleted, edited, messageArrived, messageChanged, messageRead } from './state/messages';
import { pinned, pinOf, pinsEdited, unpinned } from './state/pins';
import { reacted, unreacted } from './state/reactions';
import { applyChange, chatOfMessage, chatStore, me } from './store';
import { THREAD_HANDLERS, threadReplied } from './thread-events';

/** The message that an event carries. The event may say of its sender and time what the message leaves out. */
function messageIn(event: NewMessageEvent): ServerChatMessage {
  const { message = {}, sender, sender_id, sender_name, timestamp } = event;
  if (message.created_at && message.sender && message.sender_id) return message;
  return {
    ...message,
    created_at: message.created_at ?? timestamp,
    sender_id: message.sender_id ?? sender_id,
    sender: message.sender ?? sender,
    sender_name: message.sender_name ?? sender_name,
  };
}

/** The chat that the message of an event stands in. */
function chatOfEvent(event: NewMessageEvent): ChatId | undefined {
  const named = chatOf(event);
  return named.groupId || named.conversationId ? named : chatOfMessage(event.message ?? {});
}

/** Puts the message of an event into its chat, unless it is not for it. `notice` tells the lists of it. */
function arrive(event: NewMessageEvent, notice?: (chat: ChatId) => Change): void {
  const chat = chatOfEvent(event);
  if (!chat || chatFocusState.isFormerGroup(chat.groupId)) return;
  const parent = event.parent_message_id ?? event.message?.parent_message_id;
  if (parent) {
    threadReplied({ ...event, parent_message_id: parent, reply_id: event.message?.id });
    return;
  }
  const noticed = notice ? [notice(chat)] : [];
  if (!event.message?.id) {
    // Only the notice of a message has come.
    applyChange(...noticed);
    invalidate((key) => key === chatKey(chat));
    return;
  }
  const given = messageIn(event);
  mediaArrived(chat, given);
  const { timeline, members } = given.sender && !isShown(chat) ? UNKNOWN_CHAT : chatNow(chat);
  const message = transformMessage(given, given.sender ? undefined : members, event as ServerChatMessage);
  if (isShown(chat)) message.isNew = true;
  applyChange(messageArrived({ chat, message, me: me() }), ...noticed);
  if (message.isNew && chatNow(chat).timeline !== timeline) noteSeen(given);
}

/** What the lists hear of a message. */
const noticeOf =
  (event: IncomingMessageEvent) =>
  (chat: ChatId): Change => {
    const sender = event.sender_id ?? event.message?.sender_id;
    const { groupId, conversationId } = chat;
    const { isOpenChatFocused, isChatAtBottom } = chatFocusState;
    const isSeen = isOpenChatFocused(groupId, conversationId, sender) && isChatAtBottom();
    return messageNoticed({
      chat,
      me: me(),
      messageId: String(event.message_id ?? event.message?.id ?? event.id),
      preview: event.message_preview ?? event.message?.message ?? '',
      time: event.message?.created_at ?? event.timestamp ?? '',
      isUnread: !isSameId(me(), sender) && !isSeen,
    });
  };

/** Does something to the message that an event names. */
function inNamed(
  event: InChat & { message_id?: Id; id?: Id },
  change: (chat: ChatId, id: string) => Change,
): void {
  const id = event.message_id ?? event.id;
  const chat = chatOf(event);
  if (id && (chat.groupId || chat.conversationId)) applyChange(change(chat, String(id)));
}

function react(event: ReactionEvent): void {
  const { type, emoji, action, user_id, user_name, custom_emoji } = event;
  if (type !== 'message_reaction' || !user_id) return;
  const isMine = isSameId(me(), user_id);
  const avatar = event.user_avatar ?? event.user_profile_image ?? '';
  const user = { id: user_id, name: user_name?.trim() || 'Someone', avatar };
  const isTaken = action === 'remove' || !emoji;
  const change = isTaken ? unreacted(user, isMine, emoji) : reacted(user, isMine, { emoji, custom_emoji });
  inNamed(event, (chat, id) => messageChanged(chat, id, change));
}

const MEMBERSHIP = new Set([
  'workspace_member_joined',
  'workspace_member_removed',
  'employee_joined_workspace',
  'employee_removed_from_workspace',
]);

const conversationWith = (colleague: Id): ChatId => ({
  conversationId: buildDmConversationId(me(), Number(colleague)),
});

const HANDLERS: { [E in keyof WindowEvents]?: (detail: WindowEvents[E]) => void } = {
  ...GROUP_HANDLERS,
  ...THREAD_HANDLERS,

  'pusher:new_message': (event) => arrive(event),

  'pusher:incoming_message': (event) => arrive(event, noticeOf(event)),

  'pusher:message_edited'(event) {
    const text = event.new_content ?? event.new_message ?? event.message ?? '';
    inNamed(event, (chat, id) => messageChanged(chat, id, edited(text)));
    inNamed(event, (chat, id) => pinsEdited(chat, id, text));
    inNamed(event, (chat, id) => previewChanged(chat, me(), id));
  },

  'pusher:message_deleted'(event) {
    mediaDeleted(String(event.message_id ?? event.id));
    inNamed(event, (chat, id) => messageChanged(chat, id, deleted));
    inNamed(event, (chat, id) => unpinned(chat, id));
    // It may be a reply in a thread of this chat.
    for (const thread of shownChats().filter(({ threadOf }) => threadOf))
      inNamed(event, (chat, id) =>
        chatKey(chat) === chatKey({ ...thread, threadOf: undefined })
          ? messageChanged(thread, id, deleted)
          : (state) => state,
      );
    inNamed(event, (chat, id) => previewChanged(chat, me(), id));
  },

  'pusher:task_chat_cleared'({ group_id, cleared_before_id }) {
    const last = Number(cleared_before_id);
    if (group_id && last) applyChange(cleared({ groupId: Number(group_id) }, last));
  },

  'pusher:message_pinned'(event) {
    const { message, pinned_by, pinned_at = nowIso() } = event;
    if (message?.is_deleted) return;
    const pin = (id: string) => pinOf({ ...message, message_id: id, pinned_by, pinned_at });
    inNamed({ ...event, id: message?.id }, (chat, id) => pinned(chat, pin(id)));
  },

  'pusher:message_unpinned'(event) {
    const user = event.unpinned_by?.id ?? event.user_id ?? event.employee_id;
    inNamed({ ...event, id: event.message?.id }, (chat, id) => unpinned(chat, id, user));
  },

  'pusher:message_read': (event) => inNamed(event, (chat, id) => messageRead(chat, id, me())),
  'pusher:message_event': react,
  'pusher:message_unread': (event) => applyChange(chatUnread(chatOf(event), me())),

  'pusher:unread_sync'({ scope, employee_id, group_id, partner_id }) {
    if (employee_id && !isSameId(me(), employee_id)) return;
    if (scope === 'group') applyChange(chatRead({ groupId: Number(group_id) }, me()));
    else if (scope === 'dm' && partner_id) applyChange(chatRead(conversationWith(partner_id), me()));
    else void refreshContacts();
  },

  'pusher:employee_profile_updated'({ employee_id, employee }) {
    if (!employee_id || !employee) return;
    const { name, profile_image } = employee;
    applyChange((state) =>
      inEntry(state, conversationWith(employee_id), me(), (entry) => ({
        name: name || entry.name,
        avatar: profile_image === undefined ? entry.avatar : (profile_image ?? ''),
      })),
    );
  },

  'pusher:new_activity'(event) {
    const activity = event.activity ?? event;
    if (MEMBERSHIP.has(activity.data?.type ?? activity.type ?? '')) void refreshContacts();
  },

  'answers:forget'() {
    // What is not sent yet is no answer.
    chatStore.setState(({ outbox }) => ({ ...NO_CHATS, outbox }), true);
    forgetMedia();
  },

  'pusher:resumed'() {
    invalidate();
    refreshMedia();
    void refreshContacts();
  },
};

let isFollowing = false;

/** To be called by everything that shows chats or needs them current. They are from then on. */
export function followEvents(): void {
  if (isFollowing) return;
  isFollowing = true;
  for (const [event, handler] of Object.entries(HANDLERS))
    listen(event as keyof WindowEvents, handler as (detail: unknown) => void);
}
