/*
 * Runs the session provider against a faked server and desktop bridge and checks what its context
 * shows. The session lives in localStorage as well as in React state, so the tests write to
 * storage before or after mounting and then read the context. Signals from outside, such as an
 * event, a desktop callback or another tab's storage change, are triggered by hand.
 */
import { act, render, renderHook, screen, waitFor } from '@testing-library/react';
import { useEffect } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { fire } from '../events';
import { mockDesktop } from '../mock-desktop';
import { AuthProvider } from './AuthProvider';
import { useAuthContext, useOptionalAuthContext } from './context';
import { INES, profile, serve, signedIn } from './fixtures';
import { createSession } from './session';

// Storage and the window outlive a test: a token left behind would be restored by the next
// provider that mounts.
afterEach(() => {
  vi.unstubAllGlobals();
  localStorage.clear();
  delete window.rivive;
});

/**
 * The result is live: read `current` again after each act, for values taken out of it earlier stay
 * as they were.
 */
const openSession = () => renderHook(useAuthContext, { wrapper: AuthProvider }).result;

/** A screen that wipes the former session as it opens, as a hand-off link does. */
function Handoff() {
  // React runs a child's effects before those of its parents, so storage is already empty when the
  // provider's own effects run.
  useEffect(() => localStorage.clear(), []);
  const { loading, token } = useAuthContext();
  return loading ? 'restoring' : `token ${token}`;
}

it('restores the session, refreshes it once and shows the own picture', async () => {
  createSession().setAuth(signedIn(1));
  const fresh = profile(1);
  fresh.employee.profile_image = 'https://pictures.test/3.png';
  const sent = serve({ '/profile': { success: true, data: fresh } });
  const session = openSession();
  // Checked without waiting: the stored session has to be there as soon as mounting is done,
  // whenever the profile arrives.
  expect(session.current).toMatchObject({ isAuthenticated: true, loading: false });
  await waitFor(() => expect(session.current.cachedProfileImageUrl).toBe('https://pictures.test/3.png'));
  expect(sent.filter(({ path }) => path === '/profile')).toHaveLength(1);
});

it('ends the session here and in the desktop process when a request finds it invalid', async () => {
  const { auth } = mockDesktop();
  serve({});
  const session = openSession();
  act(() => session.current.setAuth(signedIn(1)));
  // Kept now, because the context holds null by the time the call to the desktop process is
  // checked.
  const { token } = session.current;
  expect(session.current.isAuthenticated).toBe(true);
  act(() => fire('auth:unauthorized'));
  expect(session.current).toMatchObject({ isAuthenticated: false, token: null, hasExpired: true });
  expect(auth.endSession).toHaveBeenCalledExactlyOnceWith(token);
});

it('ends the session that the desktop process found invalid, and no later one', async () => {
  const { auth } = mockDesktop();
  serve({});
  const session = openSession();
  act(() => session.current.setAuth(signedIn(1)));
  const { token } = session.current;
  // The first argument of the first call is the listener that the provider registered; calling it
  // plays the desktop process.
  const [[heard]] = auth.onSessionEnded.mock.calls as [[(ended: { token: string | null }) => void]];
  act(() => heard({ token: 'the former' }));
  expect(session.current.token).toBe(token);
  act(() => heard({ token }));
  expect(session.current).toMatchObject({ token: null, hasExpired: true });
});

it('begins anew when another tab has entered another workspace or signed out, and stays where it is when it has signed in again', () => {
  serve({});
  const begin = vi.spyOn(location, 'replace').mockReturnValue();
  const session = openSession();
  // Returns the running total of `replace` calls, so an unchanged number means that this step
  // caused none.
  const beginsWith = (token: string | null) => {
    if (token) localStorage.setItem('authToken', token);
    else localStorage.removeItem('authToken');
    // Browsers send this event only to the other tabs, never to the one that wrote.
    window.dispatchEvent(new StorageEvent('storage', { key: 'authToken' }));
    return begin.mock.calls.length;
  };
  expect([beginsWith(null), beginsWith('1|first')]).toEqual([0, 1]);
  act(() => session.current.setAuth(signedIn(1)));
  const reload = vi.spyOn(location, 'reload').mockReturnValue();
  // The total stays at 1 for both tokens, as the workspace is the same; the two together cause one
  // reload.
  expect([beginsWith('1|first'), beginsWith('1|again')]).toEqual([1, 1]);
  expect(reload).toHaveBeenCalledOnce();
  // Stored before the token, so that the event finds workspace 2 while this tab is still in 1.
  localStorage.setItem('employee', JSON.stringify({ ...INES, company_id: 2 }));
  expect([beginsWith('2|first'), beginsWith(null)]).toEqual([2, 3]);
});

it('does not revive a session that a screen wipes as it opens', () => {
  createSession().setAuth({ token: '1|x', employee: { ...INES, company_id: 1 }, profileData: null });
  render(<Handoff />, { wrapper: AuthProvider });
  expect(screen.getByText('token null')).toBeTruthy();
});

it('is there only inside the provider', () => {
  expect(renderHook(useOptionalAuthContext).result.current).toBeNull();
  expect(() => renderHook(useAuthContext)).toThrow('useAuthContext must be used within an AuthProvider');
});
