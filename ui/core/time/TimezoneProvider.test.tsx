/*
 * Renders the hook inside the real provider and checks what it shows, what it stores and what
 * `getActiveTimezone` returns. The machine's zone is moved through the TZ variable and the poll is
 * driven by a fake clock, so no test waits. Storage, clock and zone are shared by the whole file
 * and are put back after each test.
 */
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fire } from '../events';
import { getActiveTimezone, TIMEZONE_STORAGE_KEY, TimezoneProvider, useTimezone } from './index';

/** Moves the machine to a zone. */
const moveTo = (zone: string) => vi.stubEnv('TZ', zone);

beforeEach(() => {
  moveTo('Europe/Berlin');
  vi.useFakeTimers();
  vi.spyOn(console, 'log').mockReturnValue();
});
afterEach(() => {
  cleanup();
  localStorage.clear();
  vi.useRealTimers();
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
});

/**
 * `result.current` is replaced at each render, so the tests read it again after every `act` and
 * don't keep its fields.
 */
const provided = () => renderHook(useTimezone, { wrapper: TimezoneProvider }).result;
const stored = () => localStorage.getItem(TIMEZONE_STORAGE_KEY);

it('follows the machine until a zone is chosen, and again after it is given back', async () => {
  const zone = provided();
  expect(zone.current).toMatchObject({ timezone: 'Europe/Berlin', isManual: false });

  moveTo('Asia/Tokyo');
  // One poll interval. The awaited advance also lets the microtask run that drops the zone held by
  // `getSystemTimezone`; otherwise the poll could still read Berlin.
  await act(() => vi.advanceTimersByTimeAsync(30_000));
  expect(zone.current.timezone).toBe('Asia/Tokyo');

  act(() => zone.current.setTimezone('Asia/Kathmandu'));
  moveTo('Europe/Paris');
  // Two intervals pass without effect, because no timer runs while a choice holds.
  await act(() => vi.advanceTimersByTimeAsync(60_000));
  expect(zone.current).toMatchObject({ timezone: 'Asia/Kathmandu', isManual: true });
  expect([stored(), getActiveTimezone()]).toEqual(['"Asia/Kathmandu"', 'Asia/Kathmandu']);

  act(() => zone.current.resetToAuto());
  // Paris shows without another tick: the reset reads the machine's zone itself.
  expect(zone.current).toMatchObject({ timezone: 'Europe/Paris', isManual: false });
  expect([stored(), getActiveTimezone()]).toEqual(['"auto"', 'Europe/Paris']);
});

it('lets go of a choice with the session of the one who made it', () => {
  const zone = provided();
  act(() => zone.current.setTimezone('Asia/Kathmandu'));
  localStorage.clear();
  // Clearing storage in the same window raises no `storage` event, so this event is what makes the
  // provider look again.
  act(() => fire('workspace:changed'));
  expect(zone.current).toMatchObject({ timezone: 'Europe/Berlin', isManual: false });
});

it('refuses a zone that does not exist', () => {
  const error = vi.spyOn(console, 'error').mockReturnValue();
  const zone = provided();
  act(() => zone.current.setTimezone('Mars/Olympus'));
  expect(error).toHaveBeenCalledWith(
    '[TimezoneContext] Invalid timezone:',
    'Mars/Olympus',
    expect.anything(),
  );
  expect([zone.current.timezone, stored()]).toEqual(['Europe/Berlin', null]);
});

// `isManual` depends on the stored text alone, so an unknown zone and a text without JSON quotes
// show the machine's zone and still count as chosen.
it.each([
  ['"Asia/Kathmandu"', 'Asia/Kathmandu', true],
  ['"Mars/Olympus"', 'Europe/Berlin', true],
  ['Asia/Kathmandu', 'Europe/Berlin', true],
  ['"auto"', 'Europe/Berlin', false],
])('starts from the stored %s in %s', (text, timezone, isManual) => {
  localStorage.setItem(TIMEZONE_STORAGE_KEY, text);
  expect(provided().current).toMatchObject({ timezone, isManual });
});

it('shows the machine’s zone outside the provider', () => {
  const { result } = renderHook(useTimezone);
  act(() => result.current.setTimezone('Asia/Tokyo'));
  expect(result.current).toMatchObject({ timezone: 'Europe/Berlin', isManual: false });
  expect(stored()).toBeNull();
});
