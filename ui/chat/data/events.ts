/**
 * What the realtime service tells, done to the chats of this window. Every event of every subscribed channel passes here,
 * whichever chat is open.
 */
import type { Id } from '../../../bridge';
import { listen, type WindowEvents } from '../../core/events';
import { profileLookupCache } from '../../core/images';
import { buildDmConversationId } from '../../core/realtime';
import { nowIso } from '../../core/time';
import { chatNow } from './answers';
import { refreshContacts } from './contacts';
import { chatFocusState, isShown, shownChats } from './focus';
import { GROUP_HANDLERS } from './group-events';
import { invalidate } from './loading';
import { forgetMedia, mediaArrived, mediaDeleted, refreshMedia } from './media-lists';
import { noteSeen } from './read-marks';
import type { ReactionUser } from './records/message';
import {
  chatOf,
  type InChat,
  type IncomingMessageEvent,
  type NewMessageEvent,
  type ReactionActivity,
  type ReactionEvent,
} from './records/payloads';
import { isSameId, memberOf, nameOf, pictureOf } from './records/sender';
import type { ServerChatMessage } from './records/server';
import { transformMessage } from './records/transform-message';
import {
  type Change,
  type Chat,
  type ChatId,
  chatKey,
  chatOfKey,
  isThread,
  NO_CHATS,
  UNKNOWN_CHAT,
} from './state/chats';
import { chatRead, chatUnread, inEntry, messageNoticed } from './state/contacts';
import {
  cleared,
  deleted,
  edited,
  marked,
  messageArrived,
  messageChanged,
  messageRead,
} from './state/messages';
import { pinned, pinOf, pinsEdited, unpinned } from './state/pins';
import { reacted, unreacted } from './state/reactions';
import { hasMessage } from './state/timeline';
import { applyChange, chatOfMessage, chatStore, me } from './store';
import { groupOfTask } from './task-chats';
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

/** The event may be the message itself, which has its text where others have the message. */
const withMessage = (event: NewMessageEvent): NewMessageEvent =>
  typeof event.message === 'string' ? { ...event, message: event as unknown as ServerChatMessage } : event;

/** Puts the message of an event into its chat, unless it is not for it. `notice` tells the lists of it. */
function arrive(heard: NewMessageEvent, notice?: (chat: ChatId) => Change): void {
  const event = withMessage(heard);
  const chat = chatOfEvent(event);
  if (!chat || chatFocusState.isFormerGroup(chat.groupId)) return;
  const { message = {} } = event;
  const { thread_id, has_thread, thread_info } = message as ServerChatMessage;
  const parent_message_id = event.parent_message_id || message.parent_message_id || undefined;
  // A message that others have replied to has a thread as well.
  if (parent_message_id || (thread_id && !has_thread && !thread_info)) {
    threadReplied({ ...event, thread_id: thread_id || undefined, parent_message_id, reply_id: message.id });
    return;
  }
  const noticed = notice ? [notice(chat)] : [];
  if (!message.id) {
    // Only the notice of a message has come.
    applyChange(...noticed);
    invalidate((key) => key === chatKey(chat));
    return;
  }
  const given = messageIn(event);
  mediaArrived(chat, given);
  const { members } = given.sender && !isShown(chat) ? UNKNOWN_CHAT : chatNow(chat);
  const row = transformMessage(given, given.sender ? undefined : members, event as ServerChatMessage);
  if (isShown(chat)) row.isNew = true;
  applyChange(messageArrived({ chat, message: row, me: me() }), ...noticed);
  noteSeen(chat);
}

/** What the lists hear of a message. */
const noticeOf =
  (event: IncomingMessageEvent) =>
  (chat: ChatId): Change => {
    const { message, sender_id = message?.sender_id, sender_name, sender_avatar } = event;
    const { groupId, conversationId } = chat;
    const { isOpenChatFocused, isChatAtBottom } = chatFocusState;
    const isSeen = isOpenChatFocused(groupId, conversationId, sender_id) && isChatAtBottom();
    const isOwn = isSameId(me(), sender_id);
    const preview = event.message_preview ?? message?.message ?? '';
    const time = message?.created_at ?? event.timestamp ?? '';
    return messageNoticed({
      chat,
      me: me(),
      // Without a number it is told from others by what it says.
      messageId: String(event.message_id ?? message?.id ?? event.id ?? `${sender_id} ${time} ${preview}`),
      preview,
      time,
      isUnread: !isOwn && !isSeen,
      ...(!groupId && !isOwn && { name: sender_name, avatar: sender_avatar }),
    });
  };

