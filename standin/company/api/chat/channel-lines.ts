/** What happened to a channel: the lines in its history, and the events that bring them. */
import type { Channel } from '../../demo/channels';
import type { Records } from '../../records';
import type { EmployeeContext } from '../../server/endpoints';
import { serverTime } from '../../time';
import { cardOf } from '../people';
import { type Chat, chatOfGroup, isVisible } from './chats';

interface Change {
  /** Of the event. */
  type: string;
  /** Of the line, where it differs. */
  line?: string;
  text: string;
  target?: number;
  metadata?: object;
  /** What the event says beside who did it, and when. */
  fields: object;
  /** Those who hear of it without being members any longer. */
  also?: number[];
}

/** Adds a line and tells everyone: on the channel, and on their own, since not every window listens to each channel. */
export function announce(context: EmployeeContext, group: Channel, change: Change): void {
  const { records, me, person, now, emit } = context;
  const { type, line = type, text, target = null, metadata = {}, fields, also = [] } = change;
  records.channelLines.push({
    id: ++records.lastId,
    group: group.id,
    type: line,
    text,
    at: now,
    actor: me.id,
    target,
    metadata,
  });
  const event = {
    type,
    group_id: group.id,
    group_name: group.name,
    actor_id: me.id,
    actor_name: person.name,
    actor: { id: me.id, name: person.name },
    message: text,
    metadata,
    timestamp: serverTime(now),
    created_at: serverTime(now),
    ...fields,
  };
  emit(chatOfGroup(group).channel, 'group_notification', event);
  for (const member of new Set([...group.members, ...also]))
    emit(`private-user_${member}`, 'group_notification', event);
}

export const linesOf = (records: Records, me: EmployeeContext['me'], chat: Chat): object[] =>
  records.channelLines
    .filter((line) => line.group === chat.group?.id && isVisible(chat, me, line))
    .map(({ id, type, text, at, actor, target, metadata }) => ({
      id,
      type: 'system',
      message_type: type,
      message: text,
      created_at: serverTime(at),
      actor: cardOf(records, actor),
      target_employee: target === null ? null : cardOf(records, target),
      metadata,
    }));
