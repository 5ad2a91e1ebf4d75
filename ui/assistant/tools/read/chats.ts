/*
 * Lists the employee's channels and direct messages, reads one conversation, searches messages and
 * gathers what is unread. Chats come from the contacts request, and their ids are printed after
 * the names so that the model can pass them to a later `read_chat`. Contacts and search results
 * arrive in several shapes, which `readDirect` and `placeOf` bring down to one id and one name.
 * Message text goes through the shared reader or formatter before it is shown. Upper limits on
 * chats, messages and characters keep the answers short.
 */
import { type ChatSearchResult, chatService, originOf } from '../../../chat';
import { getCurrentUserIdentity } from '../../core/scope';
import type { ToolExecutor, ToolExecutors } from '../executor';
import {
  CHAT_SUMMARY_HINT,
  fetchConversationMessages,
  formatChatLines,
  messageReader,
  type ReadMessage,
  rememberShown,
} from '../messages';
import { counted, ids, joined, lines, row, when } from '../phrases';
import { forModel, reading } from '../request';
import { formatToolTime } from '../times';
import { firstNumber, firstText, stripHtmlToText } from '../values';

const MOST_DMS = 30;
const MOST_UNREAD_CHATS = 8;
/**
 * Limits what is loaded for one chat; its heading still gives the full unread count.
 */
const MOST_UNREAD_MESSAGES = 15;
const MOST_RESULTS = 20;

/**
 * The person may be nested in `participant` or lie flat on the chat, so ids are offered in order
 * of preference, with the chat's own `id` last. `row` turns anything that isn't an object into an
 * empty one, so a missing participant or a last message that is plain text can be read without
 * throwing.
 */
function readDirect(chat: object) {
  const { participant, employee_id, employeeId, id, name, unread_count, last_message } = row(chat);
  const partner = row(participant);
  return {
    id: firstNumber(partner.id, employee_id, employeeId, id),
    name: stripHtmlToText(name ?? partner.name),
    unread: firstNumber(unread_count) ?? 0,
    last: firstText(row(last_message).message, last_message),
  };
}

const listChats: ToolExecutor = async (_, { signal }) => {
  const { groups, contacts } = await reading(chatService.getContacts(forModel(signal)));
  const read = await messageReader();
  // A channel without a membership status counts as active; one with any other status is left out,
  // as are deleted ones.
  const channels = groups
    .filter(
      ({ is_deleted, membership_status }) => !is_deleted && (membership_status ?? 'active') === 'active',
    )
    .map((channel) => {
      // The given count comes first and the length of the member list is the fallback. Zero is
      // printed, while a channel with neither says nothing of members.
      const members = when(channel.member_count ?? channel.members?.length, (count) => ` — ${count} members`);
      const readOnly = channel.can_send_message === false ? ' (read-only)' : '';
      return `  - #${stripHtmlToText(channel.name)}${members}${readOnly}${ids({ channel: channel.id })}`;
    });
  // The order is the one the contacts came in. Entries whose name comes out empty are dropped
  // after the cut, so fewer than 30 may remain.
  const direct = contacts
    .slice(0, MOST_DMS)
    .map(readDirect)
    .filter(({ name }) => name)
    .map(
      ({ id, name, unread, last }) =>
        `  - ${name}${unread ? ` (${unread} unread)` : ''}${when(last, (message) => ` — last: "${read({ message }).said.slice(0, 60)}"`)}${ids({ person: id })}`,
    );
  // Joined by hand because `lines` drops empty strings, and the blank row between the two lists
  // would be lost.
  return {
    text: [
      `Channels (${channels.length}):`,
      ...channels,
      '',
      `Direct messages (${direct.length} most recent):`,
      ...direct,
    ].join('\n'),
    summary: `${channels.length} channels · ${direct.length} DMs`,
  };
};

const readChat: ToolExecutor = async ({ channel_id, person_id, limit }, { signal }) => {
  const [channelId, personId] = [firstNumber(channel_id), firstNumber(person_id)];
  // Zero counts as not given. The message names the tools that supply ids, so the model can find
  // one and try again.
  if (!channelId && !personId)
    throw new Error('Give a channel_id or a person_id (from list_chats or find_people).');
  // Held between 1 and 50, with 20 when nothing or zero is asked: 200 becomes 50 and -3 becomes 1.
  const count = Math.min(50, Math.max(1, firstNumber(limit) || 20));
  const messages = await fetchConversationMessages({ channelId, personId }, count, signal);
  const summary = counted(messages.length, 'message');
  if (messages.length === 0) return { text: 'No messages in this conversation yet.', summary };
  return {
    text: lines(
      `Last ${messages.length} messages, oldest first:`,
      formatChatLines(messages),
      CHAT_SUMMARY_HINT,
    ),
    summary,
  };
};

