import { afterEach, expect, it, vi } from 'vitest';
import { mayNotify, showNotification } from './show-notification';

/**
 * Hoisted, because the mock's factory is moved above the imports and could not reach an ordinary
 * constant.
 */
const system = vi.hoisted(() => ({ refusal: '', shown: [] as { close(): void }[] }));
vi.mock('electron', async () => {
  const { EventEmitter } = await import('node:events');
  class Notification extends EventEmitter {
    close = vi.fn();
    show() {
      system.shown.push(this);
      if (system.refusal) this.emit('failed', {}, system.refusal);
      else this.emit('show');
    }
  }
  return { app: {}, Notification };
});

const { platform } = process;
afterEach(() => Object.defineProperty(process, 'platform', { value: platform }));

it.each([
  ['', true],
  ['Notifications are not allowed for this application', false],
])('tells what macOS says of notifications: "%s"', async (refusal, isAllowed) => {
  Object.defineProperty(process, 'platform', { value: 'darwin' });
  // Reset, so that calls logged in an earlier row do not count in this one.
  const log = vi.spyOn(console, 'error').mockReset().mockReturnValue();
  system.refusal = refusal;
  expect(await mayNotify()).toBe(isAllowed);
  showNotification({ title: 'Owen Treharne' });
  // The refused probe of mayNotify logs nothing, so the one line comes from showNotification.
  expect(log.mock.calls).toEqual(refusal ? [['Not shown:', 'Owen Treharne', refusal]] : []);
});

it('takes back the oldest of too many, since an answer to it would be lost', () => {
  system.shown = [];
  // Counts 0 to 100, which is 101 notifications. With 100 held, the last one pushes out the first
  // of this loop, whatever earlier tests left in the list.
  for (let number = 0; number <= 100; number++) showNotification({ title: 'Owen Treharne' });
  expect(system.shown.at(0)?.close).toHaveBeenCalled();
  expect(system.shown.at(-1)?.close).not.toHaveBeenCalled();
});
