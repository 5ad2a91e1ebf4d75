/** What a strict server refuses or takes more narrowly than the plain one. */
import { chatOf, directChat, groupChat, historyOf, readableMessage } from '../api/chat/chats';
import { markRead } from '../api/chat/read-marks';
import { type EmployeeContext, found, invalid } from '../server/endpoints';
import { without } from './rules';

type Answer = object | Promise<object>;
/**
 * A demand stands before the plain answer. It may throw, call `answer` with the context or a
 * changed copy of it, or reply by itself without calling it.
 */
type Demand = (context: EmployeeContext, answer: (context: EmployeeContext) => Answer) => Answer;

const MOST_AFTER = 15;

/**
 * Takes a function and not a chat, because the chat depends on the request. It is looked up only
 * when after_id is given.
 */
const ofItsChat =
  (chatIn: (context: EmployeeContext) => ReturnType<typeof directChat>): Demand =>
  (context, answer) => {
    const { records, me, query } = context;
    // Without after_id nothing is demanded, so a limit above 15 passes on to the plain answer.
    if (!query.after_id) return answer(context);
    // The result is not used; the lookup matters for the refusal when the id is not in the history
    // of this chat.
    found(historyOf(records, me, chatIn(context)), query.after_id);
    // 15 passes and 16 is refused. A missing limit becomes NaN, which is not greater than
    // anything, so it passes as well.
    if (Number(query.limit) > MOST_AFTER)
      throw invalid({ limit: [`The limit may not be greater than ${MOST_AFTER}.`] });
    return answer(context);
  };

export const demands: Record<string, Demand> = {
  'GET /chat/messages/:partner': ofItsChat((context) => directChat(context, context.params.partner)),
  'GET /chat/group/messages/:id': ofItsChat((context) => groupChat(context, context.params.id)),

  /** `dm` means all conversations of two, whoever else is named. */
  'POST /chat/messages/mark-all-read': (context, answer) =>
    answer({ ...context, body: without(context.body, 'contact_id', 'receiver_id', 'partner_id') }),

  /** That one, and none before it. */
  'POST /chat/messages/:id/read': (context, answer) => {
    const message = readableMessage(context, context.params.id);
    // Replies in a thread and one's own messages are left to the plain answer.
    if (message.thread !== null || message.sender === context.me.id) return answer(context);
    // The list holds this one message. The plain answer is not called after this, so the mark has
    // to be set here.
    markRead(context, chatOf(context.records, message), [message]);
    return { status: true, message: 'Message marked as read.' };
  },
};
