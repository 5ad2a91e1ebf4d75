import { act, cleanup, fireEvent, render, renderHook, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { useWriteOn } from '../../core/window/use-write-on';
import type { ChatInputHandle } from '../messages/composer/ChatInput';
import { isInThread } from '../messages/thread/ThreadPanel';
import { useComposerFocus } from './use-composer-focus';
import { closeThread, openThread } from './view';

afterEach(() => {
  cleanup();
  closeThread();
});

test('what is typed at nothing is a message; keys of a field, of a button and of the application are none', () => {
  const focus = vi.fn();
  const field = { focus, value: '' };
  const composer = { current: field as unknown as ChatInputHandle };
  renderHook(() => useComposerFocus(composer, 'dm_dm_1_2'));
  render(
    <>
      <button type="button">React</button>
      <input />
    </>,
  );
  focus.mockClear();
  const button = screen.getByRole('button');
  for (const key of [{ key: ' ' }, { key: 'Enter' }, { key: 'c', ctrlKey: true }, { key: '1', altKey: true }])
    fireEvent.keyDown(button, key);
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'a' });
  expect(focus).not.toHaveBeenCalled();
  fireEvent.keyDown(button, { key: 'a' });
  fireEvent.keyDown(document.body, { key: 'ü' });
  expect(focus).toHaveBeenCalledTimes(2);
  // After a reaction in the middle of a sentence the next word is not joined to the last.
  field.value = 'I will be there';
  fireEvent.keyDown(document.body, { key: ' ' });
  fireEvent.keyUp(button, { key: 'Tab' });
  fireEvent.keyDown(button, { key: ' ' });
  expect(focus).toHaveBeenCalledTimes(3);
  fireEvent.pointerDown(button);
  fireEvent.keyUp(button, { key: 'Escape' });
  fireEvent.keyDown(button, { key: ' ' });
  expect(focus).toHaveBeenCalledTimes(4);
  // It was opened by a click, looked at and closed.
  fireEvent.keyUp(button, { key: 'Escape' });
  fireEvent.keyDown(button, { key: ' ' });
  expect(focus).toHaveBeenCalledTimes(5);
  fireEvent.keyDown(button, { key: 'v', ctrlKey: true });
  expect(focus).toHaveBeenCalledTimes(6);
  fireEvent.keyUp(button, { key: 'Tab' });
  fireEvent.keyDown(button, { key: ' ' });
  expect(focus).toHaveBeenCalledTimes(6);
});

test.each([
  ['the message that was edited last', 'message', ['chat']],
  ['a reply', 'reply', ['thread']],
  ['nothing', undefined, []],
])('beside a thread what is typed at %s goes where that stands', (_, pressed, expected) => {
  act(() => openThread({ id: '7' }));
  const focused: string[] = [];
  const composer = (name: string) => ({
    current: { value: '', focus: () => void focused.push(name) } as ChatInputHandle,
  });
  renderHook(() => {
    useComposerFocus(composer('chat'), 'dm_dm_1_2');
    useWriteOn(composer('thread'), isInThread);
  });
  render(
    <>
      <button type="button">message</button>
      <aside aria-label="Thread">
        <button type="button">reply</button>
      </aside>
    </>,
  );
  focused.length = 0;
  fireEvent.keyDown(pressed ? screen.getByText(pressed) : document.body, { key: 'a' });
  expect(focused).toEqual(expected);
});
