import { type RefObject, useEffect, useLayoutEffect } from 'react';
import { isAnythingOpen, isTypingIn } from '../../core/window/layers';
import { takeTyped } from '../../core/window/typed-ahead';
import type { ChatInputHandle } from '../messages/composer/ChatInput';
import type { MessageAreaHandle } from './MessageArea';
import { useView } from './view';

/** For anyone who has chosen a chat that may be open already. */
export const focusComposer = (): void =>
  document.querySelector<HTMLElement>('[data-own-search] [data-chat-input=true]')?.focus();

/** A letter, digit or sign. A blank is none: it presses buttons and turns pages. */
const isWriting = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent): boolean =>
  [...key].length === 1 && key !== ' ' && !ctrlKey && !metaKey && !altKey;

/**
 * Lets the employee write at once in a chat that can be written in, unless they type elsewhere. Anyone who has chosen a chat
 * may press the first letter before the next frame: it has to find the field.
 */
export function useComposerFocus(composer: RefObject<ChatInputHandle | null>, chat?: string): void {
  const isAlone = useView(({ tab, thread, isUnasked }) => tab === 'Chat' && !thread && !isUnasked);
  const isSearching = useView(({ side }) => side?.kind === 'find');
  // biome-ignore lint/correctness/useExhaustiveDependencies: anyone who has ended a search goes on writing
  useLayoutEffect(() => {
    if (!chat || !isAlone || isTypingIn(document.activeElement) || isAnythingOpen()) return;
    composer.current?.focus();
    const typed = takeTyped();
    if (typed) composer.current?.insertText(typed);
  }, [chat, isAlone, isSearching, composer]);
  // Anyone who has read, edited or reacted writes on without a click.
  useEffect(() => {
    if (!chat || !isAlone) return;
    const write = (event: KeyboardEvent) => {
      if (isWriting(event) && !isTypingIn(event.target) && !isAnythingOpen()) composer.current?.focus();
    };
    window.addEventListener('keydown', write);
    return () => window.removeEventListener('keydown', write);
  }, [chat, isAlone, composer]);
}

/**
 * Lets the keyboard go on in the messages of a chat as soon as they show, where the field does not take it: nobody can
 * write there, or nobody asked for this chat.
 */
export function useReaderFocus(area: RefObject<MessageAreaHandle | null>, shown?: string): void {
  useEffect(() => {
    if (!shown) return;
    // The list draws its entries once it knows its height.
    const frame = requestAnimationFrame(() => {
      if (document.activeElement === document.body && !isAnythingOpen()) area.current?.focus();
    });
    return () => cancelAnimationFrame(frame);
  }, [shown, area]);
}
