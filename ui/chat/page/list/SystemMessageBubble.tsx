import { formatMessageTime, useNow } from '../../../core/time';

interface SystemMessageBubbleProps {
  message: string;
  /** As the server writes it. */
  timestamp?: string;
}

/** A line about the channel itself, between its messages. */
export function SystemMessageBubble({ message, timestamp }: SystemMessageBubbleProps) {
  // What was just now is so for a minute only.
  useNow();
  const time = timestamp && formatMessageTime(timestamp);
  return (
    <div className="grid justify-items-center gap-1 px-4 py-2 text-center">
      <p className="max-w-80 rounded-md bg-ground px-2.5 py-1 text-xs text-quiet wrap-anywhere">{message}</p>
      {time && <time className="text-2xs text-faint">{time}</time>}
    </div>
  );
}
