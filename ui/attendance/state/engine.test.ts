import { beforeEach, expect, it, vi } from 'vitest';
import type { DesktopBridge } from '../../../bridge';
import { followDay } from './engine';

const setAttendance = vi.fn();

beforeEach(() => {
  vi.clearAllMocks();
  vi.spyOn(console, 'warn').mockReturnValue();
  window.rivive = { tracking: { setAttendance } } as unknown as DesktopBridge;
});

it.each([
  ['Working', 'CHECKED_IN', { success: true, state: 'CHECKED_IN' }, 'Working'],
  // A break that began here, of which the server has not heard yet.
  ['Working', 'CHECKED_IN', { success: true, state: 'BRB' }, 'On Break'],
  ['On Break', 'BRB', { success: true, state: 'CHECKED_IN' }, 'Working'],
  // An engine of another session knows nothing of this day.
  ['Working', 'CHECKED_IN', { success: true, state: 'CHECKED_OUT' }, 'Working'],
  // A check-out here, of which the server has not heard yet.
  ['Working', 'CHECKED_IN', { success: true, state: 'CHECKED_OUT', hasLeft: true }, 'Not Checked In'],
  ['Not Checked In', 'CHECKED_OUT', { success: true, state: 'CHECKED_OUT' }, 'Not Checked In'],
  ['On Break', 'BRB', { success: false, error: 'Broken' }, 'On Break'],
] as const)('has the engine follow "%s" as %s; after the answer %j the day is "%s"', async (...step) => {
  const [status, state, answer, shown] = step;
  setAttendance.mockResolvedValue(answer);
  expect(await followDay('7|abc', status, 60_000)).toBe(shown);
  expect(setAttendance).toHaveBeenCalledExactlyOnceWith('7|abc', state, 60_000);
});

it('goes by the server when the engine cannot be reached, and in a browser', async () => {
  setAttendance.mockRejectedValue(new Error('No handler'));
  expect(await followDay('7|abc', 'Working')).toBe('Working');
  delete window.rivive;
  expect(await followDay('7|abc', 'On Break')).toBe('On Break');
});
