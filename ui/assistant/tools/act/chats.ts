/*
 * Sends, forwards and pins chat messages for the assistant. A tool turns the model's ids into a
 * chat, makes the request through `changing` or `changingOnce`, and returns a text, a short
 * summary and, where it can be taken back, an undo. `prepare`, `say` and `unsend` are exported
 * because the task tools write in chats by the same path.
 */
import { type ChatId, changeMessage, deliver, forwarding, pinMessage, unpinMessage } from '../../../chat';
import { buildDmConversationId } from '../../../core/realtime';
import { getSessionEmployee } from '../../../core/session';
import { normalizeTypography } from '../../../core/text';
import type { ToolInput, ToolUndo } from '../../core/types';
import type { ToolExecutor, ToolExecutors } from '../executor';
import { loadMentions } from '../mentions';
import { shownMessage } from '../messages';
import { counted } from '../phrases';
import { changing, changingOnce } from '../request';
import { firstArray, firstText } from '../values';

/**
 * The refusal in `forwardMessage` spells this number out, so the two have to change together.
 */
const MOST_TARGETS = 20;

/**
 * Without a signed-in employee this is 0.
 */
const me = (): number => getSessionEmployee()?.id ?? 0;

/** Where both are given, it is the channel. */
const chatIn = ({ channel_id, person_id }: ToolInput): ChatId =>
  channel_id
    ? { groupId: Number(channel_id) }
    : { conversationId: buildDmConversationId(me(), Number(person_id)) };

/** A message as it is sent. */
export const prepare = async (message: unknown): Promise<string> =>
  (await loadMentions()).encode(normalizeTypography(String(message ?? '')));

/** Sends a message as the employee does: it is in its chat at once. Returns its id. */
export async function say(chat: ChatId, message: unknown, signal: AbortSignal): Promise<number> {
  const written = await prepare(message);
  // Loading the mentions takes time. Work that was aborted meanwhile stops here, before anything
  // is sent.
  signal.throwIfAborted();
  // Made of the chat and the encoded text: the same words in another chat, or other words in the
  // same chat, give another key.
  const key = `message ${JSON.stringify(chat)} ${written}`;
  return changingOnce(key, () => (text: string) => deliver(chat, text), written);
}

/**
 * Holds the chat and id of the message that was sent, so it removes that one whatever is open by
 * then.
 */
export const unsend = (chat: ChatId, id: number): ToolUndo => ({
  label: 'Unsend',
  async run() {
    await changing(changeMessage.remove(chat, String(id)));
    return 'Message deleted.';
  },
});

const sendChatMessage: ToolExecutor = async (input, { signal }) => {
  const chat = chatIn(input);
  const id = await say(chat, input.message, signal);
  return { text: 'Message sent.', summary: 'Sent', undo: unsend(chat, id) };
};

/**
 * A thread is addressed by the message it hangs on, so no channel or person is needed. No undo is
 * offered.
 */
const replyInThread: ToolExecutor = async ({ message_id, message }, { signal }) => {
  await say({ threadOf: String(message_id) }, message, signal);
  return { text: 'Replied in the thread.', summary: 'Replied' };
};

const forwardMessage: ToolExecutor = async (input) => {
  const targets = [
    ...firstArray(input.to_channel_ids).map((id) => ({ group_id: Number(id) })),
    ...firstArray(input.to_person_ids).map((id) => ({ receiver_id: Number(id) })),
  ];
  if (targets.length === 0) throw new Error('Choose at least one channel or person to forward to.');
  // Channels and people count together: 12 channels and 9 people make 21 and are refused.
  if (targets.length > MOST_TARGETS) throw new Error('You can forward to at most 20 chats at once.');
  const id = Number(input.message_id);
  const what = { targets, caption: firstText(input.caption) };
  // The key covers targets and caption, so forwarding the same message with another caption counts
  // as another action.
  await changingOnce(`forward ${id} ${JSON.stringify(what)}`, () => forwarding(id), what);
  return {
    text: `Forwarded to ${counted(targets.length, 'chat')}.`,
    summary: `Forwarded to ${targets.length}`,
  };
};

const pinChatMessage: ToolExecutor = async (input) => {
  // Fixed once, so that the undo unpins the same message in the same chat.
  const [chat, id] = [chatIn(input), String(input.message_id)];
  await changing(pinMessage(chat, id, { message: shownMessage(Number(id)), currentUserId: me() }));
  return {
    text: 'Pinned.',
    summary: 'Pinned',
    undo: {
      label: 'Unpin',
      async run() {
        await changing(unpinMessage(chat, id, me()));
        return 'Unpinned.';
      },
    },
  };
};

export const chatActionTools = {
  send_chat_message: sendChatMessage,
  reply_in_thread: replyInThread,
  forward_message: forwardMessage,
  pin_chat_message: pinChatMessage,
} satisfies ToolExecutors;
