/*
 * Arranges what surrounds the messages of a chat: the open tab over them, then the thread and one
 * side panel next to them. Which of these are open is read from the shared view state through
 * `useView`, and the handlers change it with functions such as `openThread`, `closeSide` and
 * `headFor` rather than by passing state down. The tab, the thread and the side panel each stand
 * in an error boundary of their own, so one that breaks leaves the others and the messages in
 * place.
 */
import type { ReactNode } from 'react';
import type { Id } from '../../../../bridge';
import { buildDmConversationId } from '../../../core/realtime';
import { type ChatId, chatKey } from '../../data/state/chats';
import type { PresenceStatus } from '../../data/state/presence';
import { me } from '../../data/store';
import type { GroupMember } from '../../messages/text/people';
import { closeSide, closeThread, hasRoomBeside, headFor, openChat, openThread, useView } from '../view';
import { AgentProfilePanel } from './AgentProfilePanel';
import { ChannelThreadsPage } from './ChannelThreadsPage';
import { EmployeeProfilePanel } from './EmployeeProfilePanel';
import { FilesAndMediaTab } from './FilesAndMediaTab';
import { FindInChatPanel } from './FindInChatPanel';
import { PanelErrorBoundary } from './PanelErrorBoundary';
import { PinnedMessagesPanel } from './PinnedMessagesPanel';

interface ChatPanelsProps {
  chat: ChatId;
  members: readonly GroupMember[];
  statusOf(employeeId: Id): PresenceStatus;
  /** The open one, if any. */
  thread: ReactNode;
  /** The messages, and the field to write in. They stay as they are below what lies over them. */
  children: ReactNode;
}

/**
 * Holds an entry for every kind of side panel that `OpenSide` draws, as the boundary looks its
 * words up by kind. With no side panel open it takes those of 'profile'. A new kind needs an entry
 * here as well as a case there.
 */
const BROKEN = {
  find: { title: 'Find in Chat', text: 'Search is temporarily unavailable' },
  profile: { title: 'Profile' },
  agent: { title: 'Profile' },
};

const goToMessage = (id: string): void => headFor({ id });

/** What can be seen of a chat over its messages and beside them. */
export function ChatPanels({ chat, members, statusOf, thread, children }: ChatPanelsProps) {
  // On every tab but 'Chat' the messages stay mounted and are only made inert, so what is half
  // written below is not lost by a change of tab. The tab itself is keyed by chat: in another chat
  // it is mounted afresh, and a search or filter set in the former one is gone.
  const tab = useView((view) => view.tab);
  const openedThread = useView((view) => view.thread);
  const side = useView((view) => view.side);
  return (
    <div className="relative flex min-h-0 flex-1">
      <div className="relative flex min-w-0 flex-1 flex-col">
        {/* The keyboard stays with what is seen. */}
        <div inert={tab !== 'Chat'} className="contents">
          {children}
        </div>
        <PanelErrorBoundary of={tab} title={tab}>
          <OpenTab key={chatKey(chat)} chat={chat} members={members} />
        </PanelErrorBoundary>
      </div>
      <PanelErrorBoundary of={openedThread} title="Thread" onClose={closeThread}>
        {thread}
      </PanelErrorBoundary>
      <PanelErrorBoundary of={side} {...BROKEN[side?.kind ?? 'profile']} onClose={closeSide}>
        <OpenSide chat={chat} statusOf={statusOf} />
      </PanelErrorBoundary>
    </div>
  );
}

function OpenTab({ chat, members }: Pick<ChatPanelsProps, 'chat' | 'members'>) {
  const tab = useView((view) => view.tab);
  const thread = useView((view) => view.thread);
  switch (tab) {
    case 'Media':
      return <FilesAndMediaTab chat={chat} onGoToMessage={goToMessage} />;
    case 'Pins':
      return <PinnedMessagesPanel chat={chat} members={members} onGoToMessage={goToMessage} />;
    // Only a group has a list of threads. In a chat without a `groupId` this tab draws nothing.
    case 'Threads':
      return (
        chat.groupId && (
          <ChannelThreadsPage
            groupId={chat.groupId}
            members={members}
            openThread={thread?.id}
            onOpenThread={(id, parent) => openThread({ id, parent })}
          />
        )
      );
    // 'Chat' ends here: the messages are already drawn beneath, so there is nothing to lay over
    // them.
    default:
      return null;
  }
}

function OpenSide({ chat, statusOf }: Pick<ChatPanelsProps, 'chat' | 'statusOf'>) {
  const side = useView((view) => view.side);
  // Tells the profile panels that a thread is open beneath them. The search panel does not take
  // it.
  const isOverThread = useView((view) => view.thread !== undefined);
  // Both ways out of a profile, to a direct chat and to a common group, pass through here, so that
  // the profile does not stay open beside the other chat.
  const open = (other: ChatId) => {
    openChat(other);
    closeSide();
  };
  switch (side?.kind) {
    case 'find':
      return (
        <FindInChatPanel
          chat={chat}
          onClose={closeSide}
          onGoToMessage={(id) => {
            // The search closes on every jump, but the thread only where `hasRoomBeside` does not
            // match. On a wide window somebody can go from hit to hit with the thread still open.
            closeSide();
            // It would lie over the message.
            if (!hasRoomBeside.matches) closeThread();
            goToMessage(id);
          }}
        />
      );
    case 'profile':
      return (
        <EmployeeProfilePanel
          person={side.person}
          presence={statusOf(side.person.id)}
          overlay={isOverThread}
          onClose={closeSide}
          onSendMessage={(id) => open({ conversationId: buildDmConversationId(me(), id) })}
          onOpenGroup={(groupId) => open({ groupId })}
        />
      );
    case 'agent':
      return <AgentProfilePanel agent={side.agent} overlay={isOverThread} onClose={closeSide} />;
    default:
      return null;
  }
}
