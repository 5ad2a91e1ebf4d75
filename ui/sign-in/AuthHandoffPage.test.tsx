/*
 * Opens the handoff page with different address fragments and checks where it leads, which token
 * is stored afterwards and which requests went out. The server is played by `serve` and the router
 * by a spy, and the clock is a fake one, so the waits before a redirect can be measured to the
 * millisecond. The last test calls `handoffSession` directly, without a page.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AuthProvider } from '../core/session';
import { INES, profile, Refused, serve, signedIn, workspace } from '../core/session/fixtures';
import { createSession } from '../core/session/session';
import { setRouter } from '../core/window/navigation';
import { AuthHandoffPage } from './AuthHandoffPage';
import { type HandoffProfile, handoffSession } from './handoff-session';

const went = vi.fn();
const replaced = { replace: true };

beforeEach(() => {
  setRouter({ navigate: went });
  vi.useFakeTimers();
});

// The fragment, the storage and the stubbed globals outlive a test, and a link left in the address
// would be read by the next one.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.clearAllMocks();
  localStorage.clear();
  location.hash = '';
});

/**
 * Lets promises settle as well as timers, so `after(0)` is enough to see the answer to a request.
 */
const after = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

const answer = (name: string) => act(async () => fireEvent.click(screen.getByRole('button', { name })));

/**
 * The fragment has to be set before the render, because the page reads it in its first effect.
 * Then the sign-in part, which is imported on demand, is waited for.
 */
async function open(fragment: string) {
  location.hash = fragment;
  render(<AuthHandoffPage />, { wrapper: AuthProvider });
  await act(() => vi.dynamicImportSettled());
}

it('signs in whom the link is for, not who was here before', async () => {
  // Stored before the page is rendered, so the provider starts with employee 1 signed in and the
  // page has to ask first.
  createSession().setAuth(signedIn(1));
  const sent = serve({
    '/login/handoff': { success: true, token: '8|new', employee: INES, workspaces: [workspace(2)] },
    '/profile': { success: true, data: profile(2) },
  });
  // The fragment carries a code and a token. The code wins: the stored token is the one the server
  // gave for it.
  await open('#handoff=code-1&token=9|ignored');
  await answer('Sign in by the link');
  // Up to here the page has only cleaned the address. The move to Home follows as the clock goes
  // on.
  expect(went).toHaveBeenCalledExactlyOnceWith('/auth/handoff', replaced);
  await after(1000);
  expect(went).toHaveBeenLastCalledWith('/', replaced);
  expect(localStorage.getItem('authToken')).toBe('8|new');
  // The code is exchanged without the token of employee 1, whose session is still there at that
  // moment.
  expect(sent.find(({ path }) => path === '/login/handoff')?.token).toBeUndefined();
});

it('leaves the signed-in employee at work who does not want the link', async () => {
  createSession().setAuth(signedIn(1));
  const sent = serve({ '/profile': { success: true, data: profile(1) } });
  await open('#handoff=code-1');
  await answer('Cancel');
  expect(went).toHaveBeenLastCalledWith('/', replaced);
  expect(localStorage.getItem('authToken')).toBe('1|first');
  // No request to a sign-in path went out, so declining does not use up the link.
  expect(sent.filter(({ path }) => path.startsWith('/login'))).toEqual([]);
});

it('leaves the signed-in employee at work when a link is used again', async () => {
  createSession().setAuth(signedIn(1));
  serve({
    '/login/handoff': new Refused(401, { message: 'This link was already used.' }),
    '/profile': { success: true, data: profile(1) },
  });
  await open('#handoff=old');
  await answer('Sign in by the link');
  await after(0);
  expect(screen.getByRole('alert').textContent).toContain('You stay signed in.');
  // A failed code stays on the screen for 3500 ms, and then whoever is still signed in goes Home,
  // not to the sign-in.
  await after(3500);
  expect(went).toHaveBeenLastCalledWith('/', replaced);
  expect(localStorage.getItem('authToken')).toBe('1|first');
});

it('says that a link failed and leads on to the sign-in', async () => {
  serve({ '/login/handoff': new Refused(401, { message: 'This link has expired.' }) });
  await open('#handoff=old');
  await after(0);
  expect(screen.getByRole('alert').textContent).toMatch(/^This link has expired\./);
  // One millisecond short of 3500 nothing has moved yet; the next one brings the redirect.
  await after(3499);
  expect(went).not.toHaveBeenCalledWith('/login', replaced);
  await after(1);
  expect(went).toHaveBeenLastCalledWith('/login', replaced);
});

it('leaves the session alone when the address brings nothing', async () => {
  localStorage.setItem('authToken', '1|first');
  serve({});
  await open('#x=1');
  expect(went).toHaveBeenCalledExactlyOnceWith('/login', replaced);
  expect(localStorage.getItem('authToken')).toBe('1|first');
});

it('makes the session of an invitation from what the server knows', () => {
  const own: HandoffProfile = profile(2);
  // With no address in the profile, the one from the link is taken. The current workspace is the
  // second in the list, as its company matches the employee's.
  if (own.employee) own.employee.email = '';
  const listed = [workspace(1), workspace(2)];
  expect(handoffSession('1|t', own, 'ines@link.test', listed)).toMatchObject({
    employee: { email: 'ines@link.test', company_id: 2 },
    currentWorkspace: { workspace_id: 2 },
  });
  // A workspace marked as active goes before the employee's own, even when it comes later in the
  // list.
  const active = workspace(1, { is_active: true });
  expect(handoffSession('1|t', own, '', [workspace(2), active]).currentWorkspace).toBe(active);
  // An empty list still gives one workspace, made from the company id in the profile under a
  // general name.
  expect(handoffSession('1|t', own, '', []).workspaces).toMatchObject([
    { workspace_id: 2, company: { id: 2, name: 'Workspace' }, is_disabled: false },
  ]);
  expect(() => handoffSession('1|t', {}, '', listed)).toThrow('Invalid profile data received');
});
