/*
 * Follows a rename through changes of focus and the end of its page, counting how often the new
 * name is reported.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { InlineRename } from './InlineRename';

test('a name is written on after a call or another window, and kept once its field is left', () => {
  const onRename = vi.fn();
  render(
    <>
      <InlineRename label="Title" name="Gate" onRename={onRename} onClose={vi.fn()} />
      <div role="dialog">
        <button type="button">Decline</button>
      </div>
      <button type="button">Elsewhere</button>
    </>,
  );
  const field = screen.getByLabelText<HTMLInputElement>('Title');
  fireEvent.input(field, { target: { value: 'Gate is' } });
  // Position 7 is the end of 'Gate is'. Were the text selected again when the focus returns, the
  // start would be 0.
  field.setSelectionRange(7, 7);
  // The window loses the focus, and its field has it still.
  fireEvent.blur(field);
  screen.getByText('Decline').focus();
  field.focus();
  expect([onRename.mock.calls, field.selectionStart]).toEqual([[], 7]);
  // Focus that goes to a plain button outside a dialog ends the rename.
  screen.getByText('Elsewhere').focus();
  expect(onRename.mock.calls).toEqual([['Gate is']]);
});

test('a half-written name outlives its page', () => {
  const onRename = vi.fn();
  render(<InlineRename label="Chat name" name="Gate" onRename={onRename} onClose={vi.fn()} />);
  fireEvent.input(screen.getByLabelText('Chat name'), { target: { value: 'Gate 4' } });
  // No blur comes before this, so the page's own event must report the name, and only once.
  fireEvent(window, new Event('pagehide'));
  expect(onRename.mock.calls).toEqual([['Gate 4']]);
});
