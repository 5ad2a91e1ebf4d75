import { normalizeTypography } from '../../../core/text';
import type { ToolExecutor, ToolExecutors } from '../executor';
import { loadMentions } from '../mentions';
import { counted, type Row, row } from '../phrases';
import { apiPath, assistantApiRequest, assistantGet } from '../request';
import { firstArray, firstNumber, firstText } from '../values';

const MOST_TARGETS = 20;

/** A message as it is sent. */
export const prepare = async (message: unknown): Promise<string> =>
  (await loadMentions()).encode(normalizeTypography(String(message ?? '')));

const sendChatMessage: ToolExecutor = async ({ channel_id, person_id, message }, { signal }) => {
  const written = await prepare(message);
  signal.throwIfAborted();
  const reply = channel_id
    ? await assistantApiRequest<Row>(
        'POST',
        '/employee/chat/group/send',
        { group_id: channel_id, message: written, reply_to: null },
        signal,
      )
    : await assistantApiRequest<Row>(
        'POST',
        '/employee/chat/send',
        { receiver_id: person_id, message: written },
        signal,
      );
  const data = row(row(reply).data);
  const id = firstNumber(data.id, row(data.data).id, row(data.message).id);
  return {
    text: 'Message sent.',
    summary: 'Sent',
    undo:
      id === undefined
        ? undefined
        : {
            label: 'Unsend',
            async run() {
              const ofChannel = channel_id ? '/group' : '';
              await assistantApiRequest('GET', `/employee/chat/messages/delete/${id}${ofChannel}`);
              return 'Message deleted.';
            },
          },
  };
};

export const replyInThread: ToolExecutor = async ({ message_id, message }, { signal }) => {
  const written = await prepare(message);
  const id = String(message_id);
  const path = apiPath`/employee/chat/messages/${id}/thread`;
  const { data } = row(await assistantGet<Row>(path, signal).catch(() => undefined));
  const found = row(data);
  const thread = firstNumber(row(found.thread).id, found.id, found.thread_id) ?? 0;
  signal.throwIfAborted();
  if (thread > 0)
    await assistantApiRequest('POST', `/employee/chat/threads/${thread}/reply`, { message: written }, signal);
  else
    await assistantApiRequest(
      'POST',
      '/employee/chat/threads',
      { message_id: Number(id), reply_message: written },
      signal,
    );
  return { text: 'Replied in the thread.', summary: 'Replied' };
};

const forwardMessage: ToolExecutor = async (input, { signal }) => {
  const targets = [
    ...firstArray(input.to_channel_ids).map((id) => ({ group_id: Number(id) })),
    ...firstArray(input.to_person_ids).map((id) => ({ receiver_id: Number(id) })),
  ];
  if (targets.length === 0) throw new Error('Choose at least one channel or person to forward to.');
  if (targets.length > MOST_TARGETS) throw new Error('You can forward to at most 20 chats at once.');
  const caption = normalizeTypography(firstText(input.caption)).trim() || undefined;
  const body = { message_id: input.message_id, targets, caption };
  await assistantApiRequest('POST', '/employee/chat/messages/forward', body, signal);
  return {
    text: `Forwarded to ${counted(targets.length, 'chat')}.`,
    summary: `Forwarded to ${targets.length}`,
  };
};

const pinChatMessage: ToolExecutor = async ({ message_id, channel_id, person_id }, { signal }) => {
  const path = apiPath`/employee/chat/messages/${String(message_id)}`;
  const body = channel_id ? { group_id: channel_id } : { receiver_id: person_id };
  await assistantApiRequest('POST', `${path}/pin`, body, signal);
  return {
    text: 'Pinned.',
    summary: 'Pinned',
    undo: {
      label: 'Unpin',
      async run() {
        await assistantApiRequest('DELETE', `${path}/unpin`, body);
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
