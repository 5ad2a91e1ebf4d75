/*
 * Checks the wording of the time left, then takes three events through being due, moved and
 * cancelled. The clock is fake and starts at noon UTC, and `fetch` answers with whatever `events`
 * holds at that moment. A change on the server is therefore played by setting `events` and then
 * invalidating `CALENDAR`.
 */
import { act, render } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { invalidate } from '../../core/data/queries';
import { notificationService } from '../../core/notifications';
import { AuthContext } from '../../core/session/context';
import type { AuthContextValue } from '../../core/session/types';
import { CALENDAR } from '../data/events';
import type { SentEvent } from '../data/read-answers';
import { ReminderStarter } from './ReminderStarter';
import { timingText } from './reminders';

let events: SentEvent[];
const NOON = Date.parse('2026-03-05T12:00:00Z');

beforeEach(() => {
  vi.useFakeTimers({ now: NOON });
  vi.spyOn(notificationService, 'show').mockReturnValue(() => {});
  vi.stubGlobal('fetch', async () => Response.json({ success: true, data: events }));
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

// 150 minutes are 2.5 hours, which `Math.round` takes up to 3.
test.each([
  [0, 'starting now!'],
  [1, 'starts in 1 minute'],
  [45, 'starts in 45 minutes'],
  [60, 'starts in 1 hour'],
  [150, 'starts in 3 hours'],
])('%i minutes before, it %s', (minutes, text) => {
  expect(timingText(minutes)).toBe(text);
});

test('each reminder comes once, in time, and follows what happens to its event', async () => {
  // The mock's own list of calls, which grows as the test goes on.
  const told = vi.mocked(notificationService.show).mock.calls;
  const newest = () => told.at(-1)?.[0].body;
  const at = (start_time: string, id = 1): SentEvent => ({
    id,
    title: `Visit ${id}`,
    start_time,
    has_reminder: true,
    reminder_minutes_before: [15, 0],
  });
  // Without a zone the server's times are UTC.
  events = [at('2026-03-05 12:30:00'), at('2026-03-05 12:03:00', 2), at('2026-03-05 11:59:00', 3)];
  const session = { employee: { id: 7 } } as AuthContextValue;
  render(
    <AuthContext value={session}>
      <ReminderStarter />
    </AuthContext>,
  );
  const pass = (minutes: number) => act(() => vi.advanceTimersByTimeAsync(minutes * 60_000));
  await pass(0);
  // The 15-minute moment of event 2 was 11:48, but it begins only at 12:03 and so is still told.
  // Event 3 began at 11:59, and its last reminder was due until just before 12:00.
  expect(told.map(([{ body }]) => body)).toEqual(['Visit 2 — starts in 3 minutes']);
  await pass(3);
  expect(newest()).toBe('Visit 2 — starting now!');
  await pass(12);
  expect(newest()).toBe('Visit 1 — starts in 15 minutes');

  // A colleague moves it, and cancels it later.
  events = [at('2026-03-05 14:00:00')];
  invalidate(CALENDAR);
  // Now 12:35, past the old start at 12:30, which must no longer be told.
  await pass(20);
  expect(told).toHaveLength(3);
  // Now 13:45, 15 minutes before the new start.
  await pass(70);
  expect(newest()).toBe('Visit 1 — starts in 15 minutes');
  events = [];
  invalidate(CALENDAR);
  // Now 14:45, and the cancelled start at 14:00 has passed in silence.
  await pass(60);
  expect(told).toHaveLength(4);
});
