/** How the server may tell of what happened: by other events, and with less in them. */
import { messageRecord } from '../api/chat';
import type { Records } from '../records';
import { renamed, type Said, without } from './rules';

/**
 * One event on its way to one channel. Forms return a changed copy and leave the given one alone;
 * `except` and `lateMs` are set by forms for whoever delivers it.
 */
export interface Told {
  channel: string;
  event: string;
  data: Said;
  /** An employee who does not hear of it. */
  except?: number;
  /** How much later it is told. */
  lateMs?: number;
}

/**
 * `in` lists the names of the events a rule is about. A form may return one event, several in the
 * order they are to be told, or an empty list when nothing is told on this channel.
 */
export interface EventRule {
  in: string[];
  forms: Record<string, (told: Told, records: Records) => Told | Told[]>;
}

/** Longer than any answer takes. */
const AFTER_THE_ANSWER_MS = 150;

/**
 * Dots and underscores change places in both directions. A name that is not here keeps its own,
 * through the fallback where this is read.
 */
const OTHER_NAMES: Record<string, string> = {
  message_read: 'message.read',
  message_unread: 'message.unread',
  'chat.unread.sync': 'chat_unread_sync',
};

/**
 * The types that may become event names of their own. Another type stays inside a
 * group_notification.
 */
const GROUP_EVENTS = ['member_added', 'member_removed', 'member_left', 'group_updated', 'group_deleted'];

/**
 * True for `private-group_501` and `private-conversation_dm_101_103`, but not for the channels of
 * employees, threads or reactions.
 */
const isOfChat = ({ channel }: Told) => /^private-(group|conversation)_/.test(channel);
const isOfEmployee = ({ channel }: Told) => channel.startsWith('private-user_');

/** Changes what is said, and nothing else. */
const saying =
  (change: (data: Said) => Said) =>
  (told: Told): Told => ({ ...told, data: change(told.data) });

/** Without a group, an event about reading is one of a conversation of two. */
function byChannel(told: Told): Told {
  // Only message_read with a group is held back. A message_deleted in the same group loses both
  // ids.
  const isKept = told.event === 'message_read' && told.data.group_id;
  // The ids may go where the channel itself says which conversation is meant. An employee's own
  // channel does not, so events there keep them.
  const isPlaced = isOfChat(told) || told.channel.startsWith('private-message_reaction.');
  return isPlaced && !isKept ? saying((data) => without(data, 'group_id', 'conversation_id'))(told) : told;
}

/**
 * Replaces the text in conversation_id by a number: the id of the group, or that of the other
 * person in a conversation of two.
 */
function byNumber(told: Told): Told {
  const { group_id, conversation_id, sender_id, receiver_id, ...data } = told.data;
  // For a group, receiver_id is left out along with group_id, so `501` remains as conversation_id.
  if (group_id) return saying(() => ({ ...data, sender_id, conversation_id: group_id }))(told);
  // The partner depends on who is listening. For a notice from 103 to 101, the channel of 101 gets
  // 103, and the sender's own channel gets 101.
  const partner = told.channel === `private-user_${sender_id}` ? receiver_id : sender_id;
  return saying(() => ({ ...data, sender_id, receiver_id, conversation_id: partner }))(told);
}

/** The chat of a task needs the message. */
const shortened =
  (...names: string[]) =>
  (told: Told): Told =>
    told.data.is_task ? told : saying((data) => without(data, ...names))(told);

/**
 * Tells of a reaction by the name of the event instead of by `type` and `action`, which are
 * therefore taken out of the data.
 */
function olderReaction(told: Told): Told {
  const { type, action, ...data } = told.data;
  // An update has no name of its own here, so it stays a message_event, as do reactions told
  // outside the channel of a chat.
  if (!isOfChat(told) || action === 'update') return told;
  return { ...told, event: action === 'add' ? 'reaction_added' : 'reaction_removed', data };
}

/** The author of the message hears of it as of everything else that concerns them. */
function byActivity(told: Told, { messages }: Records): Told | Told[] {
  // Decides for each channel whether the author is left out or the event is withheld.
  const { action, custom_emoji, message_id, user_id } = told.data;
  const author = messages.find(({ id }) => id === message_id)?.sender;
  // These stay as they are for everybody: a reaction taken back, a custom emoji, and a reaction to
  // one's own message.
  if (action === 'remove' || custom_emoji || author === user_id) return told;
  // In the chat the others still hear of it and the author is excepted. On any other channel the
  // event is dropped, or the author would hear of it there after all.
  return isOfChat(told) ? { ...told, except: author } : [];
}

/** In a conversation of two, whichever message is named stands for all. */
function firstRead(told: Told, { messages }: Records): Told {
  // May find nothing. Then no sender matches below, `first` is undefined and the event passes
  // unchanged; the comparison of senders also comes before `read.receiver` is reached.
  const read = messages.find(({ id }) => id === told.data.message_id);
  // Takes the first match in the order of the records, with the same sender and receiver. Messages
  // the other way round, in groups or in threads don't count.
  const first = messages.find(
    ({ group, thread, sender, receiver }) =>
      group === null && thread === null && sender === read?.sender && receiver === read.receiver,
  );
  return first ? saying((data) => ({ ...data, message_id: first.id }))(told) : told;
}

