/*
 * Checks where a key goes that is typed while no field has the focus, and from where the submit
 * shortcut sends. Most tests mount `WriteOn` beside some fields and buttons, fire key events at
 * them and look at which field was focused; a fired `keydown` writes no text, so the focus is all
 * there is to see. The view is shared by the whole file, and chats, tabs and threads are set
 * through its own functions.
 */
import { act, cleanup, fireEvent, render, renderHook, screen } from '@testing-library/react';
import { type ReactNode, type RefObject, useRef } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { useWriteOn } from '../../core/window/use-write-on';
import { WriteOn } from '../../core/window/WriteOn';
import type { ChatInputHandle } from '../messages/composer/ChatInput';
import { isInThread } from '../messages/thread/in-thread';
import { useChatKeys } from './use-chat-keys';
import { useComposerFocus, useSubmitKey } from './use-composer-focus';
import { closeThread, hasRoomBeside, moveOn, openChat, openThread, showTab, useView } from './view';

afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
  // The view outlives a test, and a thread left open would draw the keys of the next one to
  // itself.
  closeThread();
});

test('what is typed at nothing is a message; keys of a field, of a button and of the application are none', () => {
  const focus = vi.fn();
  // `value` is changed further down: a blank goes to the message only once something has been
  // begun there.
  const field = { focus, value: '' };
  const composer = { current: field as unknown as ChatInputHandle };
  renderHook(() => useComposerFocus(composer, 'dm_dm_1_2'));
  render(
    <>
      <WriteOn />
      <button type="button">React</button>
      <input type="search" />
    </>,
  );
  // Calls made while mounting are not to be counted, so the numbers below start with the first
  // key.
  focus.mockClear();
  const button = screen.getByRole('button');
  // A blank and Enter would press the button, and the other two are shortcuts. None of them begins
  // a message.
  for (const key of [{ key: ' ' }, { key: 'Enter' }, { key: 'c', ctrlKey: true }, { key: '1', altKey: true }])
    fireEvent.keyDown(button, key);
  fireEvent.keyDown(screen.getByRole('searchbox'), { key: 'a' });
  expect(focus).not.toHaveBeenCalled();
  fireEvent.keyDown(button, { key: 'a' });
  fireEvent.keyDown(document.body, { key: 'ü' });
  // One for the letter at the button and one for the "ü", which counts as a letter too.
  expect(focus).toHaveBeenCalledTimes(2);
  // After a reaction in the middle of a sentence the next word is not joined to the last.
  field.value = 'I will be there';
  fireEvent.keyDown(document.body, { key: ' ' });
  // Whoever came to the button with Tab means to press it with the blank, so the count stays at 3
  // despite the begun sentence.
  fireEvent.keyDown(button, { key: 'Tab' });
  fireEvent.keyUp(button, { key: 'Tab' });
  fireEvent.keyDown(button, { key: ' ' });
  expect(focus).toHaveBeenCalledTimes(3);
  // The pointer has been used since, so the blank belongs to the sentence again. Escape does not
  // count as moving about by keyboard.
  fireEvent.pointerDown(button);
  fireEvent.keyUp(button, { key: 'Escape' });
  fireEvent.keyDown(button, { key: ' ' });
  expect(focus).toHaveBeenCalledTimes(4);
  // It was opened by a click, looked at and closed.
  fireEvent.keyUp(button, { key: 'Escape' });
  fireEvent.keyDown(button, { key: ' ' });
  expect(focus).toHaveBeenCalledTimes(5);
  // Unlike Ctrl+C above, pasting brings something into the message and therefore leads to the
  // field.
  fireEvent.keyDown(button, { key: 'v', ctrlKey: true });
  expect(focus).toHaveBeenCalledTimes(6);
  // Tab turns it round once more, and the blank is left to the button.
  fireEvent.keyDown(button, { key: 'Tab' });
  fireEvent.keyUp(button, { key: 'Tab' });
  fireEvent.keyDown(button, { key: ' ' });
  expect(focus).toHaveBeenCalledTimes(6);
});

