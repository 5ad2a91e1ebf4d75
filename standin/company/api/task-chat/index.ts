/** The chat of each task: a channel of the chat that is addressed by its task. */
import type { Channel } from '../../demo/channels';
import type { Message } from '../../demo/messages';
import type { Task } from '../../demo/tasks';
import { known } from '../../records';
import { type EmployeeContext, type Endpoints, found, page, Refusal } from '../../server/endpoints';
import { serverTime } from '../../time';
import { chat, chatOfGroup, contentOf, messageRecord, writeMessage } from '../chat';
import { membersOf } from '../chat/members';
import { statusLabel, unreadCounts } from '../tasks/record';
import { maySeeTask, projectOf, rightsOn, taskNamed } from '../tasks/rights';

/**
 * Page size when `per_page` is missing, zero or not a number: `Number('abc')` is NaN, which is
 * falsy and falls through to this.
 */
const PAGE = 50;

/**
 * Resolves the task of the route and its channel in one step. The handlers below go through it
 * before they change anything, so a task without a project or a chat is refused with 404 and stays
 * as it was.
 */
function chatOfTask(context: EmployeeContext): { task: Task; group: Channel } {
  const task = taskNamed(context);
  if (task.project === null || task.chat === null)
    throw new Refusal(404, 'Personal tasks have no chat. Move the task to a project to discuss it.');
  return { task, group: known(context.records.channels, task.chat) };
}

/** What the employee has not cleared, the oldest first. */
const historyOf = ({ records, me }: EmployeeContext, { chat, cleared }: Task): Message[] =>
  records.messages.filter(
    ({ id, group, thread }) => group === chat && thread === null && id > (cleared.get(me.id) ?? 0),
  );

/** Anyone who takes part in the talk hears of what follows. */
function join({ me }: EmployeeContext, task: Task): void {
  // Somebody who is already a member or follower is left alone, so a second message adds no
  // duplicate entry.
  if (!task.members.includes(me.id) && !task.followers.includes(me.id))
    task.followers = [...task.followers, me.id];
}

/** Does with a message of the task what the chat does with every message. */
const asInChat =
  (route: keyof typeof chat) =>
  (context: EmployeeContext): object | Promise<object> => {
    // The message is looked for in this employee's history of this task. An id that belongs to
    // another chat, sits in a thread or was cleared by the employee is therefore not found, even
    // if such a message exists.
    const { task } = chatOfTask(context);
    const message = found(historyOf(context, task), context.params.message);
    // Joining comes before the chat's handler, so the employee is already on the follower list
    // while that handler runs.
    join(context, task);
    const answer = chat[route];
    // A missing route is a mistake in the table below and not in the request, hence a plain Error
    // instead of a Refusal.
    if (!answer) throw new Error(`The chat does not know ${route}`);
    // The chat's handlers read the message from `params.id`, which in a task route holds the task.
    // For `/tasks/901/chat/messages/77` the handler gets `id: '77'`; the body and the rest of the
    // context pass through unchanged.
    return answer({ ...context, params: { id: String(message.id) } });
  };

/**
 * Checks first that the employee has some reaction on the message, so taking it off a second time
 * answers 404. The removal itself is the chat's, reached through `asInChat`, which looks the
 * message up again.
 */
function takeReactionOff(context: EmployeeContext): object | Promise<object> {
  const { me, params } = context;
  const message = found(historyOf(context, chatOfTask(context).task), params.message);
  if (!message.reactions.some(({ employee }) => employee === me.id))
    throw new Refusal(404, 'This reaction is gone.');
  return asInChat('DELETE /chat/messages/:id/reactions')(context);
}

/** Tells the windows of these employees up to which message the chat is empty. */
function tellCleared({ emit }: EmployeeContext, task: Task, last: number, employees: number[]): object {
  const event = { group_id: task.chat, task_id: task.id, cleared_before_id: last };
  for (const id of employees) emit(`private-user_${id}`, 'task_chat_cleared', event);
  return { status: true, data: { cleared_before_id: last } };
}

/**
 * Deletes nothing: it moves this employee's mark on the task, and `historyOf` hides whatever lies
 * at or below that mark. Others keep their view, and only the employee's own windows are told.
 */
function clearForMe(context: EmployeeContext): object {
  const { task } = chatOfTask(context);
  // With messages 5, 8 and 9 in view the mark becomes 9. Clearing again finds an empty history and
  // keeps 9; a chat that never had a message gives 0. This relies on `records.messages` being in
  // ascending order of id.
  const last = historyOf(context, task).at(-1)?.id ?? task.cleared.get(context.me.id) ?? 0;
  task.cleared.set(context.me.id, last);
  return tellCleared(context, task, last, [context.me.id]);
}

/**
 * Removes the messages themselves, for all employees, and with them the pins and threads that
 * point to them. It needs the `can_delete` right on the task.
 */
