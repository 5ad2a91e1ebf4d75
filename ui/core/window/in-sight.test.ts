/*
 * Changes that a faked intersection observer tells pass through a one-second timer to the
 * `subjects:seen` event, which `seen` records. The module starts its observer once, so a single
 * test takes its elements through focus, cover and leaving in turn.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { listen } from '../events';
import { lookAgain, watchSight } from './in-sight';
import { coverWindow } from './looking';

/**
 * Filled at the first `watchSight`, which creates the observer; `show` has nothing to call before
 * that.
 */
let tell: IntersectionObserverCallback;
vi.stubGlobal(
  'IntersectionObserver',
  class {
    observe = vi.fn();
    unobserve = vi.fn();
    constructor(callback: IntersectionObserverCallback) {
      tell = callback;
    }
  },
);

const seen = vi.fn();
listen('subjects:seen', seen);

/** As much of an element comes into sight as the browser would say. */
function show(element: HTMLElement, intersectionRatio: number, height = 20): void {
  const change = { target: element, intersectionRatio, intersectionRect: { height } };
  tell([change as unknown as IntersectionObserverEntry], {} as IntersectionObserver);
}

function subject(name: string) {
  const element = document.createElement('p');
  element.dataset.subject = name;
  return { element, leave: watchSight(element) };
}

beforeEach(() => {
  vi.useFakeTimers();
  seen.mockClear();
});

test('what stays on the screen is seen once the employee looks at it', () => {
  const focus = vi.spyOn(document, 'hasFocus').mockReturnValue(false);
  const [short, tall, edge] = ['message_1', 'task_2', 'message_3'].map(subject);
  if (!short || !tall || !edge) return;
  show(short.element, 1);
  // Only 0.1 of it shows, but 400 pixels pass the 120 that are enough. The next one has neither
  // half of itself nor that height.
  show(tall.element, 0.1, 400);
  show(edge.element, 0.1);
  vi.runAllTimers();
  expect(seen).not.toHaveBeenCalled();

  const uncover = coverWindow();
  focus.mockReturnValue(true);
  window.dispatchEvent(new Event('focus'));
  vi.runAllTimers();
  expect(seen).not.toHaveBeenCalled();

  uncover();
  // The second counts from the uncovering, not from when they came into sight.
  vi.advanceTimersByTime(900);
  expect(seen).not.toHaveBeenCalled();
  vi.advanceTimersByTime(100);
  expect(seen).toHaveBeenCalledExactlyOnceWith(['message_1', 'task_2']);

  tall.element.dataset.covered = 'true';
  lookAgain();
  vi.runAllTimers();
  expect(seen).toHaveBeenLastCalledWith(['message_1']);

  short.leave?.();
  show(tall.element, 0);
  // With nothing in sight the timer tells nothing, hence three calls in the end and not four.
  vi.runAllTimers();
  show(edge.element, 0.6);
  lookAgain();
  vi.runAllTimers();
  expect(seen).toHaveBeenLastCalledWith(['message_3']);
  expect(seen).toHaveBeenCalledTimes(3);
});
