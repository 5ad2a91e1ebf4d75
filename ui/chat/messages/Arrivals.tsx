import { useState } from 'react';
import { lineOf } from '../data/records/line';
import type { TimelineItem } from '../data/records/message';
import { isByOther, newestOf, numberOf } from '../data/state/timeline';
import { wordsOf } from './text/markdown';

/** So many that arrive at once are all heard. */
const MOST = 3;

interface ArrivalsProps {
  messages: readonly TimelineItem[];
  /** What has come by the end of it was there before. */
  isLoading: boolean;
  me: number;
}

/** Says aloud what others write while its chat or thread is open. It has to be there before the first message is. */
export function Arrivals({ messages, isLoading, me }: ArrivalsProps) {
  const [before, setBefore] = useState<number>();
  if (before === undefined && !isLoading) setBefore(newestOf(messages));
  const arrived = messages
    .slice(-MOST)
    .filter(isByOther(me))
    .filter(({ id, is_deleted }) => before !== undefined && numberOf(id) > before && !is_deleted);
  return (
    <div role="log" aria-label="New messages" className="sr-only">
      {arrived.map((message) => (
        <p key={message.id}>
          {message.name}: {lineOf({ ...message, message: wordsOf(message.message) })}
        </p>
      ))}
    </div>
  );
}
