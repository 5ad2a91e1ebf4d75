/** Changing and taking back one's own messages. */
import type { Message } from '../../demo/messages';
import { type EmployeeContext, type Endpoints, invalid, Refusal, texts } from '../../server/endpoints';
import { serverTime } from '../../time';
import { chatOf, mustWrite, readableMessage } from './chats';

/** A message that the sender of the request wrote, in a chat where they may still write. */
export function ownMessage(context: EmployeeContext, id: unknown): Message {
  const message = readableMessage(context, id);
  if (message.sender !== context.me.id) throw new Refusal(403, 'This message is not yours.');
  mustWrite(chatOf(context.records, message), context.me);
  return message;
}

export function changeText(message: Message, text: string): void {
  if (message.deleted) throw invalid({ message: ['The message was deleted.'] });
  message.text = text;
  message.edited = true;
}

/** Empties a message, which leaves a mark where it stood. Returns the files that it had. */
export function takeBack(message: Message, now: Date): Message['attachments'] {
  const files = message.attachments;
  Object.assign(message, { deleted: now, text: '', attachments: [], reactions: [] });
  return files;
}

function remove(context: EmployeeContext): object {
  const { records, me, now, params, emit } = context;
  const message = ownMessage(context, params.id);
  // The answer to an earlier try may have been lost.
  if (message.deleted) return { status: true, message: 'Message deleted.' };
  const files = takeBack(message, now);
  const chat = chatOf(records, message);
  emit(chat.channel, 'message_deleted', {
    message_id: message.id,
    sender_id: me.id,
    created_at: serverTime(message.at),
    file_url: files[0]?.file_url ?? null,
    attachments: files.map(({ file_url }) => ({ file_url, key_path: file_url })),
    ...chat.place,
  });
  return { status: true, message: 'Message deleted.' };
}

export const editing: Endpoints<EmployeeContext> = {
  'POST /chat/messages/update/:id': (context) => {
    const { records, me, now, body, params, emit } = context;
    const message = ownMessage(context, params.id);
    changeText(message, texts(body, 'message').message);
    const chat = chatOf(records, message);
    emit(chat.channel, 'message_edited', {
      message_id: message.id,
      new_content: message.text,
      sender_id: me.id,
      created_at: serverTime(message.at),
      edited_at: serverTime(now),
      ...chat.place,
    });
    return { status: true, message: 'Message updated.' };
  },

  'GET /chat/messages/delete/:id': remove,
  'GET /chat/messages/delete/:id/group': remove,
};
