/** Writing a message, to one colleague or to a channel. */
import { mentionsOf } from '../../demo/activities';
import { type Attachment, type Message, newMessage } from '../../demo/messages';
import { type Body, type EmployeeContext, type Endpoints, invalid } from '../../server/endpoints';
import { serverTime } from '../../time';
import { tellOf } from '../activities';
import { cardOf } from '../people';
import { type Chat, chatNamedIn, directChat, groupChat, mustWrite } from './chats';
import { messageRecord, previewOf } from './message-record';

/**
 * `forwarded` and `thread` are left to callers that pass a message on or answer in a thread;
 * `contentOf` sets neither.
 */
type Content = Pick<Message, 'text' | 'type' | 'attachments'> &
  Partial<Pick<Message, 'forwarded' | 'thread'>>;

/**
 * Kinds that a client may name for a file. Anything else, a missing kind included, becomes `file`
 * in `attachmentOf`.
 */
const KINDS = ['image', 'video', 'voice', 'audio', 'pdf', 'file'] as const;

function attachmentOf(given: Body): Attachment {
  const file_url = `${given.file_url ?? ''}`;
  if (!file_url) throw invalid({ attachments: ['An attachment needs its file url.'] });
  // A missing value turns into NaN, which fails the comparison, so its field is left out rather
  // than sent as 0. With a duration of '12' and a file size of -1, only `duration: 12` remains.
  const numbers = ['duration', 'file_size'].filter((name) => Number(given[name] ?? Number.NaN) >= 0);
  // Without a name, the part after the last slash serves: 'a/b/ladder.jpg' gives 'ladder.jpg'. In
  // an address without a slash `lastIndexOf` gives -1, and the slice from 0 keeps it whole.
  return {
    file_url,
    file_name: `${given.file_name ?? file_url.slice(file_url.lastIndexOf('/') + 1)}`,
    type: KINDS.find((kind) => kind === given.type) ?? 'file',
    ...Object.fromEntries(numbers.map((name) => [name, Number(given[name])])),
  };
}

/** What a request says, in whichever form; refuses one that says nothing. */
export function contentOf(body: Body, textField = 'message'): Content {
  const text = `${body[textField] ?? ''}`;
  const list: Body[] = Array.isArray(body.attachments) ? body.attachments : [];
  // A single file may stand in the request itself, and its size always does.
  const isSingle = list.length === 1 || (!list.length && body.file_url);
  // The entry is spread last, so its own fields win and the request only fills the gaps, such as a
  // file size given beside the list. With several entries nothing is taken from the request, as it
  // could not be told whose it is.
  const attachments = (isSingle ? [{ ...body, ...list[0] }] : list).map(attachmentOf);
  // The error stands under the name of the field that the caller reads, so that a form with
  // another `textField` can show it in its place.
  if (!text.trim() && !attachments.length) throw invalid({ [textField]: ['The message field is required.'] });
  const [file] = attachments;
  // No file gives 'text', one image gives 'image', and two images give 'attachment'.
  return { text, attachments, type: attachments.length > 1 ? 'attachment' : (file?.type ?? 'text') };
}

/** Stores a message without a word to anybody. */
export function storeMessage({ records, me, now }: EmployeeContext, chat: Chat, content: Content): Message {
  // Comes before the new id and the push, so a refusal leaves the records as they were.
  mustWrite(chat, me);
  // The author is not among the readers. In a chat with oneself this list is empty, and `receiver`
  // becomes null as it is for a group.
  const receivers = chat.members.filter((id) => id !== me.id);
  // The readers start with null, which means not read yet. `content` is spread last, so that its
  // `thread` and `forwarded` reach the message.
  const message = newMessage({
    id: ++records.lastId,
    sender: me.id,
    group: chat.group?.id ?? null,
    receiver: chat.group ? null : (receivers[0] ?? null),
    at: now,
    readers: new Map(receivers.map((id) => [id, null])),
    ...content,
  });
  records.messages.push(message);
  return message;
}

/** Writes a message and tells everyone who takes part, its author's other windows included. */
export function writeMessage(context: EmployeeContext, chat: Chat, content: Content): Message {
  const { records, me, person, now, emit } = context;
  const message = storeMessage(context, chat, content);
  // The record is made without a reader, unlike the one in `answer`, because the same event goes
  // to everybody on the channel.
  const about = {
    ...chat.place,
    message_id: message.id,
    sender_id: me.id,
    sender: cardOf(records, me.id),
    timestamp: serverTime(now),
    message: messageRecord(records, message),
  };
  // Set only for the chat of a task. Its members then get `new_task_message` as well as
  // `incoming_message`, with the same notice.
  const task = chat.group?.task;
  const notice = {
    ...about,
    ...(task && { is_task: true, task_id: task }),
    conversation_type: chat.group ? 'group' : 'dm',
    receiver_id: message.receiver,
    sender_name: person.name,
    sender_avatar: person.picture,
    message_preview: previewOf(records, message),
  };
  // Anyone who is named in what is passed on was told of it then.
  const mentions = message.forwarded ? [] : mentionsOf(message, person.name, chat.group);
  // The message is stored before the first event goes out, so a client that asks again on hearing
  // of it will find it. The order is the channel, those who are mentioned, then the members one by
  // one.
  emit(chat.channel, 'new_message', about);
  for (const { employee } of mentions)
    emit(`private-message_mention.${employee}`, 'mention_notification', notice);
  for (const member of chat.members) {
    if (task) emit(`private-user_${member}`, 'new_task_message', notice);
    emit(`private-user_${member}`, 'incoming_message', notice);
  }
  for (const told of mentions) tellOf(context, told);
  return message;
}

/**
 * Made for the author, whose id goes into the record, in contrast to the events.
 */
const answer = ({ records, me }: EmployeeContext, message: Message) => ({
  status: true,
  message: 'Message sent.',
  data: messageRecord(records, message, me.id),
});

export const sending: Endpoints<EmployeeContext> = {
  'POST /chat/send': (context) => {
    const chat = directChat(context, context.body.receiver_id);
    return answer(context, writeMessage(context, chat, contentOf(context.body)));
  },

  'POST /chat/group/send': (context) => {
    const chat = groupChat(context, context.body.group_id);
    return answer(context, writeMessage(context, chat, contentOf(context.body)));
  },

  'POST /chat/send-file': (context) => {
    const { body } = context;
    const chat = chatNamedIn(context, body);
    // `attachmentOf` reads the kind from `type`, while this request names it `file_type`. The
    // override also displaces any `type` in the body, and without a `file_type` the file counts as
    // `file`.
    return answer(context, writeMessage(context, chat, contentOf({ ...body, type: body.file_type })));
  },
};