function clearForEveryone(context: EmployeeContext): object {
  const { records, me } = context;
  const { task, group } = chatOfTask(context);
  if (!rightsOn(records, me, task).can_delete)
    throw new Refusal(403, 'Only who created the task or leads its project can clear its chat.');
  // Chosen by channel alone, unlike `historyOf`, so thread messages and those somebody had cleared
  // go too. The ids are collected before the list is replaced, because pins and threads are
  // matched against them afterwards.
  const gone = new Set(records.messages.filter((message) => message.group === group.id).map(({ id }) => id));
  records.messages = records.messages.filter(({ id }) => !gone.has(id));
  records.pins = records.pins.filter(({ message }) => !gone.has(message));
  records.threads = records.threads.filter(({ parent }) => !gone.has(parent));
  // Goes by who may see the task and not by members and followers, since somebody who merely reads
  // along can have the chat open as well.
  const viewers = records.employees.filter((employee) => maySeeTask(records, employee, task));
  // The 0 covers an empty chat, for which `Math.max` would otherwise give -Infinity. With 4 and 9
  // gone, the windows hear 9.
  return tellCleared(
    context,
    task,
    Math.max(0, ...gone),
    viewers.map(({ id }) => id),
  );
}

/**
 * Routes that act on a single message hand over to the chat's own handlers, so the rules for
 * editing, deleting and reacting live in one place. Listing, sending and clearing are handled here
 * because they depend on the task.
 */
export const taskChat: Endpoints<EmployeeContext> = {
  /** Those in which the employee takes part. */
  'GET /task-chats': (context) => {
    const { records, me } = context;
    // Counted once for the whole list, as the count walks through all messages.
    const unread = unreadCounts(context);
    const chats = records.tasks
      .filter(({ chat, members, followers }) => chat !== null && [...members, ...followers].includes(me.id))
      .flatMap((task) => {
        const messages = historyOf(context, task);
        const last = messages.at(-1);
        // A chat with nothing left to show drops out of the list, so one that was just cleared is
        // absent until the next message.
        if (!last) return [];
        const { message, created_at, sender } = messageRecord(records, last, me.id);
        return {
          task_id: task.id,
          task_title: task.title,
          task_status: statusLabel(task.status),
          project_name: projectOf(records, task)?.name ?? null,
          group_id: task.chat,
          message_count: messages.length,
          unread_count: unread.get(task.id) ?? 0,
          last_message: { message, created_at, sender },
          last_activity: serverTime(last.at),
        };
      });
    return { status: true, data: chats };
  },

  'GET /tasks/:id/chat': (context) => {
    const { records, me } = context;
    const { task, group } = chatOfTask(context);
    return {
      status: true,
      data: {
        group_id: group.id,
        members: membersOf(records, chatOfGroup(group)),
        unread_count: unreadCounts(context).get(task.id) ?? 0,
        can_clear_for_everyone: rightsOn(records, me, task).can_delete,
        task: { id: task.id, title: task.title, project_name: projectOf(records, task)?.name ?? null },
      },
    };
  },

  'GET /tasks/:id/chat/messages': (context) => {
    const { records, me, query } = context;
    const { task } = chatOfTask(context);
    // `historyOf` returns a new array, so reversing it in place leaves the stored order alone.
    // Page 1 holds the latest messages.
    const newestFirst = historyOf(context, task).reverse();
    const { data, ...pagination } = page(newestFirst, query.page, Number(query.per_page) || PAGE);
    return {
      status: true,
      data: {
        messages: data.map((message) => messageRecord(records, message, me.id)),
        pagination,
        unread_count: unreadCounts(context).get(task.id) ?? 0,
      },
    };
  },

  'POST /tasks/:id/chat/send': (context) => {
    const { task, group } = chatOfTask(context);
    // The content is read before the employee joins, so a body refused there leaves the followers
    // unchanged. Joining in turn precedes writing, so the sender already follows the task when the
    // message goes out.
    const content = contentOf(context.body);
    join(context, task);
    const message = writeMessage(context, chatOfGroup(group), content);
    return { status: true, data: messageRecord(context.records, message, context.me.id) };
  },

  'PUT /tasks/:id/chat/messages/:message': asInChat('POST /chat/messages/update/:id'),
  'DELETE /tasks/:id/chat/messages/:message': asInChat('GET /chat/messages/delete/:id'),
  'DELETE /tasks/:id/chat/messages/:message/pin': asInChat('DELETE /chat/messages/:id/unpin'),
  'POST /tasks/:id/chat/messages/:message/reactions': asInChat('POST /chat/messages/:id/reactions'),
  'DELETE /tasks/:id/chat/messages/:message/reactions': takeReactionOff,

  'POST /tasks/:id/chat/clear-for-me': clearForMe,
  'POST /tasks/:id/chat/clear-for-everyone': clearForEveryone,
};
