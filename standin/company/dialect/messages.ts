/** The record of a message, whose fields go by several names. */
import { each, eachIn, type Rules, renamed, type Said, without } from './rules';

/**
 * Each entry must equal the route that `Dialect.speak` is given, letter for letter, since
 * `formsIn` looks it up with `includes`. An entry that differs raises no error; the answer simply
 * stays plain.
 */
const IN_ANSWERS = [
  'GET /chat/messages/:partner',
  'GET /chat/group/messages/:id',
  'GET /chat/search-messages',
  'GET /tasks/:id/chat/messages',
  'POST /chat/send',
  'POST /chat/group/send',
  'POST /chat/messages/forward',
  'POST /tasks/:id/chat/send',
];
/**
 * Compared with the name of the event in `Dialect.tell`, where the rules change the data of the
 * event and not its envelope.
 */
const IN_EVENTS = ['new_message', 'incoming_message'];
/**
 * Rules with this list apply the same chosen form to answers and events, so a client meets one
 * shape of a message whichever way it comes.
 */
const IN_CHATS = [...IN_ANSWERS, ...IN_EVENTS];
/**
 * Routes and an event can share a list because answers and events both look themselves up here by
 * one string.
 */
const IN_THREADS = [
  'GET /chat/threads/:id/replies',
  'POST /chat/threads',
  'POST /chat/threads/:id/reply',
  'thread_reply',
];

/** What is pinned and what answers in a thread have fewer names. */
const isMessage = (record: Said) =>
  'reactions_summary' in record && !record.pinned_by && !record.parent_message_id;
/**
 * Gives the parent's id rather than true, which is enough for the truth test in `each`. A record
 * with `parent_message_id` is never also a message for `isMessage`, so the rules for messages and
 * those for replies don't touch the same record.
 */
const isReply = (record: Said) => 'reactions_summary' in record && record.parent_message_id;

/** Assistants are named in one way. */
const ofPeople = (isOne: (record: Said) => boolean) => (record: Said) =>
  isOne(record) && record.sender_type === 'employee';

/**
 * Renames inside `sender` only: fields that `names` leaves out keep their names, and `sender_id`
 * beside it stays. The sender must be an object here.
 */
const senderAs = (names: Record<string, string>) => (message: Said) => ({
  ...message,
  sender: renamed(message.sender, names),
});
/**
 * Puts two fields of the sender flat into the message and drops the rest of it. With `from_name`
 * and `avatar`, a sender { id: 101, name: 'Ines', profile_image: 'i.svg' } becomes from_name
 * 'Ines' and avatar 'i.svg'; the id is then found only in the message's own `sender_id`.
 */
const besides = (name: string, picture: string) => (message: Said) => ({
  ...without(message, 'sender'),
  [name]: message.sender.name,
  [picture]: message.sender.profile_image,
});

/**
 * The keys are the names by which a form is chosen, and they show up in `FORMS`, so changing one
 * breaks choices that name it. All of these leave `sender_id` and `sender_type` in place. Answers
 * add one more form, without `sender_id`, that events are not given.
 */
const SENDERS = {
  'sender.user_name': senderAs({ name: 'user_name', profile_image: 'profile_img_url' }),
  'sender.employee_name': senderAs({ name: 'employee_name', profile_image: 'avatar' }),
  'sender.full_name': senderAs({ name: 'full_name' }),
  // Moves the whole object under another name; the fields within it stay plain.
  employee_sender: (message: Said) => renamed(message, { sender: 'employee_sender' }),
  sender_name: besides('sender_name', 'sender_avatar'),
  user_name: besides('user_name', 'profile_image'),
  employee_name: besides('employee_name', 'avatar'),
  from_name: besides('from_name', 'avatar'),
};

/**
 * Changes each user of each reaction and keeps the other fields of the reaction. Empty lists stay
 * empty. The rule for `reactions` runs earlier, so where it has emptied `reactions_summary` or its
 * `users`, there is nobody left here to rename, and the people it moved elsewhere keep their plain
 * fields.
 */
const reactorsAs = (change: (user: Said) => Said) => (message: Said) => ({
  ...message,
  reactions_summary: message.reactions_summary.map((reaction: Said) => ({
    ...reaction,
    users: reaction.users.map(change),
  })),
});

/**
 * Forms that move the file into a field of the message itself ask this first. A message with two
 * files comes back from them unchanged, because its one `file_url` could not stand for both.
 */
const isSingleFile = ({ attachments }: Said) => attachments.length === 1;

/**
 * Rules run in the order of their keys, each on what the one before has made, so a form must keep
 * the fields by which later rules know a message. That is why an emptied `reactions_summary` stays
 * in place instead of being removed: `isMessage` looks for it. Likewise 'key in message' fills the
 * text and empties the attachments, after which 'Sent a file.' finds nothing to add.
 */
