import { useCallback, useEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { Dialog, DialogTitle } from '../core/controls';
import { useAuthContext } from '../core/session';
import { useLayout } from '../core/theme/use-layout';
import { usePresence } from './data/use-presence';
import type { Entry } from './page/chat-actions';
import { ChatDialogs } from './page/dialogs/ChatDialogs';
import { openDialog } from './page/dialogs/open-dialog';
import { followChatLinks } from './page/links';
import { EmptyChat } from './page/list/EmptyChat';
import { OpenChat } from './page/OpenChat';
import { chatOfEntry, isNothing, isSameChat } from './page/selection';
import { ChatSidebar } from './page/sidebar/ChatSidebar';
import { useChatKeys } from './page/use-chat-keys';
import { focusComposer, goOnInChat } from './page/use-composer-focus';
import { useSelection } from './page/use-selection';
import { enterPage, openChat, showPage, viewNow } from './page/view';

/** The employee's conversations and channels, one of them open. */
export function Chat() {
  const me = useAuthContext().employee?.id ?? 0;
  // The chat that the employee was led to is the first to be drawn.
  useState(followChatLinks);
  useState(enterPage);
  const { open, entry, name } = useSelection(me);
  const presence = usePresence();
  const { listsCover } = useLayout();
  /** In a narrow window the list lies over the chat, while it is asked for. */
  const [isListOpen, setListOpen] = useState(false);
  const openEntry = useCallback(
    (chosen: Entry) => {
      // The list has to be gone, or it would take the focus back.
      flushSync(() => setListOpen(false));
      const chat = chatOfEntry(chosen, me);
      const isOpen = isSameChat(chat, viewNow().open);
      const pressed = document.activeElement;
      // So have files or threads that lie over the field.
      flushSync(() => openChat(chat));
      if (isOpen) goOnInChat();
      // A half-written reply that is there again has it already.
      else if (document.activeElement === pressed) focusComposer();
    },
    [me],
  );
  useChatKeys(presence.getUserStatus);
  useEffect(showPage, []);
  const sidebar = (
    <ChatSidebar
      currentUserId={me}
      open={open}
      onOpen={openEntry}
      onCreateGroup={() => {
        setListOpen(false);
        openDialog({ kind: 'create' });
      }}
      statusOf={presence.getUserStatus}
    />
  );
  return (
    <div className="flex h-full">
      {listsCover ? (
        <Dialog
          open={isListOpen}
          onClose={() => setListOpen(false)}
          className="fixed top-13.75 bottom-0 left-rail flex w-list max-w-[calc(100%-var(--spacing-rail))] animate-none flex-col rounded-none p-0"
        >
          <DialogTitle className="sr-only">Conversations</DialogTitle>
          {sidebar}
        </Dialog>
      ) : (
        <aside className="flex w-list shrink-0 flex-col border-r border-line">{sidebar}</aside>
      )}
      {isNothing(open) ? (
        <EmptyChat
          title="Welcome to Your Conversations"
          text={[
            'Select a chat from the list to start exploring your messages',
            'or begin a new conversation',
          ]}
        />
      ) : (
        <OpenChat
          id={open}
          entry={entry}
          name={name}
          userId={me}
          presence={presence}
          onShowList={() => setListOpen(true)}
        />
      )}
      <ChatDialogs />
    </div>
  );
}