/**
 * Changes the names that end in `_id` at the top level: `group_id: 5` becomes "5". A plain `id`
 * and nested records stay as they are, and an empty value is kept, so null does not turn into the
 * text "null".
 */
const withTextIds = (data: object): Said =>
  Object.fromEntries(
    Object.entries(data).map(([name, value]) => [name, name.endsWith('_id') && value ? `${value}` : value]),
  );

/** Replies also come as messages do, and say by their thread where they belong. */
function alsoAsMessage(told: Told, records: Records): Told[] {
  const { reply_id, sender, timestamp, reply_count, group_id, conversation_id } = told.data;
  const reply = records.messages.find(({ id }) => id === reply_id);
  // Without the record there is no message to show, so the notification goes out alone.
  if (!reply) return [told];
  const message = without(messageRecord(records, reply), 'parent_message_id');
  // The ids of the group or conversation are carried over, since the second event goes to an
  // employee's channel, which does not name the chat.
  const place = { group_id, conversation_id };
  // sender_id is read from the record of the sender, so the notification must contain one.
  const data = { ...place, sender_id: sender.id, sender, timestamp, reply_count, message };
  // Spreading the first event gives the second the same channel, and the same delay if one was
  // set.
  return [told, { ...told, event: 'incoming_message', data }];
}

/**
 * One event may stand in several rules, as message_event does for its name, its reactor, its place
 * and its ids. Renaming a rule or form here breaks choices that name it, such as those in the
 * tests.
 */
export const events: Record<string, EventRule> = {
  'events of a deed': {
    in: ['new_message', 'incoming_message', 'thread_reply', 'thread_created', 'thread_notification'],
    forms: { 'after the answer': (told) => ({ ...told, lateMs: AFTER_THE_ANSWER_MS }) },
  },
  'other names of events': {
    in: Object.keys(OTHER_NAMES),
    forms: { all: (told) => ({ ...told, event: OTHER_NAMES[told.event] ?? told.event }) },
  },

  'event of a message': {
    in: ['new_message'],
    forms: {
      'the message itself': saying(({ message }) => message),
      'the message alone': saying(({ message }) => ({ message })),
    },
  },
  'chat of a notice': { in: ['incoming_message'], forms: { 'by its number': byNumber } },
  'content of a notice': {
    in: ['incoming_message'],
    forms: {
      'without the message': shortened('message'),
      'without ids': shortened('message', 'message_id'),
    },
  },
  'name of a notice': {
    in: ['incoming_message'],
    forms: { new_chat_notification: (told) => ({ ...told, event: 'new_chat_notification' }) },
  },

  'edited text': {
    in: ['message_edited'],
    forms: {
      new_message: saying((data) => renamed(data, { new_content: 'new_message' })),
      message: saying((data) => renamed(data, { new_content: 'message' })),
    },
  },
  'message that was read': {
    in: ['message_read'],
    forms: { 'the first of two': (told, records) => (told.data.group_id ? told : firstRead(told, records)) },
  },
  'event of a reaction': {
    in: ['message_event'],
    forms: { 'reaction_added, reaction_removed': olderReaction, 'to its author by new_activity': byActivity },
  },
  'name of who reacted': {
    in: ['message_event'],
    forms: {
      none: saying((data) => without(data, 'user_name', 'user_avatar')),
      Unknown: saying((data) => ({ ...data, user_name: 'Unknown' })),
    },
  },
  'event of a channel': {
    in: ['group_notification'],
    forms: {
      'by its type': (told) => {
        // The type leaves the data only when it becomes the name of the event. In the other case
        // the event is returned whole, with its type still inside.
        const { type, ...data } = told.data;
        return isOfChat(told) && GROUP_EVENTS.includes(type) ? { ...told, event: type, data } : told;
      },
    },
  },
  'place of an event': {
    in: [
      'message_edited',
      'message_deleted',
      'message_read',
      'message_event',
      'message_pinned',
      'message_unpinned',
      'group_notification',
    ],
    forms: { 'the channel alone': byChannel },
  },

  'parent of a reply': {
    in: ['thread_reply'],
    forms: {
      'in the reply': saying((data) => without(data, 'parent_message_id')),
      none: saying(({ reply, ...data }) => ({
        ...without(data, 'parent_message_id'),
        reply: without(reply, 'parent_message_id'),
      })),
    },
  },
  'notice of a reply': {
    in: ['thread_notification'],
    forms: {
      'incoming_message too': (told, records) => (isOfEmployee(told) ? alsoAsMessage(told, records) : told),
    },
  },
  'ids in events': {
    in: [
      'message_edited',
      'message_deleted',
      'message_event',
      'message_pinned',
      'message_unpinned',
      'group_notification',
      'thread_created',
      'thread_notification',
      'chat.unread.sync',
    ],
    forms: { 'as texts': saying(withTextIds) },
  },

  'emptied chat of a task': {
    in: ['task_chat_cleared'],
    forms: { 'task_id alone': saying((data) => without(data, 'group_id')) },
  },
};
