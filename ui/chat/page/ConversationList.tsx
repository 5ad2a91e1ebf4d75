/*
 * Draws the chat sidebar as two lists, the channels and the direct messages, from what
 * useConversations holds. Loading is answered first, then a failure with a retry, and only then
 * come the lists. Both kinds of row go through the same button; they differ in their icon and in
 * the id they hand to onOpen, a groupId for a channel and a conversationId for a colleague. No
 * choice is kept here: the open chat comes in as a prop, and a click only reports upwards.
 */
import { Hash } from 'lucide-react';
import type { ReactNode } from 'react';
import { ChatSidebarSkeleton, cn, FailedState, UnreadCount } from '../../core/controls';
import { AvatarWithFallback } from '../../core/images';
import { buildDmConversationId } from '../../core/realtime';
import { isFormer } from '../data/records/conversation';
import type { ChatId } from '../data/state/chats';
import { useConversations } from '../data/use-conversations';

interface EntryProps {
  name: string;
  icon: ReactNode;
  unread?: number;
  isOpen: boolean;
  onOpen(): void;
}

/**
 * The name may shrink below the width of its text (min-w-0), so a long one is cut off with dots
 * and does not push the count out of the row.
 */
const Entry = ({ name, icon, unread = 0, isOpen, onOpen }: EntryProps) => (
  <li>
    <button
      type="button"
      aria-current={isOpen}
      onClick={onOpen}
      className={cn(
        'flex h-8 w-full items-center gap-2.5 rounded-md px-2 text-left text-base transition-colors',
        isOpen ? 'bg-selected font-medium text-ink' : 'text-quiet hover:bg-hover',
        unread > 0 && 'font-semibold text-ink',
      )}
    >
      {icon}
      <span className="min-w-0 flex-1 truncate">{name}</span>
      <UnreadCount count={unread} />
    </button>
  </li>
);

const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <section aria-label={title}>
    <h2 className="flex h-8 items-center px-2 text-xs font-medium text-faint">{title}</h2>
    <ul className="grid grid-cols-1 gap-px">{children}</ul>
  </section>
);

interface ConversationListProps {
  userId: number;
  open: ChatId;
  onOpen(chat: ChatId): void;
}

/** The channels and the colleagues, with what is unread. */
export function ConversationList({ userId, open, onOpen }: ConversationListProps) {
  const { conversations, groups, loading, error, refetch } = useConversations();
  if (loading) return <ChatSidebarSkeleton />;
  // The empty catch keeps a retry that fails again from ending as an unhandled rejection.
  if (error)
    return (
      <FailedState
        title="Could not load the conversations"
        onRetry={() => void refetch().catch(() => {})}
        className="px-4"
      />
    );
  // An open channel that isFormer picks out has no row, so then nothing in this list is marked as
  // open.
  return (
    <nav aria-label="Conversations" className="scroll-y min-h-0 flex-1 space-y-3 pt-1.5 pb-4 pl-2">
      <Section title="Channels">
        {groups
          .filter((group) => !isFormer(group))
          .map(({ id, name, unreadCount }) => (
            <Entry
              key={id}
              name={name}
              icon={
                <span className="grid size-5 place-items-center">
                  <Hash className="size-4" />
                </span>
              }
              unread={unreadCount}
              isOpen={open.groupId === id}
              onOpen={() => onOpen({ groupId: id })}
            />
          ))}
      </Section>
      <Section title="Direct Messages">
        {conversations.map(({ employeeId, name, avatar, unreadCount }) => {
          // The id of a direct chat is built from both employees' ids. The same value marks the
          // open row and goes to onOpen, so whoever sets the open chat has to build it the same
          // way, or no row matches.
          const conversationId = buildDmConversationId(userId, employeeId);
          return (
            <Entry
              key={employeeId}
              name={name}
              icon={<AvatarWithFallback src={avatar} name={name} size={20} radius={4} />}
              unread={unreadCount}
              isOpen={open.conversationId === conversationId}
              onOpen={() => onOpen({ conversationId })}
            />
          );
        })}
      </Section>
    </nav>
  );
}
