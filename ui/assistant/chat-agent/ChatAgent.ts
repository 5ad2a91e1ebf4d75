/*
 * Renders nothing: once mounted, it offers the assistant in chats and listens to sent messages,
 * loading the answering code only when one of them carries a tag.
 */
import { useEffect } from 'react';
import { followSent, offerInEveryChat } from '../../chat';
import { loadPart } from '../../core/on-demand';
import { ASSISTANT_NAME } from '../core/config';
import { readAssistantSettings } from '../core/settings';
import { mentionsAssistant } from './tags';

const ASSISTANT = { id: 'rivive', name: ASSISTANT_NAME, avatar: '', email: '', isAgent: true };

/** Has the assistant answer where the employee tags it, and offers it there. */
export function ChatAgent(): null {
  useEffect(() => {
    // The setting is read at each call, so switching it takes effect without mounting again.
    offerInEveryChat(() => (readAssistantSettings().chatAgent ? ASSISTANT : undefined));
    return followSent(async ({ chat, messageId, text }) => {
      if (!mentionsAssistant(text)) return;
      const { answerInChat } = await loadPart(() => import('./runs'));
      await answerInChat(chat, messageId, text);
    });
  }, []);
  return null;
}
