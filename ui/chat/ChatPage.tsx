import { useEffect, useState } from 'react';
import { EmptyState } from '../core/controls';
import { listen } from '../core/events';
import { useAuthContext } from '../core/session';
import { local } from '../core/storage/local';
import type { ChatId } from './data/state/chats';
import { ConversationList } from './page/ConversationList';
import { OpenChat } from './page/OpenChat';

const GROUP = 'chat_selectedGroupId';
const CONVERSATION = 'chat_selectedConversationId';

const lastOpen = (): ChatId => ({
  groupId: Number(local.get(GROUP)) || undefined,
  conversationId: local.get(CONVERSATION) ?? undefined,
});

function keep({ groupId, conversationId }: ChatId): void {
  local.remove(GROUP);
  local.remove(CONVERSATION);
  if (groupId) local.set(GROUP, String(groupId));
  else if (conversationId) local.set(CONVERSATION, conversationId);
}

/** The employee's conversations and channels, one of them open. */
export function Chat() {
  const { employee } = useAuthContext();
  const [open, setOpen] = useState(lastOpen);
  const userId = employee?.id ?? 0;

  useEffect(() => keep(open), [open]);
  useEffect(
    () =>
      listen('chat:deep-link', ({ groupId, conversationId }) =>
        setOpen(groupId ? { groupId: Number(groupId) } : { conversationId: String(conversationId) }),
      ),
    [],
  );

  return (
    <div className="flex h-full">
      <aside className="flex w-list shrink-0 flex-col border-r border-line">
        <ConversationList userId={userId} open={open} onOpen={setOpen} />
      </aside>
      {open.groupId || open.conversationId ? (
        <OpenChat id={open} userId={userId} />
      ) : (
        <EmptyState className="flex-1" title="Your messages" text="Choose a channel or a colleague." />
      )}
    </div>
  );
}
