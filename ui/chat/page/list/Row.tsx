import { formatDayDivider } from '../../../core/time';
import { isSystemMessage, rowKeyOf, type TimelineItem } from '../../data/records/message';
import { DayDivider } from '../panels/DayDivider';
import { COLUMN, NewMessagesLine } from './Lines';
import { Message, type MessageListContext } from './Message';
import { continues, startsDay } from './rows';
import { SystemMessageBubble } from './SystemMessageBubble';

interface RowProps {
  rows: readonly TimelineItem[];
  index: number;
  context: MessageListContext;
  /** What one person writes within so many milliseconds has one head. */
  together?: number;
  /** Above it the new messages begin. */
  firstNew?: string;
  highlighted?: string;
}

/** A message or a line about the channel, with what begins above it. */
export function Row({ rows, index, context, together, firstNew, highlighted }: RowProps) {
  const item = rows[index] as TimelineItem;
  const before = rows[index - 1];
  return (
    <>
      {startsDay(item, before) && (
        <DayDivider label={formatDayDivider(item.created_at)} onJump={context.onJump} />
      )}
      {before && rowKeyOf(item) === firstNew && <NewMessagesLine />}
      {isSystemMessage(item) ? (
        <SystemMessageBubble message={item.message} timestamp={item.created_at} />
      ) : (
        // What a row shows beyond its column would let a selection drag the whole list aside.
        <div className={`${COLUMN} overflow-x-clip`}>
          <Message
            message={item}
            context={context}
            isGrouped={continues(item, before, together)}
            isNextGrouped={continues(rows[index + 1], item, together)}
            isHighlighted={item.id === highlighted}
          />
        </div>
      )}
    </>
  );
}
