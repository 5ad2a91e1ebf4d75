import { fireEvent, render, renderHook, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import type { ChatInputHandle } from '../messages/composer/ChatInput';
import { useComposerFocus } from './use-composer-focus';

test('what is typed at nothing is a message; keys of a field, of a button and of the application are none', () => {
  const focus = vi.fn();
  const composer = { current: { focus } as unknown as ChatInputHandle };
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
});
