/*
 * Dispatches paste events on a field with a limit and counts the toasts so far.
 */
import { render } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { toast } from '../toast';
import { ShortenedPasteNotice } from './ShortenedPasteNotice';

it('says when the end of a pasted text has no room, also where it takes the place of other words', () => {
  const info = vi.spyOn(toast, 'info').mockReturnValue(undefined);
  render(<ShortenedPasteNotice />);
  const field = document.body.appendChild(document.createElement('input'));
  field.maxLength = 10;
  field.value = 'one two';
  const paste = (text: string, from = 7, to = 7) => {
    field.setSelectionRange(from, to);
    const clipboardData = { getData: () => text };
    field.dispatchEvent(Object.assign(new Event('paste', { bubbles: true }), { clipboardData }));
    return info.mock.calls.length;
  };
  // 7 of 10 characters are used, so 3 fit and 4 do not. Replacing the 3 from 4 to 7 makes room for
  // 6, and a seventh is too many.
  expect([paste('123'), paste('1234'), paste('123456', 4, 7), paste('1234567', 4, 7)]).toEqual([0, 1, 1, 2]);
});