/** Where a message was found: a channel, or the chat with the one of its two people who is not the employee. */
function placeOf(result: ChatSearchResult): { name: string; channel?: number; person?: number } {
  const found = row(result);
  const origin = originOf(result);
  const channel = firstNumber(found.group_id, origin?.type === 'group' ? origin.id : undefined);
  // The origin's name is used only when a channel id is known. In a direct chat it may be a
  // person's name, and the next line would take it for a channel.
  const name = stripHtmlToText(found.group_name ?? (channel === undefined ? undefined : origin?.name));
  if (channel !== undefined || name) return { name: name ? `#${name}` : 'a channel', channel };
  const me = getCurrentUserIdentity().employeeId;
  const sender = row(found.sender ?? found.sender_info);
  // The order is the preference: the first id that isn't the employee's own wins. For employee 7,
  // a message received by 7 and sent by 12 gives 12.
  const people = [
    { id: firstNumber(found.other_user_id) },
    { id: firstNumber(found.receiver_id, origin?.id), name: origin?.name },
    { id: firstNumber(found.sender_id, sender.id), name: sender.name ?? found.sender_name },
  ];
  const partner = people.find(({ id }) => id !== undefined && id !== me);
  // The name is looked up apart from the id because the first entry has none. If it supplied 12,
  // the name comes from the receiver or sender entry with id 12.
  const named = people.find(({ id, name }) => name && id === partner?.id)?.name;
  return {
    name: stripHtmlToText(found.chat_name ?? found.conversation_name ?? named) || 'a DM',
    person: partner?.id,
  };
}

function resultLine(found: ChatSearchResult, message: ReadMessage): string {
  // The name goes into the sentence; what is left of the place, a channel or a person, is printed
  // with the message id.
  const { name, ...place } = placeOf(found);
  rememberShown([message]);
  const { id, sender, at, said } = message;
  return `  - ${sender} in ${name} (${formatToolTime(at)}): ${said.slice(0, 220)}${ids({ message: id, ...place })}`;
}

const searchChat: ToolExecutor = async ({ query, chat_type }, { signal }) => {
  const words = firstText(query);
  const asked = {
    query: words,
    chat_type: firstText(chat_type) || 'all',
    type: 'text',
    page: 1,
    per_page: 20,
  };
  const { items: results } = await reading(chatService.searchAllMessages(asked, forModel(signal)));
  if (results.length === 0) return { text: `No messages found for "${words}".`, summary: 'No results' };
  // Fetched after the empty check, so a search without results doesn't wait for it.
  const read = await messageReader();
  return {
    text: lines(
      `Messages matching "${words}" (newest first):`,
      ...results.slice(0, MOST_RESULTS).map((found) => resultLine(found, read(found))),
    ),
    summary: counted(results.length, 'result'),
  };
};

const catchUp: ToolExecutor = async (_, { signal }) => {
  const { groups, contacts } = await reading(chatService.getContacts(forModel(signal)));
  // Channels and direct chats are given the same shape, with one of the two ids undefined, so that
  // they can be sorted together and handed to the same fetch.
  const channels = groups
    .filter(({ is_deleted }) => !is_deleted)
    .map((channel) => ({
      channelId: firstNumber(channel.id),
      personId: undefined,
      name: `#${stripHtmlToText(channel.name)}`,
      unread: firstNumber(channel.unread_count) ?? 0,
    }));
  // A contact without an id is dropped, since its messages could not be asked for.
  const direct = contacts
    .map(readDirect)
    .filter(({ id }) => id !== undefined)
    .map(({ id, name, unread }) => ({ channelId: undefined, personId: id, name: `DM with ${name}`, unread }));
  // The chats with the most unread come first and at most eight are kept. Direct chats lead the
  // list, so on equal counts they stay ahead of channels.
  const chats = [...direct, ...channels]
    .filter(({ unread }) => unread > 0)
    .sort((a, b) => b.unread - a.unread)
    .slice(0, MOST_UNREAD_CHATS);
  if (chats.length === 0)
    return {
      text: "Nothing unread in the user's channels or DMs — they're all caught up.",
      summary: 'All caught up',
    };
  const blocks = await Promise.all(
    chats.map(async ({ name, unread, ...chat }) => {
      const count = Math.min(unread, MOST_UNREAD_MESSAGES);
      // A failed fetch becomes an empty list, so one chat that can't be loaded shows a note and
      // the others still appear.
      const messages = await fetchConversationMessages(chat, count, signal).catch(() => []);
      const said = messages.length > 0 ? formatChatLines(messages) : "  (couldn't load the messages)";
      return `${name} — ${unread} unread:\n${said}`;
    }),
  );
  // Adds up the full unread counts of the chosen chats, not the messages loaded: 40 unread adds 40
  // although 15 are fetched.
  const total = chats.reduce((sum, { unread }) => sum + unread, 0);
  return {
    text: joined('\n\n', [
      `Unread activity (${total} messages in ${chats.length} conversations):`,
      ...blocks,
      CHAT_SUMMARY_HINT,
    ]),
    summary: `${total} unread in ${chats.length} chats`,
  };
};

export const chatReadTools = {
  list_chats: listChats,
  read_chat: readChat,
  search_chat: searchChat,
  catch_up: catchUp,
} satisfies ToolExecutors;
