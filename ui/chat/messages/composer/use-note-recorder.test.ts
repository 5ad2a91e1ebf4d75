/*
 * Checks that an answered call pauses a running voice note, with the calendar and the recorder
 * replaced by mocks.
 */
import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { useIsTalking } from '../../../calendar';
import { useRecorder } from '../../../core/media';
import { useNoteRecorder } from './use-note-recorder';

vi.mock('../../../calendar', () => ({ useIsTalking: vi.fn() }));
vi.mock('../../../core/media', () => ({ useRecorder: vi.fn() }));

// The same toggle would resume a paused note, so there it must not be pressed.
test.each([
  ['recording', 1],
  ['paused', 0],
] as const)('a voice note that is %s does not hear the call that is answered', (phase, presses) => {
  const toggle = vi.fn();
  vi.mocked(useRecorder).mockReturnValue({ phase, toggle } as Partial<
    ReturnType<typeof useRecorder>
  > as never);
  const { rerender } = renderHook(() => useNoteRecorder(() => {}));
  expect(toggle).not.toHaveBeenCalled();
  vi.mocked(useIsTalking).mockReturnValue(true);
  rerender();
  expect(toggle).toHaveBeenCalledTimes(presses);
  // The end of the call presses nothing, so the note is not resumed by itself.
  vi.mocked(useIsTalking).mockReturnValue(false);
  rerender();
  expect(toggle).toHaveBeenCalledTimes(presses);
});
