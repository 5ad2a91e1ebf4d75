import { beforeEach, expect, it, vi } from 'vitest';
import type { DesktopBridge } from '../../../bridge';
import { profile, serve } from '../../core/session/fixtures';
import { followDay, refreshTrackingSettings } from './engine';

const setAttendance = vi.fn();
const setSettings = vi.fn();

beforeEach(() => {
  vi.clearAllMocks();
  vi.spyOn(console, 'warn').mockReturnValue();
  window.rivive = { tracking: { setAttendance, setSettings } } as unknown as DesktopBridge;
  localStorage.setItem('authToken', '7|abc');
  serve({ '/profile': { success: true, data: profile(1) } });
});

it.each([
  ['Working', 'CHECKED_IN', { success: true, state: 'CHECKED_IN' }, 'Working'],
  // A break that began here, of which the server has not heard yet.
  ['Working', 'CHECKED_IN', { success: true, state: 'BRB' }, 'On Break'],
  ['On Break', 'BRB', { success: true, state: 'CHECKED_IN' }, 'Working'],
  // An engine of another session knows nothing of this day.
  ['Working', 'CHECKED_IN', { success: true, state: 'CHECKED_OUT' }, 'Working'],
  ['Not Checked In', 'CHECKED_OUT', { success: true, state: 'CHECKED_OUT' }, 'Not Checked In'],
  ['On Break', 'BRB', { success: false, error: 'Broken' }, 'On Break'],
] as const)('has the engine follow "%s" as %s; after the answer %j the day is "%s"', async (...step) => {
  const [status, state, answer, shown] = step;
  setAttendance.mockResolvedValue(answer);
  expect(await followDay('7|abc', status)).toBe(shown);
  expect(setAttendance).toHaveBeenCalledExactlyOnceWith('7|abc', state);
});

it('goes by the server when the engine cannot be reached, and in a browser', async () => {
  setAttendance.mockRejectedValue(new Error('No handler'));
  expect(await followDay('7|abc', 'Working')).toBe('Working');
  delete window.rivive;
  expect(await followDay('7|abc', 'On Break')).toBe('On Break');
});

it('brings the company’s settings to the engine, unless the company was changed meanwhile', async () => {
  await refreshTrackingSettings('7|abc');
  expect(setSettings).toHaveBeenCalledWith(
    expect.objectContaining({ screenshot_interval: 300, shift_timezone: 'Europe/Oslo' }),
  );
  localStorage.setItem('profileData', '"of the new company"');
  serve({
    '/profile': () => {
      localStorage.setItem('authToken', '8|def');
      return { success: true, data: profile(1) };
    },
  });
  await refreshTrackingSettings('7|abc');
  expect(localStorage.getItem('profileData')).toBe('"of the new company"');
  expect(setSettings).toHaveBeenCalledOnce();
});
