import { useEffect } from 'react';
import { fire } from '../../core/events';
import { PUSHER_CHANNELS, useChannel } from '../../core/realtime';
import { useAuthContext } from '../../core/session';
import { answerNotices } from '../../shell';
import { loadContacts } from './contacts';
import { followEvents } from './events';
import { chatFocusState } from './focus';
import { openOutbox } from './outbox';
import { isFormer } from './records/conversation';
import { unreadTotal } from './state/contacts';
import { chatStore, useChats } from './store';

followEvents();

const NO_EVENTS = {};

function Channel({ name }: { name: string }) {
  useChannel(name, NO_EVENTS);
  return null;
}

/** The channels of all chats that change while they are not on the screen, one to a line. */
const channelNames = ({ groups = [], chats }: ReturnType<typeof chatStore.getState>): string =>
  [
    ...groups.filter((group) => !isFormer(group)).map(({ id }) => PUSHER_CHANNELS.group(id)),
    // A conversation is heard from the first message on: until then its colleague has written nothing here.
    ...Object.keys(chats)
      .filter((key) => key.startsWith('dm_dm_'))
      .map((key) => PUSHER_CHANNELS.conversation(key.slice('dm_'.length))),
  ].join('\n');

/** Keeps the chats current, whichever screen is open, and sends what waits. */
export function GlobalIncomingMessageHandler() {
  const { employee } = useAuthContext();
  const names = useChats(channelNames);
  const { id, company_id } = employee ?? {};

  useEffect(() => {
    answerNotices({
      ...chatFocusState,
      countUnreadChats: () => {
        const state = chatStore.getState();
        return state.contacts === 'none' ? unreadTotal(state) : undefined;
      },
    });
    return chatStore.subscribe((now, before) => {
      const count = unreadTotal(now);
      if (now.contacts === 'none' && (count !== unreadTotal(before) || before.contacts !== 'none'))
        fire('chat:unread-count-update', { count });
    });
  }, []);

  useEffect(() => {
    if (!id || !company_id) return;
    openOutbox();
    loadContacts().catch(() => {});
  }, [id, company_id]);

  return names.split('\n').map((name) => name && <Channel key={name} name={name} />);
}
