import { CircleAlert } from 'lucide-react';
import type { ChatId } from '../data/state/chats';
import { failedIn } from '../data/state/outbox';
import { useChats } from '../data/store';

/** In lists that lead to a chat: a message waits there for the employee to send it again. */
export function UnsentMark({ chat }: { chat: ChatId }) {
  const isUnsent = useChats(({ outbox }) => failedIn(outbox, chat).length > 0);
  return (
    isUnsent && (
      <span role="img" aria-label="Not sent" title="Not sent" className="text-danger-ink">
        <CircleAlert className="size-3.5" />
      </span>
    )
  );
}
