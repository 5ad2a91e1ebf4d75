/** Chat messages as the tools show them to the model. */
import { forgetOnWorkspaceChange } from '../../core/data/workspace';
import { loadMentions } from './mentions';
import { apiPath, assistantGet } from './request';
import { formatToolTime, toolTimeMs } from './times';
import { firstArray, firstNumber, stripHtmlToText } from './values';

export interface FlatChatMessage {
  id: number;
  senderId?: number;
  sender: string;
  text: string;
  at: string;
  isAgent: boolean;
  threadCount: number;
}

type Row = Record<string, unknown>;

/** What was said, with the files that came with it. */
export function withFiles(said: string, { attachments, type, file_name }: Row): string {
  const files = firstArray<Row>(attachments);
  const known = files.length > 0 || (said && !file_name) ? files : [{ type, file_name }];
  const named = known
    .filter((file) => file.type && file.type !== 'text')
    .map((file) => `[${file.type}${file.file_name ? `: ${file.file_name}` : ''}]`);
  return [said, ...named].filter(Boolean).join(' ');
}

function readMessage(row: Row, said: string): FlatChatMessage {
  const sender = row.sender as Row | undefined;
  const info = row.sender_info as Row | undefined;
  return {
    id: firstNumber(row.id) ?? Number.NaN,
    senderId: firstNumber(row.sender_id, sender?.id),
    sender: stripHtmlToText(sender?.name ?? info?.name ?? row.sender_name ?? row.name) || 'Someone',
    text: withFiles(said, row),
    at: String(row.created_at ?? ''),
    isAgent: row.sender_type === 'agent',
    threadCount: firstNumber(row.thread_count, row.replies_count) ?? 0,
  };
}

/** Returns how to read what a message says. */
export async function messageReader(): Promise<(message: Row) => string> {
  const { decode } = await loadMentions();
  return ({ message, reply_message, mentions_data }) =>
    decode(stripHtmlToText(message ?? reply_message), mentions_data);
}

/** The oldest first. */
export async function normalizeAssistantChatMessages(
  messages: readonly unknown[],
): Promise<FlatChatMessage[]> {
  const read = await messageReader();
  return messages
    .map((given) => (given ?? {}) as Row)
    .map((row) => readMessage(row, read(row)))
    .filter(({ id }) => Number.isFinite(id))
    .sort((a, b) => toolTimeMs(a.at) - toolTimeMs(b.at) || a.id - b.id);
}

const TAGGED =
  '  (Messages tagging @rivive are requests. Describe them as "asked Rivive to …" — don\'t say it was done unless Rivive\'s own reply above says so.)';

/** What the model has been shown, by the message's id: the card of an action says which one is meant. */
const shown = new Map<number, string>();
forgetOnWorkspaceChange(() => shown.clear());

export function rememberShown(messages: readonly Pick<FlatChatMessage, 'id' | 'text'>[]): void {
  for (const { id, text } of messages) shown.set(id, text);
}
export const shownMessage = (id: number): string | undefined => shown.get(id);

export function formatChatLines(messages: readonly FlatChatMessage[]): string {
  rememberShown(messages);
  const lines = messages.map(({ id, sender, text, at, isAgent, threadCount }) => {
    const replies = threadCount > 0 ? ` [${threadCount} thread replies]` : '';
    return `  ${isAgent ? 'Rivive' : sender} (${formatToolTime(at)}): ${text}${replies}  [message id ${id}]`;
  });
  const isTagged = messages.some(({ isAgent, text }) => !isAgent && /@rivive/i.test(text));
  return [...lines, ...(isTagged ? [TAGGED] : [])].join('\n');
}

export const CHAT_SUMMARY_HINT =
  '(If the user asked for a summary or catch-up: describe what was discussed — the main topics, decisions, problems and open questions — in a few sentences or short grouped bullets, naming who raised what. Do NOT go message by message. Only if they asked to list or show the messages, use a table: Time | Who | What. Never show ids.)';

interface Conversation {
  channelId?: number | string;
  personId?: number | string;
}

/** As many come after a message at once. */
const AFTER = 15;
const EVER = 'start_date=1970-01-01 00:00:00&end_date=9999-12-31 23:59:59';

/**
 * The newest messages of a channel or of the chat with a colleague, the oldest first. The first page of a chat counts as
 * read by the employee, for whom nobody has opened it: so the newest are asked for as those that follow an older page.
 */
export async function fetchConversationMessages(
  { channelId, personId }: Conversation,
  count: number,
  signal?: AbortSignal,
): Promise<FlatChatMessage[]> {
  const path = channelId
    ? apiPath`/employee/chat/group/messages/${channelId}`
    : apiPath`/employee/chat/messages/${personId ?? ''}`;
  const read = async (address: string): Promise<FlatChatMessage[]> => {
    const reply = await assistantGet<Row>(address, signal);
    const data = (reply?.data ?? reply) as Row;
    const messages = data?.messages as Row | undefined;
    return normalizeAssistantChatMessages(
      firstArray(messages?.data, messages, data?.data, data?.timeline, data),
    );
  };
  const pages = Array.from({ length: Math.max(1, Math.ceil(count / AFTER) - 1) }, (_, index) => index + 2);
  const older = await Promise.all(pages.map((page) => read(`${path}?page=${page}&per_page=${AFTER}`)));
  const last = older[0]?.at(-1);
  // A short chat has no other page: all of it was written at some time.
  const place = channelId ? `group_id=${channelId}` : `receiver_id=${personId}`;
  const newest = await read(
    last
      ? `${path}?after_id=${last.id}&limit=${AFTER}`
      : `/employee/chat/search-messages?${encodeURI(EVER)}&${place}`,
  );
  return [...older.reverse().flat(), ...newest].slice(-count);
}
