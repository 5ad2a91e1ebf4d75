import { useEffect } from 'react';
import { listen } from '../../core/events';
import { loadPart } from '../../core/on-demand';
import { mentionsAssistant } from './tags';

/** Has the assistant answer where the employee tags it. */
export function ChatAgent(): null {
  useEffect(
    () =>
      listen('chat:written', async ({ chat, text }) => {
        if (!mentionsAssistant(text)) return;
        const { answerInChat } = await loadPart(() => import('./runs'));
        await answerInChat(chat, text);
      }),
    [],
  );
  return null;
}
