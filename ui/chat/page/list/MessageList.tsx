import { type RefObject, useLayoutEffect, useRef, useState } from 'react';
import { Button, Dots, VirtualList, type VirtualListHandle } from '../../../core/controls';
import { useStill } from '../../../core/window/use-still';
import { type ChatMessage, isSystemMessage, rowKeyOf, type TimelineItem } from '../../data/records/message';
import { isSameId } from '../../data/records/sender';
import type { useMessages } from '../../data/use-messages';
import { placeIn } from '../reading/places';
import type { MessageListContext } from './Message';
import { Row } from './Row';

interface MessageListProps {
  chat: ReturnType<typeof useMessages>;
  /** The name of the chat among the places where the employee was reading. */
  place: string;
  /** Opens where the new messages begin. */
  opensAtNew?: boolean;
  rows: readonly TimelineItem[];
  context: MessageListContext;
  /** Above it the new messages begin. */
  firstNew?: string;
  highlighted?: string;
  onScroll(): void;
  list: RefObject<VirtualListHandle | null>;
}

/** How far below the top edge the first of the new messages is shown. */
export const BELOW_TOP = 120;

/** The messages of a chat. More come while the reader nears an end of those that are there. */
export function MessageList({
  chat,
  place,
  opensAtNew,
  rows,
  context,
  firstNew,
  highlighted,
  onScroll,
  list,
}: MessageListProps) {
  const { error, hasMore, loadingMore, hasNewer, loadMoreMessages, loadNewerMessages, refetch } = chat;
  const [startAt] = useState(() =>
    opensAtNew && firstNew ? { anchorId: firstNew, anchorOffset: BELOW_TOP } : placeIn(place, rows),
  );

  // Anyone who writes sees what they have written.
  const last = rows.at(-1);
  const isOwn = (row: TimelineItem): row is ChatMessage =>
    !isSystemMessage(row) && isSameId(context.userId, row.sender_id);
  const written = last && isOwn(last) && last.isNew ? rowKeyOf(last) : undefined;
  const writtenBefore = useRef(written);
  useLayoutEffect(() => {
    if (written && written !== writtenBefore.current) list.current?.scrollToEnd();
    writtenBefore.current = written;
  }, [written, list]);

  // What others write moves the messages: a press would meet the next one, and a reply go to its thread. Earlier messages and what
  // somebody has written themselves show at once.
  const [still, aim] = useStill({ rows, firstNew });
  const isHeld = !hasNewer && still.rows[0]?.id === rows[0]?.id && !rows.slice(still.rows.length).some(isOwn);
  const shown = isHeld ? still.rows : rows;

  return (
    <div {...aim} className="contents">
      <VirtualList
        ref={list}
        items={shown}
        keyOf={rowKeyOf}
        estimatedHeight={80}
        startAt={startAt}
        onNearStart={() => void loadMoreMessages()}
        onNearEnd={hasNewer ? () => void loadNewerMessages() : undefined}
        onScroll={onScroll}
        before={
          hasMore ? (
            <p className="flex h-9 items-center justify-center gap-2 text-xs text-faint">
              {loadingMore && <Dots className="size-3.5 text-brand" />}
              {/* Only what has come or was written since is there. */}
              {error ?? 'Loading history…'}
              {error && (
                <Button size="sm" variant="quiet" onClick={() => void refetch()}>
                  Retry
                </Button>
              )}
            </p>
          ) : (
            <div className="h-2" />
          )
        }
      >
        {(_, index) => (
          <Row
            rows={shown}
            index={index}
            context={context}
            firstNew={still.firstNew}
            highlighted={highlighted}
          />
        )}
      </VirtualList>
    </div>
  );
}
