/** What employees were told of before the day began, drawn from the other demo data so that every entry leads somewhere. */
import { mentionsIn } from '../mentions';
import { minutesAfter } from '../time';
import { type Announcement, announcements } from './announcements';
import { thisWeek } from './calendar';
import { channels } from './channels';
import type { Message } from './messages';
import { employees, people } from './people';
import { type Task, tasks } from './tasks';
import { writtenChats } from './written-chats';

export interface Activity {
  id: number;
  /** Whom it concerns. */
  employee: number;
  /** The id of the employee who caused it. */
  actor: number | null;
  title: string;
  /** What was written, or the name of what it is about. */
  message: string;
  /** What it leads to. */
  data: { type: string; [field: string]: unknown };
  read: boolean;
  at: Date;
}

export type Told = Pick<Activity, 'employee' | 'actor' | 'title' | 'message' | 'data'>;

/** Where a message stands, as every activity about one says it; a reply is found at the message it answers. */
export const placeOf = ({ id, thread, group, sender, receiver }: Message, parent: number) => ({
  message_id: parent,
  ...(thread !== null && { thread_id: thread, reply_id: id }),
  group_id: group,
  conversation_id: group ? null : `dm_${[sender, receiver ?? 0].sort((a, b) => a - b).join('_')}`,
});

/** What those hear who are mentioned in a message that they were sent. */
export function mentionsOf(
  message: Message,
  from: string,
  group: { name: string } | null | undefined,
  parent = message.id,
): Told[] {
  const named = mentionsIn(message.text).map(({ who }) => who);
  const receivers = [...message.readers.keys()];
  const everyone = named.includes('all');
  return receivers
    .filter((employee) => everyone || named.includes(employee))
    .map((employee) => ({
      employee,
      actor: message.sender,
      title: `${from} mentioned ${named.includes(employee) ? 'you' : 'everyone'}${group ? ` in ${group.name}` : ''}`,
      message: message.text,
      data: { type: 'message_mention', mentioner_id: message.sender, ...placeOf(message, parent) },
    }));
}

/** What the author of a message hears when somebody reacts to it. */
export const reactionTo = (
  message: Message,
  reactor: number,
  from: string,
  emoji: string,
  parent = message.id,
): Told => ({
  employee: message.sender,
  actor: reactor,
  title: `${from} reacted ${emoji} to your message`,
  message: message.text,
  data: {
    type: 'message_reaction',
    emoji,
    reactor_id: reactor,
    reactor_name: from,
    ...placeOf(message, parent),
  },
});

/** What those hear who wrote in a thread before, the author of its message first. */
export function replyTo(parent: Message, reply: Message, others: Message[], from: string): Told[] {
  const writers = new Set([parent, ...others].map(({ sender }) => sender));
  return [...writers]
    .filter((employee) => reply.readers.has(employee))
    .map((employee) => ({
      employee,
      actor: reply.sender,
      title: `${from} replied ${employee === parent.sender ? 'to your message' : 'in a thread'}`,
      message: reply.text,
      data: { type: 'thread_reply', replier_id: reply.sender, ...placeOf(reply, parent.id) },
    }));
}

export const assignmentOf = (
  { id, identifier, title }: Task,
  employee: number,
  assigner: number,
  from: string,
): Told => ({
  employee,
  actor: assigner,
  title: `${from} assigned you a task`,
  message: identifier ? `${identifier} ${title}` : title,
  data: { type: 'task_assigned', task_id: id },
});

export const newsOf = ({ id, title, author }: Announcement, employee: number): Told => ({
  employee,
  actor: null,
  title: `Announcement by ${author}`,
  message: title,
  data: { type: 'announcement_created', announcement_id: id },
});

export function activities(now: Date): Activity[] {
  const staff = employees(now);
  const folk = people();
  const nameOf = (id: number) => {
    const person = staff.find((employee) => employee.id === id)?.person;
    return folk.find((one) => one.id === person)?.name ?? '';
  };
  const { messages, threads } = writtenChats(now);
  const groups = channels(now);
  /** A reply is found at the message that it answers. */
  const shownAt = ({ thread }: Message) => threads.find(({ id }) => id === thread)?.parent;

  const mentions = messages.flatMap((message) => {
    const group = groups.find(({ id }) => id === message.group);
    return mentionsOf(message, nameOf(message.sender), group, shownAt(message)).map((told) => ({
      ...told,
      at: message.at,
    }));
  });
  const reactions = messages.flatMap((message) =>
    message.reactions.map(({ employee, emoji }) => ({
      ...reactionTo(message, employee, nameOf(employee), emoji, shownAt(message)),
      at: minutesAfter(message.at, 1),
    })),
  );
  const assignments = tasks(now).flatMap((task) => {
    const [first = 0, ...others] = task.members;
    return others.map((employee) => ({
      ...assignmentOf(task, employee, first, nameOf(first)),
      at: task.created,
    }));
  });
  const invitations = thisWeek(now).flatMap(({ id, title, host, people: invited, meeting }, index) =>
    [...invited.keys()]
      .filter((employee) => employee !== host)
      .map((employee) => ({
        employee,
        actor: host,
        title: `${nameOf(host)} invited you to a meeting`,
        message: title,
        data: { type: 'meeting_invitation', event_id: id, meeting_id: meeting?.id },
        at: minutesAfter(now, -(20 + 7 * index) * 60),
      })),
  );
  const news = announcements(now).flatMap((announcement) =>
    staff
      .filter(
        ({ id, workspace }) => workspace === announcement.workspace && nameOf(id) !== announcement.author,
      )
      .map(({ id }) => ({ ...newsOf(announcement, id), at: announcement.at })),
  );
  return [...mentions, ...reactions, ...assignments, ...invitations, ...news]
    .sort((one, other) => one.at.getTime() - other.at.getTime())
    .map((activity, index) => ({
      id: 4001 + index,
      read: activity.at < minutesAfter(now, -6 * 60),
      ...activity,
    }));
}