export const messages: Rules = {
  'sender of a message': {
    in: IN_ANSWERS,
    forms: eachIn(ofPeople(isMessage), {
      'sender.id': (message) => without(message, 'sender_id'),
      ...SENDERS,
    }),
  },
  'sender of a message that arrives': { in: IN_EVENTS, forms: eachIn(ofPeople(isMessage), SENDERS) },
  'sender of a reply': {
    in: IN_THREADS,
    forms: eachIn(ofPeople(isReply), {
      // First of five forms, so 'by turns' has six steps with the plain one at its head: the first
      // reply is plain, the second has `sender_info`, the sixth `sender_name`, and the seventh is
      // plain again. Only records that match are counted, anew for each answer or event.
      sender_info: (reply) => renamed(reply, { sender: 'sender_info' }),
      employee_info: (reply) => renamed(reply, { sender: 'employee_info' }),
      employee: (reply) => renamed(reply, { sender: 'employee' }),
      user: (reply) => renamed(reply, { sender: 'user' }),
      // Keeps nothing of the sender but the name; a picture is lost, while fields beside `sender`,
      // such as `sender_type`, stay.
      sender_name: ({ sender, ...reply }) => ({ ...reply, sender_name: sender.name }),
    }),
  },

  reactions: {
    in: IN_CHATS,
    forms: eachIn(isMessage, {
      'reactions, after an empty list': (message) => ({
        ...message,
        reactions_summary: [],
        reactions: message.reactions_summary,
      }),
      'employees, after an empty list': (message) => ({
        ...message,
        reactions_summary: message.reactions_summary.map(({ users, ...reaction }: Said) => ({
          ...reaction,
          users: [],
          employees: users,
        })),
      }),
    }),
  },
  'who reacted': {
    in: IN_CHATS,
    forms: eachIn(isMessage, {
      user_name: reactorsAs(({ id, name, profile_image }) => ({
        user_id: id,
        user_name: name,
        avatar: profile_image,
      })),
      employee_name: reactorsAs(({ id, name, profile_image }) => ({
        employee_id: id,
        employee_name: name,
        profile_img_url: profile_image,
      })),
      full_name: reactorsAs((user) => renamed(user, { name: 'full_name' })),
      employee: reactorsAs((employee) => ({ employee_id: employee.id, employee })),
      user: reactorsAs((user) => ({ user_id: user.id, user })),
    }),
  },
  'people mentioned': {
    in: IN_CHATS,
    forms: {
      'flat, in mentions': each(isMessage, ({ mentions_data, ...message }) => ({
        ...message,
        mentions_data: [],
        mentions: mentions_data.map(({ type, employee, ...mention }: Said) =>
          type === 'all'
            ? { ...mention, is_all: true }
            : { ...mention, ...renamed(employee, { id: 'employee_id', name: 'employee_name' }) },
        ),
      })),
    },
  },

  'files of a message': {
    in: IN_CHATS,
    forms: eachIn((record) => isMessage(record) && record.attachments.length, {
      'JSON text': (message) => ({ ...message, attachments: JSON.stringify(message.attachments) }),
      // Touches the attachments only. The message's own `file_url` keeps its name, unlike in
      // `file_path` below.
      url: (message) => ({
        ...message,
        attachments: message.attachments.map((file: Said) =>
          renamed(file, { file_url: 'url', file_name: 'name' }),
        ),
      }),
      // Both levels have to be renamed, as `renamed` does not look into nested records. A
      // `file_url` of null becomes a `file_path` of null, and one that is absent is not added.
      file_path: (message) => ({
        ...renamed(message, { file_url: 'file_path' }),
        attachments: message.attachments.map((file: Said) => renamed(file, { file_url: 'file_path' })),
      }),
      'JSON text in file_url': (message) =>
        isSingleFile(message)
          ? {
              ...message,
              file_url: JSON.stringify([{ file_url: message.file_url }]),
              attachments: [],
            }
          : message,
      'key in message': (message) =>
        isSingleFile(message) && !message.message && ['image', 'file', 'pdf'].includes(message.type)
          ? { ...message, message: message.file_url, file_url: null, attachments: [] }
          : message,
    }),
  },
  'text beside files': {
    in: IN_CHATS,
    forms: {
      'Sent a file.': each(isMessage, (message) =>
        message.attachments.length && !message.message ? { ...message, message: 'Sent a file.' } : message,
      ),
    },
  },
  'files of a reply': {
    in: IN_THREADS,
    forms: {
      'JSON text in file_url': each(
        (record) => isReply(record) && record.file_url,
        ({ file_url, ...reply }) => ({
          ...reply,
          file_url: ` ${JSON.stringify({ file_url })}`,
          attachments: [],
        }),
      ),
      'needless slashes': each(
        (record) => 'file_url' in record && /^VAVIRORORO\//.test(record.file_url),
        (record) => ({ ...record, file_url: `/${record.file_url.replace('/', '//')}` }),
      ),
    },
  },

  'origin of a forwarded message': {
    in: IN_CHATS,
    forms: {
      flat: each(
        (record) => isMessage(record) && record.forwarded_from,
        ({ forwarded_from: { message_id, sender, group }, ...message }) => ({
          ...message,
          is_forwarded: 1,
          forwarded_from_message_id: message_id,
          forwarded_from_sender: sender,
          forwarded_from_sender_id: sender.id,
          forwarded_from_group: group,
          forwarded_from_group_id: group?.id ?? null,
        }),
      ),
    },
  },
  'people in the thread of a message': {
    in: IN_CHATS,
    forms: {
      participants: each(
        (record) => isMessage(record) && record.thread_info,
        ({ thread_info, ...message }) => ({
          ...message,
          thread_info: renamed(thread_info, { repliers: 'participants' }),
        }),
      ),
    },
  },
  'time of a message': {
    in: IN_CHATS,
    forms: {
      ISO: each(isMessage, (message) => ({
        ...message,
        created_at: `${message.created_at.replace(' ', 'T')}.000Z`,
      })),
    },
  },
};