/** The list may have been lost on its way when a channel was new. Nobody would find the messages there. */
function findChannel(event: IncomingMessageEvent): void {
  const { groupId } = chatOf(event);
  const { groups } = chatStore.getState();
  if (groupId && !event.is_task && groups?.every(({ id }) => id !== groupId)) void refreshContacts();
}

/** The chats that an event may mean: the one that it names, else that which holds the message, the open one first. */
function chatsOf(event: InChat, id: string): ChatId[] {
  const named = chatOf(event);
  if (named.groupId || named.conversationId) return [named];
  const holds = (chat: Chat) => !isThread(chat) && hasMessage(chat.timeline, id);
  const open = shownChats().filter((chat) => holds(chatNow(chat)));
  const all = () => chatStore.getState().chats.filter(holds);
  return open.length > 0 ? open : all().map(({ key }) => chatOfKey(key));
}

/** Does something to the message that an event names. */
function inNamed(
  event: InChat & { message_id?: Id; id?: Id },
  change: (chat: ChatId, id: string) => Change,
): void {
  const id = String(event.message_id ?? event.id ?? '');
  if (id) for (const chat of chatsOf(event, id)) applyChange(change(chat, id));
}

/** Who has reacted. The event may leave the name to what is known of them. */
function reactorIn({ user_id, user_name = '', ...event }: ReactionEvent, chat: ChatId): ReactionUser {
  const member = memberOf(chatNow(chat).members, user_id);
  const known = profileLookupCache.get(Number(user_id));
  const isNamed = user_name.trim() && user_name !== 'Unknown';
  return {
    id: user_id,
    name: isNamed ? user_name.trim() : nameOf(member) || known?.name || 'Someone',
    avatar: event.user_avatar || event.user_profile_image || pictureOf(member) || known?.avatar || '',
  };
}

function react(event: ReactionEvent): void {
  const { type, emoji, action, user_id, custom_emoji } = event;
  if (type !== 'message_reaction' || !user_id) return;
  const isMine = isSameId(me(), user_id);
  const isTaken = action === 'remove' || !emoji;
  inNamed(event, (chat, id) => {
    const user = reactorIn(event, chat);
    const change = isTaken ? unreacted(user, isMine, emoji) : reacted(user, isMine, { emoji, custom_emoji });
    return messageChanged(chat, id, change);
  });
}

/** The employee hears of a reaction to a message of theirs as of everything that concerns them, perhaps in no other way. */
function reactAsTold({ reactor_id, user_id = reactor_id, ...data }: ReactionActivity): void {
  const user_avatar = data.reactor_avatar ?? data.reactor_profile_image;
  if (data.emoji) react({ ...data, user_id, user_name: data.reactor_name, user_avatar });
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

  'pusher:incoming_message'(event) {
    arrive(event, noticeOf(event));
    findChannel(event);
  },

  'pusher:message_edited'(event) {
    const text = event.new_content ?? event.new_message ?? event.message ?? '';
    inNamed(event, (chat, id) => messageChanged(chat, id, edited(text)));
    inNamed(event, (chat, id) => pinsEdited(chat, id, text));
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
  },

  'pusher:task_chat_cleared'({ group_id, task_id, cleared_before_id }) {
    const last = Number(cleared_before_id);
    const groupId = Number(group_id) || groupOfTask(task_id);
    if (groupId && last) applyChange(cleared({ groupId }, last));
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
    const read = (chat: ChatId) => applyChange(chatRead(chat, me()), marked(chat));
    if (scope === 'group') read({ groupId: Number(group_id) });
    else if (scope === 'dm' && partner_id) read(conversationWith(partner_id));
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
    if (activity.data?.type === 'message_reaction') reactAsTold(activity.data as ReactionActivity);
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
