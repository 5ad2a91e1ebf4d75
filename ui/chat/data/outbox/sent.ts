import { fire } from '../../../core/events';
import { rowKeyOf } from '../records/message';
import { type ChatId, chatIn, chatKey } from '../state/chats';
import { entryOf } from '../state/outbox';
import { chatStore } from '../store';

declare module '../../../core/events' {
  interface WindowEvents {
    /** The server has a message or a reply that the employee wrote in this window. */
    'chat:sent': { chat: ChatId; messageId: number; text: string };
  }
}

/** It may be refused first and sent again, or wait for a network. Nothing is told of one that is given up. */
export function tellWhenSent(chat: ChatId, entryId: string, text: string): void {
  const stop = chatStore.subscribe((state) => {
    if (entryOf(state, entryId)) return;
    stop();
    const message = chatIn(state, chatKey(chat)).timeline.find((row) => rowKeyOf(row) === entryId);
    if (message) fire('chat:sent', { chat, messageId: Number(message.id), text });
  });
}
