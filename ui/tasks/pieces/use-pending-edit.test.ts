/*
 * Checks that usePendingEdit holds an edit back when the page is merely hidden, and saves it once
 * when the page is hidden after beforeunload.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { usePendingEdit } from './use-pending-edit';

test('what is being written is saved when its page closes, and not when another tab is looked at', () => {
  const save = vi.fn();
  const { result } = renderHook(() => usePendingEdit<string>(save));
  act(() => result.current.change('Pilot at'));
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  const hide = () => act(() => void document.dispatchEvent(new Event('visibilitychange')));
  hide();
  expect(save).not.toHaveBeenCalled();
  // Without this event the second hiding would be the same as the first, which saved nothing.
  window.dispatchEvent(new Event('beforeunload'));
  hide();
  expect(save.mock.calls).toEqual([['Pilot at']]);
});
