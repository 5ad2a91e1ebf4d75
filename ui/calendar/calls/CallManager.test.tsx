/*
 * Plays a call through its phases by redrawing CallManager with a mocked useCall, and checks that
 * a call which came and ended during text composition leaves nothing on the screen. CallScreen is
 * replaced by a paragraph with the phase, so the text found tells what is shown.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { expect, test, vi } from 'vitest';
import { TYPING_MS } from '../../core/window/after-typing';
import { CallManager } from './CallManager';
import { type CallPhase, INITIAL_CALL_STATE } from './call';
import { useCall } from './use-call';

vi.mock('./use-call');
vi.mock('./use-ringing');
vi.mock('../../core/session', async (load) => ({ ...(await load<object>()), useAuthContext: () => ({}) }));
vi.mock('./CallScreen', () => ({ CallScreen: ({ phase }: { phase: string }) => <p>{phase}</p> }));

test('a call that ended while a word was composed does not cover the next one', async () => {
  const draw = (phase: CallPhase) => {
    vi.mocked(useCall).mockReturnValue({ state: { ...INITIAL_CALL_STATE, phase } } as ReturnType<
      typeof useCall
    >);
    return (
      <MemoryRouter>
        <input />
        <CallManager />
      </MemoryRouter>
    );
  };
  const { rerender } = render(draw('outgoing'));
  // Showing one call first gets the on-demand screen loaded; otherwise the final check could pass
  // merely because it was still loading. The wait needs real timers, so they are faked afterwards.
  await screen.findByText('outgoing');
  rerender(draw('idle'));

  vi.useFakeTimers();
  const field = screen.getByRole('textbox');
  field.focus();
  fireEvent.compositionStart(field);
  rerender(draw('incoming'));
  rerender(draw('ended'));
  fireEvent.compositionEnd(field);
  await vi.advanceTimersByTimeAsync(2 * TYPING_MS);
  vi.useRealTimers();
  // This redraw runs inside act, so a late request to show the call would be drawn before the
  // check.
  rerender(draw('ended'));
  expect(screen.queryByText('ended')).toBeNull();
});
