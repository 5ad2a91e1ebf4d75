/** How chats may be answered: where the messages of a page stand, and what comes back of one that was sent. */
import { each, eachIn, type Rules, renamed, type Said, without } from './rules';

/**
 * Both rules on message pages use this list. The first changes answers whose current_page is 1 and
 * the second those above 1, so both may be in force and a single answer is changed by one of them
 * at most.
 */
const PAGES = ['GET /chat/messages/:partner', 'GET /chat/group/messages/:id'];
/**
 * Three kinds times two sorts of chat give six endpoints, such as `GET /chat/dm/:id/images` and
 * `GET /chat/groups/:id/images`.
 */
const MEDIA = ['images', 'videos', 'files'].flatMap((kind) => [
  `GET /chat/dm/:id/${kind}`,
  `GET /chat/groups/:id/${kind}`,
]);

/** Jumps and what came after a message have one form only. */
const onFirstPage = (change: (answer: Said) => Said) => (answer: Said) =>
  answer.data.messages.current_page === 1 ? change(answer) : answer;

/**
 * Lifts the rows out of their page: `messages: { data: [m], current_page: 1, last_page: 3 }`
 * becomes `messages: [m]` with `pagination: { current_page: 1, last_page: 3 }` beside it. The form
 * `data` falls back on this when a bare list would lose further pages, system lines or pinned
 * messages.
 */
const listed = ({ data, ...answer }: Said): Said => {
  const { data: messages, ...pagination } = data.messages;
  return { ...answer, data: { ...data, messages, pagination } };
};

/** A bare list can say nothing else. */
const isWhole = ({ messages, system_messages, pinned_messages }: Said): boolean =>
  messages.last_page === 1 && !system_messages.length && !pinned_messages.length;

/** The lines of the channel stand among the messages; those that a newer page had come again. */
function asTimeline(answer: Said): Said {
  // An answer already turned into a bare list has no `messages`, and one with its rows lifted out
  // has no current_page there. Both compare as false below and pass unchanged. A page without rows
  // passes too, so the last row can be read without a check.
  const { data } = answer;
  // The first page may have taken another form already.
  if (!(data.messages?.current_page > 1 && data.messages.data.length)) return answer;
  const { data: rows, ...pages } = data.messages;
  // Rows are taken to stand newest first, so the last one is the oldest. On a page that others
  // follow, it sets how far back the channel's lines may reach; what is older is left to the later
  // pages.
  const from = pages.current_page < pages.last_page ? rows.at(-1).created_at : '';
  // There is a lower limit but no upper one. With rows from 10:00 down to 09:00, a line of 11:00
  // is taken and one of 08:00 is not. Times are compared as texts, so they must share one format
  // that sorts by time.
  const lines = data.system_messages.filter((line: Said) => line.created_at >= from);
  // Newest first again. The sort is stable and works on a new array, so at equal times a message
  // stands before a line of the channel and `rows` keeps its order.
  const timeline = [...rows, ...lines].sort((one, other) => other.created_at.localeCompare(one.created_at));
  // `messages` keeps its page numbers but no rows, so that nothing is listed twice. The other keys
  // of `data`, system_messages among them, are dropped.
  return { ...answer, data: { messages: { data: [], ...pages }, timeline } };
}

/**
 * These tests ask whether a key is there and not what it holds, so a page whose next_page_url is
 * null counts as well.
 */
const isMediaPage = (record: Said) => 'next_page_url' in record;
/**
 * The form `snippet` keeps this key even when the highlight is empty, so a result it has changed
 * can still be recognised for `chat_name`.
 */
const isResult = (record: Said) => 'search_highlight' in record;
const isThread = (record: Said) => 'participant_employees' in record;
/**
 * The form `file_type` leaves both keys in place, while `sender_info` and `employee_sender` take
 * sender_id away. A message changed by one of those two would no longer pass this test.
 */
const hasFile = (record: Said) => 'attachments' in record && 'sender_id' in record;

/**
 * Each rule names its endpoints and the forms their answers may take. A change builds a new object
 * by spreading the old one, and what it doesn't mention stays as it was.
 */
