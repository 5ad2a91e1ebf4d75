/** Finds what was written in the chats of an employee. */
import type { Message } from '../../demo/messages';
import type { Employee, Records } from '../../records';
import { type EmployeeContext, type Endpoints, page } from '../../server/endpoints';
import { serverTime } from '../../time';
import { cardOf } from '../people';
import { type Chat, chatNamedIn, chatOf, historyOf } from './chats';
import { messageRecord } from './message-record';

/**
 * Messages on a page when `per_page` is absent, 0 or not a number; `Number(...) || PAGE` treats
 * the three alike.
 */
const PAGE = 20;

/**
 * Expects `query` trimmed and in lower case, as `search` hands it over. The highlight is null when
 * only the name of an attached file matched, since it looks at the text alone.
 */
function resultOf(records: Records, me: Employee, message: Message, query: string): object {
  const { group, members } = chatOf(records, message);
  // The first member who is not the asker; in a chat with oneself nobody else is found, so the
  // employee is their own partner.
  const partner = members.find((id) => id !== me.id) ?? me.id;
  return {
    ...messageRecord(records, message, me.id),
    search_highlight: message.text.toLowerCase().includes(query) ? query : null,
    sender_info: cardOf(records, message.sender),
    group: group && { id: group.id, name: group.name, profile_img_url: group.picture },
    receiver: group ? null : cardOf(records, partner),
  };
}

/**
 * The kind is met by the message or by one of its files, so a message of type `attachment` that
 * holds a pdf and an image turns up under both. A query of blanks is trimmed to nothing and then
 * lets through whatever passes the other tests.
 */
const matches = (query: string, type: string) => (message: Message) =>
  !message.deleted &&
  (type === 'all' || message.type === type || message.attachments.some((file) => file.type === type)) &&
  [message.text, ...message.attachments.map(({ file_name }) => file_name)].some((part) =>
    part.toLowerCase().includes(query),
  );

/** Searches in one chat, or in all those in which the employee is. */
function search(context: EmployeeContext, chat?: Chat): object {
  const { records, me, query } = context;
  const wanted = (query.query ?? '').trim().toLowerCase();
  const isWanted = (message: Message) => {
    const { group, members } = chatOf(records, message);
    const kind = query.chat_type ?? 'all';
    return (
      message.thread === null &&
      // The chats of tasks stand with their tasks.
      !group?.task &&
      members.includes(me.id) &&
      (kind === 'all' || kind === (group ? 'group' : 'dm'))
    );
  };
  // Messages are stored by appending, so reversing puts the newest on the first page. `filter` has
  // made a new array by then; `reverse` works in place and would otherwise turn the records
  // themselves around.
  const found = (chat ? historyOf(records, me, chat) : records.messages.filter(isWanted))
    .filter(matches(wanted, query.type ?? 'all'))
    .reverse();
  // What `page` returns besides the rows and the total goes out unchanged as `pagination`.
  const { data, total, ...pagination } = page(found, query.page, Number(query.per_page) || PAGE);
  return {
    status: true,
    data: {
      messages: data.map((message) => resultOf(records, me, message, wanted)),
      total_results: total,
      pagination,
    },
  };
}

const inOneChat = (context: EmployeeContext) => search(context, chatNamedIn(context, context.query));

export const searches: Endpoints<EmployeeContext> = {
  'GET /chat/search': (context) => search(context),
  'GET /chat/dm/search': inOneChat,
  'GET /chat/group/search': inOneChat,

  /** What was written between two points in time, the oldest first. */
  'GET /chat/search-messages': (context) => {
    const { records, me, query } = context;
    // The bounds are compared as strings with `serverTime`. Without a start nothing sorts too
    // early, and '9999' sorts after the times of the years before it, so either bound may be left
    // out.
    const { start_date = '', end_date = '9999' } = query;
    const messages = historyOf(records, me, chatNamedIn(context, query)).filter(
      ({ at }) => serverTime(at) >= start_date && serverTime(at) <= end_date,
    );
    return {
      status: true,
      data: { messages: messages.map((message) => messageRecord(records, message, me.id)) },
    };
  },
};
