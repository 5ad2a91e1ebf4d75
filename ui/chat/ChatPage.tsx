import { useCallback, useEffect } from 'react';
import { EmptyState } from '../core/controls';
import { useAuthContext } from '../core/session';
import { ChatDialogs } from './page/dialogs/ChatDialogs';
import { openDialog } from './page/dialogs/open-dialog';
import { followChatLinks } from './page/links';
import { OpenChat } from './page/OpenChat';
import { chatOfEntry, isNothing } from './page/selection';
import { ChatSidebar } from './page/sidebar/ChatSidebar';
import type { Entry } from './page/sidebar/sections';
import { useSelection } from './page/use-selection';
import { openChat } from './page/view';

/** The employee's conversations and channels, one of them open. */
export function Chat() {
  const me = useAuthContext().employee?.id ?? 0;
  const { open } = useSelection(me);
  const openEntry = useCallback((entry: Entry) => openChat(chatOfEntry(entry, me)), [me]);
  useEffect(followChatLinks, []);
  return (
    <div className="flex h-full">
      <aside className="flex w-list shrink-0 flex-col border-r border-line">
        <ChatSidebar
          currentUserId={me}
          open={open}
          onOpen={openEntry}
          onCreateGroup={() => openDialog({ kind: 'create' })}
          statusOf={() => 'offline'}
        />
      </aside>
      {isNothing(open) ? (
        <EmptyState className="flex-1" title="Your messages" text="Choose a channel or a colleague." />
      ) : (
        <OpenChat id={open} userId={me} />
      )}
      <ChatDialogs />
    </div>
  );
}