/** Its field, and nothing else of a chat. */
function Chat({ begun }: { begun: string }) {
  const composer = useRef<HTMLTextAreaElement>(null);
  // The hook gets the real text area, so that `document.activeElement` can show whether it was
  // focused.
  useComposerFocus(composer as unknown as RefObject<ChatInputHandle>, 'group_502');
  return (
    <section data-unasked={useView(({ isUnasked }) => isUnasked)}>
      <textarea ref={composer} data-chat-input="true" aria-label="Message" defaultValue={begun} />
    </section>
  );
}

test.each(['', 'The ladder is'])(
  'what was meant for a channel that has ended goes on in no other chat, where "%s" was begun, until that is chosen',
  (begun) => {
    // `Chat` writes in 502, the one moved on to. 501 is the channel that has ended.
    const [ended, next] = [{ groupId: 501 }, { groupId: 502 }];
    openChat(next);
    const before = render(<Chat begun={begun} />);
    // The field has been used before. Even so, coming back to it by `moveOn` must not let it take
    // what is typed.
    fireEvent.click(screen.getByLabelText('Message'));
    before.unmount();
    openChat(ended);
    moveOn(next);
    render(
      <>
        <WriteOn />
        <Chat begun={begun} />
      </>,
    );
    // Sends the key to whatever has the focus, as a browser would, and tells whether the message
    // field has it afterwards.
    const isTyping = () => {
      fireEvent.keyDown(document.activeElement ?? document.body, { key: 'a' });
      return document.activeElement === screen.getByLabelText('Message');
    };
    expect(isTyping()).toBe(false);
    // The chat is the same as before. What differs is that it is now opened by choice, and that
    // alone lets the keys through.
    act(() => openChat(next));
    expect(isTyping()).toBe(true);
  },
);

/**
 * Makes the fields inert on other tabs, so they stay mounted with their text but cannot be used
 * until the chat is back.
 */
const BelowTabs = ({ children }: { children: ReactNode }) => (
  <div inert={useView(({ tab }) => tab !== 'Chat')}>{children}</div>
);

test('whoever looks at the files of a chat, or its pins, goes on where they were writing', () => {
  const field = (kind: string) => <textarea data-chat-input={kind} aria-label={kind} />;
  render(
    <>
      <WriteOn />
      <button type="button">Pins</button>
      <BelowTabs>
        {field('edit')}
        {field('true')}
      </BelowTabs>
    </>,
  );
  const composer = { current: screen.getByLabelText('true') as unknown as ChatInputHandle };
  renderHook(() => useComposerFocus(composer, 'dm_dm_1_2'));
  renderHook(() => useChatKeys(() => 'online'));
  // Two fields with three ways back each. The field that was left must get the focus, be it the
  // edit or the composer.
  for (const kind of ['edit', 'true']) {
    const written = screen.getByLabelText(kind);
    for (const [tab, leave] of [
      ['Media', () => showTab('Chat')],
      ['Pins', () => fire('keyboard-close-modals')],
      ['Pins', () => void fireEvent.keyDown(screen.getByText('Pins'), { key: 'a' })],
    ] as const) {
      act(() => written.focus());
      act(() => showTab(tab));
      // A browser takes the focus from an element that becomes inert. Here the test does it by
      // hand.
      act(() => written.blur());
      act(leave);
      expect(document.activeElement).toBe(written);
    }
  }
  const saved = screen.getByLabelText<HTMLTextAreaElement>('edit');
  act(() => saved.focus());
  // A field that became read-only takes no more words, so the focus falls to the composer on the
  // way back.
  saved.readOnly = true;
  act(() => showTab('Media'));
  act(() => saved.blur());
  act(() => showTab('Chat'));
  expect(document.activeElement).toBe(composer.current);
});

