/** The messages of a chat: by pages, around one of them, or after one. */
import { type EmployeeContext, type Endpoints, found, invalid, page } from '../../server/endpoints';
import { linesOf } from './channel-lines';
import { type Chat, directChat, groupChat, historyOf } from './chats';
import { membersOf } from './members';
import { messageRecord } from './message-record';
import { pinsOf } from './pins';
import { markRead } from './read-marks';

const PAGE = 20;
/** Messages on either side of one that is jumped to. */
const AROUND = 10;
/** The most that come after one. */
const AFTER = 15;

/**
 * Tries three modes in turn: around a message, after a message, then pages. The first two return
 * early and mark nothing as read.
 */
function read(context: EmployeeContext, chat: Chat): object {
  const { records, me, query } = context;
  const history = historyOf(records, me, chat);
  const shown = (messages: typeof history) =>
    messages.map((message) => messageRecord(records, message, me.id));

  if (query.around_message_id) {
    const target = history.indexOf(found(history, query.around_message_id));
    // With the target at index 4 of 30 messages, from is 0 and to is 15, so 15 messages are shown,
    // with newer ones left but no older. The end may exceed the length, as slice stops there.
    const from = Math.max(0, target - AROUND);
    const to = target + AROUND + 1;
    return {
      jump_mode: true,
      messages: shown(history.slice(from, to)),
      has_older: from > 0,
      has_newer: to < history.length,
      target_message_id: history[target]?.id,
    };
  }

  if (query.after_id) {
    const after = found(history, query.after_id);
    // A missing, zero or non-numeric limit becomes 15; a greater one is refused, not cut down.
    const limit = Number(query.limit) || AFTER;
    if (limit > AFTER) throw invalid({ limit: [`The limit may not be greater than ${AFTER}.`] });
    const newer = history.slice(history.indexOf(after) + 1);
    return { cursor_mode: true, messages: shown(newer.slice(0, limit)), has_more: newer.length > limit };
  }

  const newestFirst = history.toReversed();
  const { data, ...pages } = page(newestFirst, query.page, Number(query.per_page) || PAGE);
  const messages = { data: shown(data), ...pages };
  const system_messages = linesOf(records, me, chat);
  // Later pages leave out members and pins, and don't mark anything.
  if (pages.current_page > 1) return { messages, system_messages };
  // Marks the whole history read, not just this page. It must come after the records above are
  // built: their is_read still tells what was unread when the chat was opened.
  markRead(context, chat, history);
  const pinned_messages = pinsOf(context, chat);
  return { messages, system_messages, members: membersOf(records, chat), pinned_messages };
}

export const reading: Endpoints<EmployeeContext> = {
  'GET /chat/messages/:partner': (context) => ({
    status: true,
    data: read(context, directChat(context, context.params.partner)),
  }),
  'GET /chat/group/messages/:id': (context) => ({
    status: true,
    data: read(context, groupChat(context, context.params.id)),
  }),
};
