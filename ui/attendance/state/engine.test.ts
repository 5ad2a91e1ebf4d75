import { beforeEach, expect, it } from 'vitest';
import type { DesktopBridge, TrackingState } from '../../../bridge';
import { profile, serve } from '../../core/session/fixtures';
import {
  engineChecksIn,
  engineChecksOut,
  engineJoins,
  engineTakesBreak,
  refreshTrackingSettings,
} from './engine';

/** An engine that refuses and ignores what the real one does. */
function engineIn(state: TrackingState) {
  const engine = {
    state,
    settings: undefined as unknown,
    steps: [] as string[],
  };
  const step = (name: string, from: TrackingState[], to: TrackingState) => async () => {
    engine.steps.push(name);
    const goes = from.includes(engine.state);
    if (goes) engine.state = to;
    return { success: goes };
  };
  const tracking = {
    checkIn: step('checkIn', ['CHECKED_OUT'], 'CHECKED_IN'),
    syncBreakStarted: step('syncBreakStarted', ['CHECKED_IN'], 'BRB'),
    syncCheckedOut: step('syncCheckedOut', ['CHECKED_IN', 'BRB'], 'CHECKED_OUT'),
    async setSettings(settings: unknown) {
      engine.settings = settings;
    },
  };
  window.rivive = { tracking } as unknown as DesktopBridge;
  return { engine, tracking };
}

beforeEach(() => {
  localStorage.setItem('authToken', '7|abc');
  serve({ '/profile': { success: true, data: profile(1) } });
});

it.each([
  ['Working', 'CHECKED_OUT', 'CHECKED_IN'],
  ['On Break', 'CHECKED_OUT', 'BRB'],
  ['On Break', 'BRB', 'BRB'],
  ['Working', 'CHECKED_IN', 'CHECKED_IN'],
] as const)('at launch, %s brings an engine that is %s to %s', async (status, before, after) => {
  const { engine } = engineIn(before);
  await engineJoins('7|abc', status);
  expect(engine.state).toBe(after);
  expect(engine.settings).toMatchObject({ screenshot_interval: 300, shift_timezone: 'Europe/Oslo' });
});

it('leaves the engine alone at launch while the employee is not checked in', async () => {
  const { engine } = engineIn('CHECKED_OUT');
  await engineJoins('7|abc', 'Not Checked In');
  expect(engine).toMatchObject({ steps: [], settings: undefined });
});

it.each(['BRB', 'CHECKED_IN'] as const)('ends an earlier day (%s) before a new one begins', async (held) => {
  const { engine } = engineIn(held);
  await engineChecksIn('7|abc');
  expect(engine).toMatchObject({ state: 'CHECKED_IN', steps: ['syncCheckedOut', 'checkIn'] });
});

it('goes on when the engine cannot be reached', async () => {
  const { engine, tracking } = engineIn('CHECKED_IN');
  tracking.syncBreakStarted = () => Promise.reject(new Error('No handler'));
  await engineTakesBreak('7|abc');
  await engineChecksOut('7|abc');
  expect(engine.state).toBe('CHECKED_OUT');
});

it('tracks nobody for a company that they have left', async () => {
  const { engine } = engineIn('CHECKED_OUT');
  localStorage.setItem('authToken', '8|def');
  await engineChecksIn('7|abc');
  expect(engine).toMatchObject({ steps: [], settings: undefined });
});

it('drops a profile that arrives after the company was changed', async () => {
  const { engine } = engineIn('CHECKED_IN');
  localStorage.setItem('profileData', '"of the new company"');
  serve({
    '/profile': () => {
      localStorage.setItem('authToken', '8|def');
      return { success: true, data: profile(1) };
    },
  });
  await refreshTrackingSettings('7|abc');
  expect(localStorage.getItem('profileData')).toBe('"of the new company"');
  expect(engine.settings).toBeUndefined();
});