// The columns are the button at which the key is pressed (none means the page itself), the field
// left last with its text, and the places that get the focus. A half-written text wins over the
// button: with "With the" in the thread a key at a message goes to the thread, with an empty text
// to the chat.
test.each<
  [string, string | undefined, { in: string; text: string } | undefined, string[], isNarrow?: boolean]
>([
  ['the message that was edited last', 'message', undefined, ['chat']],
  ['a reply', 'reply', undefined, ['thread']],
  ['nothing', undefined, undefined, []],
  ['what has gone with the press, after a reply', undefined, { in: 'thread', text: '' }, ['thread']],
  ['what has gone with the press, after a message', undefined, { in: 'chat', text: '' }, ['chat']],
  ['a message, in the middle of a reply', 'message', { in: 'thread', text: 'With the' }, ['thread']],
  ['a reply, in the middle of a message', 'reply', { in: 'chat', text: 'With the' }, ['chat']],
  ['a message, after a reply', 'message', { in: 'thread', text: '' }, ['chat']],
  [
    'what stands above a thread that lies over the chat',
    'message',
    { in: 'thread', text: '' },
    ['thread'],
    true,
  ],
])('beside a thread what is typed at %s goes where it was meant', (_, pressed, left, expected, isNarrow) => {
  // Decides whether the thread stands beside the chat or lies over it. In the last row it covers
  // the chat, so the thread gets the key even from a message.
  vi.spyOn(hasRoomBeside, 'matches', 'get').mockReturnValue(!isNarrow);
  act(() => openThread({ id: '7' }));
  // Both the handles and the text areas write into this list, so a focus shows up whichever way it
  // was given.
  const focused: string[] = [];
  const composer = (name: string) => ({
    current: { value: left?.text ?? '', focus: () => void focused.push(name) } as ChatInputHandle,
  });
  renderHook(() => {
    useComposerFocus(composer('chat'), 'dm_dm_1_2');
    useWriteOn(composer('thread'), isInThread);
  });
  const field = (place: string) => (
    <textarea
      data-chat-input="true"
      data-testid={place}
      defaultValue={left?.in === place ? left.text : ''}
      onFocus={() => focused.push(place)}
    />
  );
  render(
    <>
      <WriteOn />
      <button type="button">message</button>
      {field('chat')}
      <aside aria-label="Thread">
        <button type="button">reply</button>
        {field('thread')}
      </aside>
    </>,
  );
  // Leaving the field is what tells the code where somebody was writing last.
  if (left) fireEvent.focusOut(screen.getByTestId(left.in));
  // Emptied in place, since the handlers above hold this same array.
  focused.length = 0;
  fireEvent.keyDown(pressed ? screen.getByText(pressed) : document.body, { key: 'a' });
  expect(focused).toEqual(expected);
});

test('the shortcut that sends leaves a half-written message alone for whoever writes elsewhere', () => {
  const sendMessage = vi.fn();
  renderHook(() => useSubmitKey({ current: { sendMessage } as unknown as ChatInputHandle }));
  render(
    <>
      <input type="search" aria-label="Search" />
      <textarea data-chat-input="edit" aria-label="Edit" />
      <textarea aria-label="Description" />
      <button type="button">React</button>
      <textarea data-chat-input="true" aria-label="Message" />
    </>,
  );
  // Focuses the places one after the other and fires the shortcut from the last. The button has no
  // label and is found by its text.
  const isSentFrom = (...places: string[]) => {
    sendMessage.mockClear();
    for (const place of places) (screen.queryByLabelText(place) ?? screen.getByText(place)).focus();
    fire('keyboard-submit');
    return sendMessage.mock.calls.length > 0;
  };
  // A button does not decide by itself. After the edit or the description it sends nothing,
  // whereas after the message field, as checked below, the same button does.
  const elsewhere = [['Search'], ['Edit'], ['Edit', 'React'], ['Description'], ['Description', 'React']];
  expect(elsewhere.filter((places) => isSentFrom(...places))).toEqual([]);
  expect([isSentFrom('Message'), isSentFrom('Message', 'React')]).toEqual([true, true]);
});
