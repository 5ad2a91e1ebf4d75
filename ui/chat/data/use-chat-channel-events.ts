import { PUSHER_CHANNELS, useChannel } from '../../core/realtime';
import { groupChanges } from './group-events';
import { invalidate } from './loading';
import { isFormer } from './records/conversation';
import { type ChatId, chatKey } from './state/chats';
import { useChats } from './store';

/** What the channel of a chat tells under names that no window event stands for. */
export const heardOn = (key: string, groupId?: number) => ({
  ...(groupId && groupChanges(groupId)),
  /** What was told until now is missed. */
  'pusher:subscription_succeeded': () => invalidate((one) => one === key),
});

const NO_EVENTS = {};

/**
 * Hears the open chat: before all other chats, and in a channel as one of those who are there. What is heard comes by
 * the window events.
 */
export function useChatChannelEvents({ groupId, conversationId, taskId }: ChatId): void {
  // Nobody hears a channel that they are not in, until they are added again.
  const isOver = useChats(({ groups }) => groups?.some((one) => one.id === groupId && isFormer(one)));
  const group = isOver ? undefined : groupId;
  const channel = group
    ? PUSHER_CHANNELS.group(group)
    : conversationId
      ? PUSHER_CHANNELS.conversation(conversationId)
      : null;
  useChannel(channel, heardOn(chatKey({ groupId, conversationId }), groupId));
  const others = taskId ? PUSHER_CHANNELS.taskChat : PUSHER_CHANNELS.groupPresence;
  useChannel(group ? others(group) : null, NO_EVENTS);
}
