import { type RefObject, useEffect, useLayoutEffect } from 'react';
import { flushSync } from 'react-dom';
import { listen } from '../../core/events';
import { fieldInUse } from '../../core/window/in-use';
import { isAnythingOpen, isTypingIn, leftField, textIn } from '../../core/window/layers';
import { useWriteOn } from '../../core/window/use-write-on';
import type { ChatInputHandle } from '../messages/composer/ChatInput';
import { isInThread } from '../messages/thread/in-thread';
import type { MessageAreaHandle } from './MessageArea';
import { hasRoomBeside, showTab, useView } from './view';

/** For anyone who has chosen a chat, or a thread, that may be open already. */
export const focusComposer = (place = '[data-own-search]'): void =>
  document.querySelector<HTMLElement>(`${place} [data-chat-input=true]`)?.focus();

/** For anyone who has chosen the chat that lies open: whoever is in the middle of a reply or an edit there goes on with it. */
export function goOnInChat(): void {
  const field = fieldInUse();
  const isBegun = field instanceof HTMLElement && field.dataset.chatInput && textIn(field).trim();
  if (isBegun) field.focus();
  else focusComposer();
}

/**
 * For whoever looks an address up in the pins, the files or the threads of a chat, and writes on: the field below has the focus
 * again before the letter comes. Enter sends nothing that is not seen.
 */
const COVERED = { current: { value: '', focus: () => flushSync(() => showTab('Chat')) } };

/**
 * Lets the employee write at once in a chat that can be written in, unless they type elsewhere. Anyone who has chosen a chat
 * may press the first letter before the next frame: it has to find the field.
 */
export function useComposerFocus(composer: RefObject<ChatInputHandle | null>, chat?: string): void {
  const isChosen = useView(({ isUnasked }) => !isUnasked);
  const isAsked = useView(({ tab }) => tab === 'Chat') && isChosen;
  const hasThread = useView(({ thread }) => thread !== undefined);
  const isAlone = useView(({ thread }) => !thread || thread.isUnasked === true) && isAsked;
  const isSearching = useView(({ side }) => side?.kind === 'find');
  // biome-ignore lint/correctness/useExhaustiveDependencies: anyone who has ended a search goes on writing
  useLayoutEffect(() => {
    if (!chat || !isAlone || isTypingIn(document.activeElement) || isAnythingOpen()) return;
    // Whoever looked at the files of the chat while they edited a message goes on with that, unless it is being saved.
    const left = leftField(':not([data-chat-input]), [readonly]');
    (left?.dataset.chatInput === 'edit' ? left : composer.current)?.focus();
  }, [chat, isAlone, isSearching, composer]);
  // A thread lies over the field where there is no room beside it: nobody would see the words. Whoever was writing in it before
  // they looked at the files goes on there.
  const isForThread = (pressed: Element) =>
    hasThread &&
    (!hasRoomBeside.matches ||
      isInThread(pressed) ||
      pressed === document.body ||
      (!isAlone && pressed.matches('[role=tab]')));
  // Not even a message that was begun in a chat goes on there with what was meant for the one before.
  const field = isAsked ? composer : COVERED;
  useWriteOn(isChosen ? field : undefined, (pressed) => chat !== undefined && !isForThread(pressed));
}

/**
 * The shortcut sends what stands in the field. Anyone who is in another one, as in a search, a reply, an edit or the description
 * of a task, or has pressed something since, means that: the message is only half-written.
 */
export function useSubmitKey(composer: RefObject<ChatInputHandle | null>): void {
  useEffect(
    () =>
      listen('keyboard-submit', () => {
        const field = fieldInUse();
        const isMeant = !field || (field.matches('[data-chat-input=true]') && !isInThread(field));
        if (isMeant) composer.current?.sendMessage();
      }),
    [composer],
  );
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
