import { useEffect } from 'react';
import { fire, listen } from '../../core/events';
import { answerNotices } from '../../core/notifications';
import { PUSHER_CHANNELS, useChannel, usePusher } from '../../core/realtime';
import { useAuthContext } from '../../core/session';
import { wordsOf } from '../messages/text/markdown';
import { loadContacts } from './contacts';
import { followEvents } from './events';
import { chatFocusState } from './focus';
import { openOutbox } from './outbox';
import { type GroupConversation, isFormer } from './records/conversation';
import { isSameId } from './records/sender';
import { type Chat, type ChatState, chatKey, chatOfKey } from './state/chats';
import { unreadTotal } from './state/contacts';
import { senderOf } from './state/messages';
import { chatStore, useChats } from './store';
import { heardOn } from './use-chat-channel-events';

followEvents();

function Channel({ of: key }: { of: string }) {
  const { groupId, conversationId = '' } = chatOfKey(key);
  const name = groupId ? PUSHER_CHANNELS.group(groupId) : PUSHER_CHANNELS.conversation(conversationId);
  useChannel(name, heardOn(key, groupId));
  return null;
}

/** The chats that change while they are not on the screen, one to a line. */
function heardChats({ groups = [], chats }: ChatState): string {
  const keyOf = ({ id }: GroupConversation) => chatKey({ groupId: id });
  const listed = new Set(groups.map(keyOf));
  // Those of tasks are in no list, and are heard once they were opened.
  const isTaskChat = ({ key, latest }: Chat) =>
    key.startsWith('group_') && latest !== 'waiting' && !listed.has(key);
  return [
    ...groups.filter((group) => !isFormer(group)).map(keyOf),
    // A conversation is heard from the first message on: until then its colleague has written nothing here.
    ...chats.filter((chat) => chat.key.startsWith('dm_dm_') || isTaskChat(chat)).map(({ key }) => key),
  ].join('\n');
}

/** Those that the employee may not hear any more, though something here still holds them. */
const formerChannels = ({ groups = [] }: ChatState): string =>
  groups
    .filter(isFormer)
    .map(({ id }) => PUSHER_CHANNELS.group(id))
    .join('\n');

/** Nothing until the lists are here. */
const countIn = (state: ChatState): number | undefined =>
  state.contacts === 'none' ? unreadTotal(state) : undefined;

/** Keeps the chats current, whichever screen is open, and sends what waits. */
export function GlobalIncomingMessageHandler() {
  const { employee } = useAuthContext();
  const keys = useChats(heardChats);
  const former = useChats(formerChannels);
  const { dropChannel, getChannel } = usePusher();
  const { id, company_id } = employee ?? {};

  useEffect(() => {
    answerNotices({
      ...chatFocusState,
      countUnreadChats: () => countIn(chatStore.getState()),
      wordsOf,
      senderOfMessage: (id) => senderOf(chatStore.getState(), String(id)),
      nameOfGroup: (groupId) => chatStore.getState().groups?.find(({ id }) => isSameId(id, groupId))?.name,
    });
    const tell = (now: ChatState, before?: ChatState) => {
      const count = countIn(now);
      if (count !== undefined && count !== (before && countIn(before)))
        fire('chat:unread-count-update', { count });
    };
    tell(chatStore.getState());
    return chatStore.subscribe(tell);
  }, []);

  useEffect(() => {
    if (!id || !company_id) return;
    openOutbox();
    // The chat page may have had them loaded before.
    if (chatStore.getState().contacts !== 'none') loadContacts().catch(() => {});
  }, [id, company_id]);

  useEffect(
    () =>
      listen('group-notification-local', (event) =>
        getChannel(PUSHER_CHANNELS.group(event.group_id))?.trigger(`client-${event.type}`, event),
      ),
    [getChannel],
  );

  useEffect(() => {
    for (const name of former.split('\n')) dropChannel(name);
  }, [former, dropChannel]);

  return keys.split('\n').map((key) => key && <Channel key={key} of={key} />);
}
