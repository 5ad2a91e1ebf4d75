/*
 * Checks that the ring window hands a choice to ringAction once, and that a key press answers just
 * when it was plainly meant to. The page is opened through the URL hash, and the tests read the
 * calls that reached the mock. Date is all that is faked, so the timing of keys is steered by
 * moving the clock while promises and real timers run as usual.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DesktopBridge } from '../../bridge';
import { CallRingWindowPage } from './CallRingWindowPage';

const ringAction = vi.fn(async (..._: unknown[]): Promise<unknown> => ({ success: true }));
const button = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name });
/**
 * The async act lets the promise that the key handler starts settle, so the outcome of the
 * hand-over is drawn before the next press.
 */
const press = (key: string, on: Element = document.body, repeat = false) =>
  act(async () => void fireEvent.keyDown(on, { key, repeat }));

/**
 * The second that passes after the render puts later presses beyond the time just after opening,
 * in which Enter does not count.
 */
function open(query = ''): void {
  location.hash = `/call-ring${query}`;
  render(<CallRingWindowPage />);
  pass(1000);
}
const pass = (milliseconds: number) => vi.setSystemTime(Date.now() + milliseconds);

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] });
  window.rivive = { app: { ringAction } } as unknown as DesktopBridge;
});
afterEach(() => {
  vi.useRealTimers();
  delete window.rivive;
  vi.clearAllMocks();
});

test('says who calls', () => {
  open('?callId=7&callerName=spring-site-visits&isGroup=1');
  expect(screen.getByRole('heading').textContent).toBe('spring-site-visits');
  expect(screen.getByText('Incoming group call')).toBeTruthy();
});

test('the first choice counts, unless it could not be handed on', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  ringAction.mockResolvedValueOnce({ success: false, error: 'No window' });
  open('?callId=7');
  await press('Enter');
  expect(console.error).toHaveBeenCalledWith('[CALL] ring action failed:', expect.any(Error));
  await press('Escape');
  await press('Enter');
  expect(button('Accept call').disabled).toBe(true);
  expect(ringAction.mock.calls).toEqual([
    ['accept', 7],
    ['decline', 7],
  ]);
});

test('who was typing a message does not accept with it', async () => {
  open();
  // Back to 100 ms after opening (1000 - 900), too early for Enter to accept.
  pass(-900);
  await press('Enter');
  pass(1500);
  // The clock stands still in this loop, so Enter comes 0 ms after the letters and counts as part
  // of the message.
  for (const key of ['o', 'k', 'Enter']) await press(key);
  expect(ringAction).not.toHaveBeenCalled();
  pass(1000);
  await press('Enter');
  expect(ringAction.mock.calls).toEqual([['accept', 0]]);
});

test('a key that was held down before, that presses a button or is given to a text below, does not accept', async () => {
  open();
  await press('Enter', document.body, true);
  const { container } = render(<textarea />);
  await press('Enter', container.firstElementChild as Element);
  // fireEvent does not turn a key press into a click as a browser would, so the click is sent
  // separately below.
  await press('Enter', button('Decline call'));
  expect(ringAction).not.toHaveBeenCalled();
  await act(async () => button('Decline call').click());
  expect(ringAction.mock.calls).toEqual([['decline', 0]]);
});
