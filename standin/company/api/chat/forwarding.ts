/** Passing a message on to other chats. */
import { type Body, type EmployeeContext, type Endpoints, invalid } from '../../server/endpoints';
import { chatNamedIn, mustWrite, readableMessage } from './chats';
import { messageRecord } from './message-record';
import { writeMessage } from './sending';

const MOST = 20;

export const forwarding: Endpoints<EmployeeContext> = {
  'POST /chat/messages/forward': (context) => {
    const { records, me, body } = context;
    const original = readableMessage(context, body.message_id);
    if (original.deleted) throw invalid({ message_id: ['The message was deleted.'] });
    // Anything but an array counts as no targets and is refused below.
    const targets: Body[] = Array.isArray(body.targets) ? body.targets : [];
    // Counted before duplicates are dropped, so 21 targets are refused even if they all name one
    // chat.
    if (!targets.length || targets.length > MOST)
      throw invalid({ targets: [`Choose between 1 and ${MOST} chats.`] });
    // Keyed by chat id, so a chat named twice, say once by receiver_id and once by contact_id,
    // gets the message once.
    const chats = new Map(
      targets.map((target) => chatNamedIn(context, target)).map((chat) => [chat.id, chat]),
    );
    // All chats are checked before the first message is written; one refusal then leaves nothing
    // half sent.
    for (const chat of chats.values()) mustWrite(chat, me);

    const { id, sender, group, text, type, attachments } = original;
    // The new message keeps the id, sender and group of the original beside its own copy of the
    // text.
    const forwarded = { message: id, sender, group, text, caption: `${body.caption ?? ''}`.trim() };
    const messages = [...chats.values()].map((chat) =>
      writeMessage(context, chat, { text, type, attachments, forwarded }),
    );
    return {
      status: true,
      data: {
        forwarded_count: messages.length,
        messages: messages.map((message) => messageRecord(records, message, me.id)),
      },
    };
  },
};