export const chats: Rules = {
  'first page of messages': {
    in: PAGES,
    forms: {
      'data.data': onFirstPage(({ data, ...answer }) => {
        const { data: rows, ...pagination } = data.messages;
        return { ...answer, data: { ...without(data, 'messages'), data: rows, pagination } };
      }),
      'data.data, pages in data.messages': onFirstPage(({ data, ...answer }) => {
        // Here the page numbers stay under `messages` and the rows alone move up to `data.data`,
        // unlike the form before, which removes `messages` altogether.
        const { data: rows, ...messages } = data.messages;
        return { ...answer, data: { ...data, messages, data: rows } };
      }),
      'data.messages': onFirstPage(listed),
      data: onFirstPage((answer) =>
        isWhole(answer.data) ? { ...answer, data: answer.data.messages.data } : listed(answer),
      ),
    },
  },
  'older page of messages': { in: PAGES, forms: { 'data.timeline': asTimeline } },
  'messages between dates': {
    in: ['GET /chat/search-messages'],
    forms: {
      'data.messages.data': ({ data, ...answer }) => ({
        ...answer,
        data: { messages: { data: data.messages } },
      }),
    },
  },
  'sent message': {
    in: ['POST /chat/send', 'POST /chat/group/send'],
    forms: {
      'data.data': ({ data, ...answer }) => ({ ...answer, data: { data } }),
      'data.message': ({ data, ...answer }) => ({ ...answer, data: { message: data } }),
      // The text beside the record takes the record's place, so the client learns neither the id
      // nor the time of what it sent from `data`.
      text: (answer) => ({ ...answer, data: answer.message }),
      'text in data.message': (answer) => ({ ...answer, data: { message: answer.message } }),
    },
  },

  'sent reply': {
    in: ['POST /chat/threads', 'POST /chat/threads/:id/reply'],
    forms: { 'without data.reply': ({ data, ...answer }) => ({ ...answer, data: without(data, 'reply') }) },
  },
  'thread of a message': {
    in: ['GET /chat/messages/:id/thread'],
    forms: {
      'thread beside data': ({ data: { thread, ...data }, ...answer }) => ({ ...answer, thread, data }),
    },
  },
  'people of a thread': {
    in: ['GET /chat/messages/:id/thread'],
    forms: {
      participant_employees: each(isThread, (thread) => without(thread, 'repliers')),
      participants: each(isThread, (thread) =>
        renamed(without(thread, 'participant_employees'), { repliers: 'participants' }),
      ),
    },
  },
  'last reply of a thread': {
    in: ['GET /chat/messages/:id/thread'],
    forms: {
      'latest_reply.created_at': each(isThread, ({ last_reply_at, ...thread }) => ({
        ...thread,
        latest_reply: { created_at: last_reply_at },
      })),
    },
  },

  'pages of shared files': {
    in: MEDIA,
    forms: {
      next_page_url: each(isMediaPage, (page) => without(page, 'last_page', 'total')),
      'numbers as texts': each(isMediaPage, ({ current_page, last_page, data }) => ({
        data,
        current_page: `${current_page}`,
        last_page: `${last_page}`,
      })),
    },
  },
  'kind of a shared file': {
    in: MEDIA,
    forms: {
      file_type: each(hasFile, ({ type, attachments, ...message }) => ({
        ...message,
        file_type: type,
        attachments: attachments.map((file: Said) => renamed(file, { type: 'file_type' })),
      })),
    },
  },
  'who shared a file': {
    in: MEDIA,
    forms: eachIn(hasFile, {
      // sender_id goes as well, which leaves the renamed record as the place to look for the
      // sender's id.
      sender_info: (message) => renamed(without(message, 'sender_id'), { sender: 'sender_info' }),
      employee_sender: (message) => renamed(without(message, 'sender_id'), { sender: 'employee_sender' }),
      // The reverse of the two forms above: sender_id stays and the record is reduced to a name.
      // It needs a `sender` on the message, since its name is read without a check.
      sender_name: ({ sender, ...message }) => ({ ...message, sender_name: sender.name }),
    }),
  },

  'words found': {
    in: ['GET /chat/search', 'GET /chat/dm/search', 'GET /chat/group/search'],
    forms: {
      snippet: each(isResult, ({ search_highlight, ...result }) => ({
        ...result,
        search_highlight: search_highlight && { snippet: search_highlight },
      })),
    },
  },
  'chat of a found message': {
    in: ['GET /chat/search'],
    forms: {
      chat_name: each(isResult, ({ receiver, ...result }) =>
        receiver
          ? {
              ...result,
              receiver_id: receiver.id,
              chat_name: receiver.name,
              chat_context: { type: 'dm', ...receiver },
            }
          : result,
      ),
    },
  },
};
