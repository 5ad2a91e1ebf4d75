/*
 * Checks whose loader `loadFirstScreen` calls at the address `/`: that of `/login` without a
 * stored token, that of `/` with one. The mocked loaders note their path in `loaded`.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { appConfig } from '../core/config';

const loaded = vi.hoisted(() => [] as string[]);
vi.mock('./routes', () => ({
  REDIRECTS: {},
  SCREENS: [
    { path: '/login', guarded: false },
    { path: '/', guarded: true },
  ].map((screen) => ({
    ...screen,
    load: async () => {
      loaded.push(screen.path);
      return () => null;
    },
  })),
}));
const { loadFirstScreen } = await import('./AppRouter');

afterEach(() => localStorage.clear());

it('loads ahead what the page will show: the way in, for anyone who is not signed in', async () => {
  history.replaceState(null, '', '/');
  await loadFirstScreen();
  localStorage.setItem(appConfig.storage.authToken, '12|abc');
  await loadFirstScreen();
  // Comparing the whole list also shows that neither call loaded a second screen.
  expect(loaded).toEqual(['/login', '/']);
});
