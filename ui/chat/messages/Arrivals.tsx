import type { Id } from '../../../bridge';
import { lineOf } from '../data/records/line';
import { isSystemMessage, type TimelineItem } from '../data/records/message';
import { isSameId } from '../data/records/sender';

/** So many that arrive at once are all heard. */
const MOST = 3;

/** Says aloud what others write while its chat or thread is open. It has to be there before the first message is. */
export const Arrivals = ({ messages, me }: { messages: readonly TimelineItem[]; me: Id | undefined }) => (
  <div role="log" aria-label="New messages" className="sr-only">
    {messages
      .slice(-MOST)
      .map(
        (item) =>
          !isSystemMessage(item) &&
          item.isNew &&
          !item.is_deleted &&
          !isSameId(me, item.sender_id) && <p key={item.id}>{`${item.name}: ${lineOf(item)}`}</p>,
      )}
  </div>
);
