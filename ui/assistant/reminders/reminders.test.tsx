import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { local } from '../../core/storage/local';
import { TIMEZONE_STORAGE_KEY } from '../../core/time';
import { Toaster } from '../../core/toast';
import { currentScope } from '../core/scope';
import { AssistantReminders } from './AssistantReminders';
import { reminderActionTools } from './tools';

const noticed = vi.fn();
let isThere = true;
const pass = (minutes: number) => act(() => vi.advanceTimersByTimeAsync(minutes * 60_000));
const set = (text: string, at: string) => reminderActionTools.set_reminder({ text, at }, currentScope());
const open = () =>
  render(
    <>
      <AssistantReminders />
      <Toaster />
    </>,
  );

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-09-25T14:00:00Z') });
  localStorage.setItem(TIMEZONE_STORAGE_KEY, JSON.stringify('America/New_York'));
  isThere = true;
  vi.spyOn(document, 'hasFocus').mockImplementation(() => isThere);
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue();
  vi.stubGlobal(
    'Notification',
    class {
      static permission = 'granted';
      close() {}
      constructor(_: string, { body }: NotificationOptions) {
        noticed(body);
      }
    },
  );
});
afterEach(() => {
  cleanup();
  localStorage.clear();
  noticed.mockClear();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test('a reminder waits for whoever is away, and stays until they have closed it', async () => {
  const text = `Call Ana ${'about the lid '.repeat(20)}today`;
  await set(text, '2026-09-25 10:05');
  open();
  isThere = false;
  window.dispatchEvent(new Event('blur'));
  await pass(9);
  expect(noticed.mock.calls).toEqual([[text]]);
  expect(screen.queryByText(text)).toBeNull();

  isThere = true;
  act(() => void window.dispatchEvent(new Event('focus')));
  await pass(5);
  expect(screen.getAllByText(text)).toHaveLength(1);
});

test('one whose time came while the application was closed is told afterwards, with its time', async () => {
  await set('Call Ana', '2026-09-25 10:05');
  vi.setSystemTime(new Date('2026-09-28T12:00:00Z'));
  open();
  await pass(0);
  expect(screen.getByText('Call Ana (Fri, Sep 25, 10:05 AM)')).toBeDefined();
});

test('nobody relies on a reminder that could not be kept', async () => {
  vi.spyOn(local, 'set').mockReturnValue(false);
  await expect(set('Call Ana', '2026-09-25 10:05')).rejects.toThrow('not set');
});
