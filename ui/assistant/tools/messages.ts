/** Chat messages as the tools show them to the model. */
import { chatReader, chatService, contentsOf, type MessageAttachment, transformMessage } from '../../chat';
import { forgetOnWorkspaceChange } from '../../core/data/workspace';
import { withoutMarksOfText } from '../../core/text/plain-signs';
import { loadMentions } from './mentions';
import { joined, row } from './phrases';
import { forModel, reading } from './request';
import { formatToolTime, toolTimeMs } from './times';
import { firstNumber, firstText, stripHtmlToText } from './values';

export interface FlatChatMessage {
  id: number;
  senderId?: number;
  sender: string;
  /** What was said, and the files that came with it. */
  text: string;
  at: string;
  isAgent: boolean;
  threadCount: number;
}

/** A message as it is read, whichever way the server has sent it. */
export interface ReadMessage extends FlatChatMessage {
  /** In one line, without its files. */
  said: string;
  /** The same with its own lines. */
  written: string;
  isEdited: boolean;
}

/** A recording has no name that tells anything. */
function nameFile({ type = '', file_name }: MessageAttachment): string {
  if (type === 'voice') return '[voice]';
  const kind = ['image', 'video', 'audio'].includes(type) ? type : 'file';
  return `[${joined(': ', [kind, file_name])}]`;
}

/** Returns how to read a message: people are known by name only once they are loaded. */
export async function messageReader(): Promise<(message: unknown) => ReadMessage> {
  const { decode } = await loadMentions();
  return (given) => {
    const sent = row(given);
    const { message = sent.reply_message } = sent;
    const read = transformMessage({ ...sent, message } as Parameters<typeof transformMessage>[0]);
    const written = decode(withoutMarksOfText(read.message), sent.mentions_data);
    const said = stripHtmlToText(written);
    const files = contentsOf(read).map(nameFile);
    return {
      id: firstNumber(sent.id, sent.message_id) ?? Number.NaN,
      senderId: firstNumber(read.sender_id),
      sender: read.name === 'Unknown' ? 'Someone' : read.name,
      said,
      written,
      text: joined(' ', [said, ...files]),
      at: firstText(sent.created_at),
      isAgent: sent.sender_type === 'agent',
      isEdited: read.is_edited === true,
      threadCount: firstNumber(sent.thread_count, sent.replies_count, read.thread_count) ?? 0,
    };
  };
}

/** The oldest first. */
export async function normalizeAssistantChatMessages(
  messages: readonly unknown[],
): Promise<FlatChatMessage[]> {
  const read = await messageReader();
  return messages
    .map(read)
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
  channelId?: number;
  personId?: number;
}

/** As many come after a message at once. */
const AFTER = 15;
const EVER = { start_date: '1970-01-01 00:00:00', end_date: '9999-12-31 23:59:59' };

/**
 * The newest messages of a channel or of the chat with a colleague, the oldest first. The first page of a chat counts as
 * read by the employee, for whom nobody has opened it: so the newest are asked for as those that follow an older page.
 */
export async function fetchConversationMessages(
  { channelId, personId }: Conversation,
  count: number,
  signal?: AbortSignal,
): Promise<FlatChatMessage[]> {
  const asked = forModel(signal);
  const chat = chatReader({ groupId: channelId, partner: personId }, asked);
  const read = async (answer: Promise<{ messages: readonly unknown[] }>): Promise<FlatChatMessage[]> =>
    normalizeAssistantChatMessages((await reading(answer)).messages);
  const pages = Array.from({ length: Math.max(1, Math.ceil(count / AFTER) - 1) }, (_, index) => index + 2);
  const older = await Promise.all(pages.map((page) => read(chat.page(page, AFTER))));
  const last = older[0]?.at(-1);
  // A short chat has no other page: all of it was written at some time.
  const place = channelId ? { group_id: channelId } : { receiver_id: personId };
  const all = async () => ({
    messages: await chatService.getMessagesBetweenDates({ ...EVER, ...place }, asked),
  });
  const newest = await read(last ? chat.after(last.id) : all());
  return [...older.reverse().flat(), ...newest].slice(-count);
}
