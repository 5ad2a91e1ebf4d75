/*
 * Checks how parts of the interface are waited for, with a fake clock in place of the real pauses.
 * `load` plays the import and `served` the request that tells a lost network from a missing part.
 * Tests choose how these two answer, then move the clock past the pauses of 2000 ms.
 */
import { render, screen } from '@testing-library/react';
import { createElement, Suspense } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { loadPart, onDemand } from './on-demand';

const served = vi.fn<typeof fetch>();
const load = vi.fn<() => Promise<string>>();
const fail = () => Promise.reject(new TypeError('Failed to fetch dynamically imported module'));

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', served);
  load.mockReset().mockImplementation(fail);
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test('a part that the network keeps back comes when the network does', async () => {
  served.mockRejectedValue(new TypeError('Failed to fetch'));
  const part = loadPart(load);
  // Thirty pauses go by with a failed try after each; the 2000 ms further down reach the next try.
  await vi.advanceTimersByTimeAsync(60_000);
  load.mockResolvedValue('screen');
  await vi.advanceTimersByTimeAsync(2000);
  expect(await part).toBe('screen');
});

test('nothing is tried while there is no network, as some browsers try only once', async () => {
  // `onLine` is false at 0 and at 2000 ms, so the first try comes at 4000 ms, which is 1999 +
  // 2001.
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValueOnce(false).mockReturnValueOnce(false);
  served.mockRejectedValue(new TypeError('Failed to fetch'));
  load.mockResolvedValue('screen');
  const part = loadPart(load);
  await vi.advanceTimersByTimeAsync(1999);
  expect(load).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(2001);
  expect(await part).toBe('screen');
});

test('a part that its server lacks fails after a second try', async () => {
  // Any response makes the next try the last one, without a pause, so the clock need not move.
  served.mockResolvedValue(new Response());
  await expect(loadPart(load)).rejects.toThrow('Failed to fetch');
  expect(load).toHaveBeenCalledTimes(2);
});

test('a part that was loaded ahead is in the first picture', async () => {
  const Part = onDemand(async () => () => 'The form');
  const draw = () => render(createElement(Suspense, { fallback: 'Wait' }, createElement(Part)));
  draw();
  expect(screen.queryByText('The form')).toBeNull();
  await Part.load();
  // This mounts anew and so picks the loaded component; what was drawn before keeps the lazy one.
  draw();
  expect(screen.getByText('The form')).toBeTruthy();
});
