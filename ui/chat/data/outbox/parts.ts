import type { SendMessageOptions } from '../records/message';
import { pendingMessage } from '../records/pending-message';
import type { OutboxEntry } from '../state/outbox';

/** Whether the server has refused what the message holds: then none of its files has arrived, and others may be taken. */
const isRefusal = (status: number): boolean =>
  status >= 400 && status < 500 && ![401, 403, 404, 408, 429].includes(status);

/**
 * A message with several files that the chat of a task does not take as a whole goes file by file, the text with the first.
 * Returns a message for each, or none where that changes nothing.
 */
export function partsOf({ row, ...entry }: OutboxEntry, status = 0): OutboxEntry[] {
  const { messageText = '', options: { attachments = [], mentions } = {} } = row._resendArgs ?? {};
  if (!entry.chat.taskId || attachments.length < 2 || !isRefusal(status)) return [];
  const author = { id: entry.employeeId, name: row.name, avatar: row.avatar };
  return attachments.map((file, index) => {
    const id = `${entry.id}-${index}`;
    const options = { ...file, mentions: index ? undefined : mentions } as SendMessageOptions;
    const message = pendingMessage(id, author, index ? '' : messageText, options);
    return { ...entry, id, row: message, state: 'queued', tries: 1 };
  });
}
