/** Which realtime channels belong to an employee. */
import { chatOf } from '../api/chat';
import { maySeeTask } from '../api/tasks/rights';
import { type Employee, known, type Person, type Records } from '../records';

/**
 * The id is what follows the prefix in a channel's name, always a text, so rules turn the ids of
 * records into texts before they compare.
 */
type Rule = (id: string, me: Employee, person: Person, records: Records) => boolean;

const mine: Rule = (id, me) => id === String(me.id);
const myCompany: Rule = (id, me) => id === String(me.workspace);
/** The chat of a task can be followed by everybody who sees the task. */
const myGroup: Rule = (id, me, _, records) => {
  const channel = records.channels.find((candidate) => id === String(candidate.id));
  // A group of no task leaves this undefined, and then only membership lets somebody in.
  const task = records.tasks.find((candidate) => candidate.id === channel?.task);
  return Boolean(channel?.members.includes(me.id) || (task && maySeeTask(records, me, task)));
};
const myThread: Rule = (id, me, _, records) => {
  const thread = records.threads.find((candidate) => id === String(candidate.id));
  // A thread has no members of its own here: those of the chat that holds its parent message may
  // follow it.
  return Boolean(thread && chatOf(records, known(records.messages, thread.parent)).members.includes(me.id));
};

/**
 * Keys are compared with the start of a channel's name in this order. None begins with another
 * now; a longer key that does would have to stand ahead of the shorter one.
 */
const rules: Record<string, Rule> = {
  'private-user_': mine,
  'private-message_reaction.': mine,
  'private-message_mention.': mine,
  'private-employee-notifications.': mine,
  'private-activity.': mine,
  'private-company_': myCompany,
  'private-task-assigned.': myCompany,
  'presence-company_': myCompany,
  'private-group_': myGroup,
  'presence-group_': myGroup,
  'private-task_chat_': myGroup,
  'private-thread_': myThread,
  'private-conversation_dm_': (id, me) => id.split('_').includes(String(me.id)),
  'private-workspace-user_': (id, _, person) => id === String(person.id),
  'private-call_': (id, me, _, { calls }) =>
    calls.some((call) => id === String(call.id) && call.participants.has(me.id)),
};

export function mayEnter(channel: string, me: Employee, person: Person, records: Records): boolean {
  // For `private-group_501` this finds `private-group_`, and the rule gets "501". A name with no
  // known prefix is refused.
  const prefix = Object.keys(rules).find((start) => channel.startsWith(start));
  return prefix !== undefined && Boolean(rules[prefix]?.(channel.slice(prefix.length), me, person, records));
}
