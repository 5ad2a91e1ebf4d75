import { type RefObject, useEffect } from 'react';
import { isAnythingOpen, isTypingIn } from '../../core/layers';
import type { ChatInputHandle } from '../messages/composer/ChatInput';
import { useView } from './view';

/** Whoever has just pressed something may be about to type there. */
const PAUSE = 120;

/** Lets the employee write at once in a chat that can be written in, unless they type elsewhere. */
export function useComposerFocus(composer: RefObject<ChatInputHandle | null>, chat?: string): void {
  const isAlone = useView(({ tab, thread }) => tab === 'Chat' && !thread);
  useEffect(() => {
    if (!chat || !isAlone) return;
    const timer = setTimeout(() => {
      if (!isTypingIn(document.activeElement) && !isAnythingOpen()) composer.current?.focus();
    }, PAUSE);
    return () => clearTimeout(timer);
  }, [chat, isAlone, composer]);
}
