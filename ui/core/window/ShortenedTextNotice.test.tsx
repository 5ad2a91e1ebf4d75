/*
 * Dispatches `beforeinput` on a field with a limit and counts the toasts so far.
 */
import { render } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { toast } from '../toast';
import { ShortenedTextNotice } from './ShortenedTextNotice';

it('says when the end of a text has no room, also where it takes the place of other words, and once for what is typed', () => {
  const info = vi.spyOn(toast, 'info').mockReturnValue(undefined);
  render(<ShortenedTextNotice />);
  const field = document.body.appendChild(document.createElement('input'));
  field.maxLength = 10;
  field.value = 'one two';
  const write = (data: string, from = 7, to = 7) => {
    field.setSelectionRange(from, to);
    field.dispatchEvent(new InputEvent('beforeinput', { bubbles: true, data }));
    return info.mock.calls.length;
  };
  expect([write('123'), write('1234'), write('123456', 4, 7), write('1234567', 4, 7)]).toEqual([0, 1, 1, 2]);
  field.value = 'one two th';
  // The field holds 10 of 10. Replacing the last letter fits and ends the silence, so the next `r`
  // is told of. The `e` right after it is not, but ` four` is, being longer than one letter.
  expect([write('r', 9, 10), write('r', 10, 10), write('e', 10, 10), write(' four', 10, 10)]).toEqual([
    2, 3, 3, 4,
  ]);
});
