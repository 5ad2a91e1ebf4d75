import { afterEach, expect, it, vi } from 'vitest';
import { createLogger } from './logger';

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it('writes warnings and errors under the time of day and the names that led to it', () => {
  vi.useFakeTimers({ now: Date.UTC(2025, 0, 5, 9, 4, 7) });
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  const error = vi.spyOn(console, 'error').mockReturnValue();
  const log = createLogger({ prefix: 'API' });
  log.warn('x', 3);
  log.child('B').error('y');
  createLogger().warn('z');
  createLogger({ enabled: false }).child('B').error('never');
  expect(warn.mock.calls).toEqual([
    ['09:04:07 [API]', 'x', 3],
    ['09:04:07 ', 'z'],
  ]);
  expect(error.mock.calls).toEqual([['09:04:07 [API:B]', 'y']]);
});
