import { FailureMark } from '../../core/controls';
import type { ChatId } from '../data/state/chats';
import { failedIn } from '../data/state/outbox';
import { useChats } from '../data/store';

/** In lists that lead to a chat: a message waits there for the employee to send it again. */
export function UnsentMark({ chat }: { chat: ChatId }) {
  const isUnsent = useChats(({ outbox }) => failedIn(outbox, chat).length > 0);
  return isUnsent && <FailureMark label="Not sent" />;
}
