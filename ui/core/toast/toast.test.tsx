/*
 * Drives a mounted `Toaster` on fake time and checks what stands in the document after each step.
 * Toasts are raised inside `act`, `pass` then moves the clock by exact milliseconds, and `point`
 * plays a mouse over the stack. A toast closed by time, button or handle stays in the document for
 * `TOAST_CONFIG.removedelay` while it leaves, so the tests let that time pass before they expect
 * it gone. The last tests need no clock and check single cards and helper functions.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../events';
import {
  DEFAULT_TOAST_OPTIONS,
  formatFileSize,
  getViewportPosition,
  raiseToast,
  TOAST_CONFIG,
  ToastCard,
  Toaster,
  toast,
} from '.';

beforeEach(() => {
  vi.useFakeTimers();
  render(<Toaster />);
});
afterEach(() => {
  // Timers that a test left pending must run out while the clock is still fake, and inside `act`,
  // so that the updates they cause are applied before real time returns.
  act(() => void vi.runAllTimers());
  vi.useRealTimers();
});

const pass = (ms: number) => act(() => void vi.advanceTimersByTime(ms));
const point = (type: 'pointerenter' | 'pointerleave') =>
  act(() => {
    // A plain `Event` has no `pointerType`, so it is added by hand. Made without options the event
    // does not bubble either, which is why it is dispatched on the labelled element itself.
    const event = Object.assign(new Event(type), { pointerType: 'mouse' });
    screen.getByLabelText(/Notifications/).dispatchEvent(event);
  });

test('a toast closes by itself after its duration, and waits while somebody reads', () => {
  act(() => toast.success('Saved'));
  // Leaves 1300 ms. The 300 ms until the stack opens still count, so 1000 ms remain while the
  // pointer rests there for a minute. After it leaves, 999 ms change nothing and one more starts
  // the leaving.
  pass(TOAST_CONFIG.duration - 1300);
  point('pointerenter');
  pass(300);
  pass(60_000);
  expect(screen.getByText('Saved')).toBeTruthy();
  point('pointerleave');
  pass(999);
  expect(screen.getByText('Saved').closest('[data-leaving]')).toBeNull();
  pass(1);
  expect(screen.getByText('Saved').closest('[data-leaving]')).toBeTruthy();
  pass(TOAST_CONFIG.removedelay);
  expect(screen.queryByText('Saved')).toBeNull();
});

test('a pointer that crosses the toasts opens none of them over the button that it goes to', () => {
  act(() => toast.success('Saved'));
  const stack = screen.getByLabelText(/Notifications/);
  point('pointerenter');
  // Half of the 300 ms that open the stack below. Leaving must cancel the pending opening, or the
  // stack would open during the second that follows.
  pass(150);
  expect(stack.dataset.collapsed).toBe('');
  point('pointerleave');
  pass(1000);
  expect(stack.dataset.collapsed).toBe('');
  point('pointerenter');
  pass(300);
  expect(stack.dataset.collapsed).toBeUndefined();
});

test('the toasts go with the session', () => {
  act(() => toast.error('Failed to load tasks'));
  // No time passes after the event, so the toast has to vanish at once and not by way of the
  // leaving delay.
  act(() => fire('workspace:changed'));
  expect(screen.queryByText('Failed to load tasks')).toBeNull();
});

test('undo is offered for eight seconds and acts once', () => {
  const chosen = vi.fn();
  const runOut = vi.fn();
  act(() => {
    toast.undo('Task deleted', 'GF-97', runOut);
    toast.undo('Task archived', 'GF-98', chosen);
  });
  pass(7999);
  // The newest toast comes first in the document, so this is the button of "Task archived", one
  // millisecond before its time is up.
  const [newest] = screen.getAllByRole('button', { name: 'Undo' });
  // `getAllByRole` throws when nothing matches, so this condition cannot hide a missing button.
  if (newest) fireEvent.click(newest);
  pass(TOAST_CONFIG.removedelay);
  expect(screen.queryByText('Task archived')).toBeNull();
  // The other toast runs out untouched; its callback must stay silent, because the end of the time
  // is not a choice to undo.
  pass(8000);
  expect(screen.queryByText('Task deleted')).toBeNull();
  expect(chosen).toHaveBeenCalledTimes(1);
  expect(runOut).not.toHaveBeenCalled();
});

test('a card that acts as a whole keeps its own close button apart', () => {
  const opened = vi.fn();
  const closed = vi.fn();
  const around = vi.fn();
  // Hears a click that bubbles up to the body. That it stays silent shows that the close button
  // keeps its click from the card and from whatever surrounds the toasts.
  document.body.addEventListener('click', around, { once: true });
  act(() => {
    raiseToast({
      ...DEFAULT_TOAST_OPTIONS,
      description: <ToastCard type="message" title="Owen Treharne" onClick={opened} onClose={closed} />,
    });
  });
  const [button] = screen.getAllByRole('button', { name: 'Close notification' });
  if (button) fireEvent.click(button);
  pass(TOAST_CONFIG.removedelay);
  expect(screen.queryByText('Owen Treharne')).toBeNull();
  expect(closed).toHaveBeenCalledTimes(1);
  expect(opened).not.toHaveBeenCalled();
  expect(around).not.toHaveBeenCalled();
});

test('past the limit the oldest toast goes; a handle closes its own toast only', () => {
  // One toast more than may stand at once, each raised in an `act` of its own. The numbers used
  // below need a limit of at least 4: toasts 0 to 4 are then raised and 0 is pushed out.
  const handles = Array.from({ length: TOAST_CONFIG.limit + 1 }, (_, n) => {
    let handle: { dismiss(): void } | undefined;
    act(() => {
      handle = raiseToast({ description: `Toast ${n}` });
    });
    return handle;
  });
  expect(screen.queryByText('Toast 0')).toBeNull();
  act(() => handles[3]?.dismiss());
  pass(TOAST_CONFIG.removedelay);
  expect(screen.queryByText('Toast 3')).toBeNull();
  expect(screen.getByText('Toast 4')).toBeTruthy();
});

test('a card shows its link only with both a label and a deed', () => {
  render(
    <>
      <ToastCard type="info" title="Saved" actionLabel="Show in Folder" onAction={() => {}} />
      <ToastCard type="info" title="Saved" actionLabel="Nothing to do" />
    </>,
  );
  expect(screen.getByText('Show in Folder')).toBeTruthy();
  expect(screen.queryByText('Nothing to do')).toBeNull();
});

test('an unknown place is the lower right corner', () => {
  expect(getViewportPosition('middle')).toBe(getViewportPosition('bottom-right'));
});

// Below 1024 the bytes are shown whole; from there on two decimals appear, so 1536 / 1024 gives
// 1.50 KB.
test.each([
  [0, '0 B'],
  [1023, '1023 B'],
  [1024, '1.00 KB'],
  [1536, '1.50 KB'],
  [1024 ** 2, '1.00 MB'],
  [1024 ** 3, '1.00 GB'],
])('%i bytes read as %s', (bytes, text) => {
  expect(formatFileSize(bytes)).toBe(text);
});
