/*
 * Shows the messages of one chat in a virtual list, with a divider where the day changes and a
 * head where a run by one writer begins. The chat object supplies both the data and the actions;
 * rows pass edits, deletions and resends straight back to it. Scrolling does two things: near the
 * start it asks for older messages, and each scroll tells the shared chatFocusState whether less
 * than 80 pixels remain below. The list is keyed by the loaded conversation, so another one mounts
 * afresh at its end.
 */
import { cn, FailedState, MessageListSkeleton, VirtualList } from '../../core/controls';
import { formatDayDivider } from '../../core/time';
import { chatFocusState } from '../data/focus';
import { isSystemMessage, rowKeyOf, type TimelineItem } from '../data/records/message';
import { instantOf } from '../data/records/times';
import type { useMessages } from '../data/use-messages';
import { MessageRow } from './MessageRow';

/** What one person writes within so many milliseconds has one head. */
const TOGETHER = 60_000;

/**
 * The label shown is also what days are compared by: a row gets a divider if its label differs
 * from that of the row before.
 */
const dayOf = (item: TimelineItem): string => formatDayDivider(item.created_at);

/**
 * The gap is measured to the row just before, not to the start of the run. Messages of one sender
 * at 0, 50 and 100 seconds share one head, as each gap is 50; a gap of exactly 60 seconds still
 * joins, anything longer starts a new head.
 */
const isFirst = (item: TimelineItem, before?: TimelineItem): boolean =>
  !before ||
  isSystemMessage(before) ||
  isSystemMessage(item) ||
  before.sender_id !== item.sender_id ||
  instantOf(item.created_at) - instantOf(before.created_at) > TOGETHER;

interface MessageListProps {
  chat: ReturnType<typeof useMessages>;
  userId: number;
}

/** The messages of the open chat. Older ones come while the reader scrolls up. */
export function MessageList({ chat, userId }: MessageListProps) {
  const { messages, loading, error } = chat;
  if (loading) return <MessageListSkeleton className="flex-1 px-8 py-4" />;
  // With messages already there, an error does not replace them.
  if (error && messages.length === 0)
    return (
      <FailedState
        title="Could not load the messages"
        onRetry={() => void chat.refetch()}
        className="flex-1"
      />
    );
  // Filtered before drawing, because dividers and heads both look at rows[index - 1]: a ghost left
  // out here must not count as the row before.
  const rows = messages.filter((item) => isSystemMessage(item) || !item.__ghost);
  return (
    <VirtualList
      key={chat.loadedConversation}
      items={rows}
      keyOf={rowKeyOf}
      estimatedHeight={44}
      startAt="end"
      onNearStart={() => void chat.loadMoreMessages()}
      onScroll={({ scrollHeight, scrollTop, clientHeight }) =>
        chatFocusState.setChatAtBottom(scrollHeight - scrollTop - clientHeight < 80)
      }
      after={<div className="h-3" />}
    >
      {(item, index) => (
        <>
          {(index === 0 || dayOf(item) !== dayOf(rows[index - 1] as TimelineItem)) && (
            <div className="flex items-center gap-4 py-2.5 pr-6 pl-8 text-xs font-medium text-quiet max-xl:pr-2 max-xl:pl-4">
              <span className="h-px flex-1 bg-line" />
              {dayOf(item)}
              <span className="h-px flex-1 bg-line" />
            </div>
          )}
          {isSystemMessage(item) ? (
            <p className={cn('py-1 pl-19.75 text-sm text-faint max-xl:pl-15.75')}>{item.message}</p>
          ) : (
            <MessageRow
              message={item}
              isOwn={String(item.sender_id) === String(userId)}
              isFirst={isFirst(item, rows[index - 1])}
              onEdit={chat.editMessage}
              onDelete={chat.deleteMessage}
              onResend={chat.resendMessage}
            />
          )}
        </>
      )}
    </VirtualList>
  );
}
