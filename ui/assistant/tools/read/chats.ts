import { type ChatSearchResult, originOf } from '../../../chat';
import type { ToolExecutor } from '../executor';
import {
  CHAT_SUMMARY_HINT,
  fetchConversationMessages,
  formatChatLines,
  messageReader,
  rememberShown,
  withFiles,
} from '../messages';
import { counted, dataOf, ids, joined, lines, type Row, row, when } from '../phrases';
import { apiPath, assistantGet } from '../request';
import { formatToolTime } from '../times';
import { firstArray, firstNumber, firstText, stripHtmlToText } from '../values';

const MOST_DMS = 30;
const MOST_UNREAD_CHATS = 8;
const MOST_UNREAD_MESSAGES = 15;
const MOST_RESULTS = 20;

const readDirect = (chat: Row) => ({
  id: firstNumber(row(chat.participant).id, chat.employee_id, chat.employeeId, chat.id),
  name: stripHtmlToText(chat.name ?? row(chat.participant).name),
  unread: firstNumber(chat.unread_count) ?? 0,
  last: stripHtmlToText(row(chat.last_message).message ?? chat.last_message).slice(0, 60),
});

const directChats = (data: Row) => firstArray<Row>(data.contacts, data.conversations);

const listChats: ToolExecutor = async (_, { signal }) => {
  const data = dataOf(await assistantGet('/employee/chat/contacts', signal));
  const channels = firstArray<Row>(data.groups)
    .filter(
      ({ is_deleted, membership_status }) => !is_deleted && (membership_status ?? 'active') === 'active',
    )
    .map((channel) => {
      const known =
        channel.member_count ?? (Array.isArray(channel.members) ? channel.members.length : undefined);
      const members = when(known, (count) => ` — ${count} members`);
      const readOnly = channel.can_send_message === false ? ' (read-only)' : '';
      return `  - #${stripHtmlToText(channel.name)}${members}${readOnly}${ids({ channel: channel.id })}`;
    });
  const direct = directChats(data)
    .slice(0, MOST_DMS)
    .map(readDirect)
    .filter(({ name }) => name)
    .map(
      ({ id, name, unread, last }) =>
        `  - ${name}${unread ? ` (${unread} unread)` : ''}${when(last, (text) => ` — last: "${text}"`)}${ids({ person: id })}`,
    );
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
  if (!channelId && !personId)
    throw new Error('Give a channel_id or a person_id (from list_chats or find_people).');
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

function resultLine(found: Row, text: string): string {
  const { id, message_id, group_id, created_at } = found;
  const origin = originOf(found as unknown as ChatSearchResult);
  const isChannel = origin?.type === 'group' || Boolean(group_id);
  const chat = stripHtmlToText(found.group_name ?? origin?.name ?? found.chat_name);
  const sender =
    stripHtmlToText(row(found.sender ?? found.sender_info).name ?? found.sender_name) || 'Someone';
  const said = text.slice(0, 220);
  rememberShown([{ id: Number(id ?? message_id), text: withFiles(text, found) }]);
  const where = chat ? `${isChannel ? '#' : ''}${chat}` : isChannel ? 'a channel' : 'a DM';
  const known = ids({
    message: id ?? message_id,
    channel: isChannel ? (group_id ?? origin?.id) : undefined,
    person: isChannel ? undefined : (found.other_user_id ?? origin?.id),
  });
  return `  - ${sender} in ${where} (${formatToolTime(firstText(created_at))}): ${said}${known}`;
}

const searchChat: ToolExecutor = async ({ query, chat_type }, { signal }) => {
  const words = firstText(query);
  const type = firstText(chat_type) || 'all';
  const path = apiPath`/employee/chat/search?query=${words}&chat_type=${type}&per_page=20&page=1&type=text`;
  const reply = row(await assistantGet(path, signal));
  const data = row(reply.data);
  const results = firstArray<Row>(data.data, data.messages, data.results, reply.data);
  if (results.length === 0) return { text: `No messages found for "${words}".`, summary: 'No results' };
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
  const data = dataOf(await assistantGet(`/employee/chat/contacts?_=${Date.now()}`, signal));
  const channels = firstArray<Row>(data.groups)
    .filter(({ is_deleted }) => !is_deleted)
    .map((channel) => ({
      channelId: firstNumber(channel.id),
      personId: undefined,
      name: `#${stripHtmlToText(channel.name)}`,
      unread: firstNumber(channel.unread_count) ?? 0,
    }));
  const direct = directChats(data)
    .map(readDirect)
    .filter(({ id }) => id !== undefined)
    .map(({ id, name, unread }) => ({ channelId: undefined, personId: id, name: `DM with ${name}`, unread }));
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
      const messages = await fetchConversationMessages(chat, count, signal).catch(() => []);
      const said = messages.length > 0 ? formatChatLines(messages) : "  (couldn't load the messages)";
      return `${name} — ${unread} unread:\n${said}`;
    }),
  );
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

export const chatReadTools: Record<string, ToolExecutor> = {
  list_chats: listChats,
  read_chat: readChat,
  search_chat: searchChat,
  catch_up: catchUp,
};
