import { useEffect } from 'react';
import { listen } from '../../core/events';
import { loadPart } from '../../core/on-demand';
import { mentionsAssistant } from './tags';

/** Has the assistant answer where the employee tags it. */
export function ChatAgent(): null {
  useEffect(
    () =>
      listen('chat:sent', async ({ chat, messageId, text }) => {
        if (!mentionsAssistant(text)) return;
        const { answerInChat } = await loadPart(() => import('./runs'));
        await answerInChat(chat, messageId, text);
      }),
    [],
  );
  return null;
}
