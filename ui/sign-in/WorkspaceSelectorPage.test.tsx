/*
 * Plays the choice of a workspace against prepared replies and checks what a person sees, what was
 * sent, what is stored and where the app went. open stores a session and mounts the page, and
 * click presses a button by its name; both then settle, because the timers are fake and replies
 * would otherwise not have come through before the checks.
 */
import { act, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { isWorkspaceSelectionInProgress } from '../core/request';
import { AuthProvider, type Workspace } from '../core/session';
import { INES, profile, Refused, serve, workspace } from '../core/session/fixtures';
import { createSession } from '../core/session/session';
import { setRouter } from '../core/window/navigation';
import { WorkspaceSelectorPage } from './WorkspaceSelectorPage';

const went = vi.fn();

beforeEach(() => {
  // The wrapper passes on the path alone, so the checks on went hold whatever else navigate is
  // called with.
  setRouter({ navigate: (to) => went(to) });
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.clearAllMocks();
  // The session is kept in localStorage and would carry over into the next test.
  localStorage.clear();
});

/** Opens the screen of somebody who signed in and must choose among these. */
async function open(...workspaces: Workspace[]) {
  // This token stands for the first step of the sign-in; the tests look for it in requests and in
  // storage.
  const session = { token: '1|first', employee: INES, profileData: null, workspaces };
  // Must happen before rendering, so that AuthProvider starts with this session.
  if (workspaces.length > 0) createSession().setAuth(session);
  else localStorage.clear();
  render(<WorkspaceSelectorPage />, { wrapper: AuthProvider });
  await settle();
}

/**
 * The async variant lets promises resolve between timers, and act has React apply the state
 * changes they cause.
 */
const settle = () => act(() => vi.advanceTimersByTimeAsync(100));
const click = async (name: RegExp) => {
  act(() => screen.getByRole('button', { name }).click());
  await settle();
};
/**
 * The token differs from '1|first', which shows which of the two a request carried and which one
 * was stored.
 */
const selected = {
  success: true,
  data: { token: '9|w', user: { ...INES, workspace_user_id: 70 }, workspace: { id: 2, name: 'Company 2' } },
};
const closed = (reason: string | null) => ({ is_disabled: true, disabled_reason: reason });

it('enters the chosen workspace with its own token and profile', async () => {
  const sent = serve({ '/workspace/select': selected, '/profile': { success: true, data: profile(2) } });
  await open(workspace(1), workspace(2), workspace(3, closed('account_removed')));
  // Three workspaces, one of them closed, make 2 of 3.
  expect(screen.getByText('Select a workspace to continue. 2 of 3 available.')).toBeTruthy();
  await click(/Company 3/);
  expect(screen.getByRole('alert').textContent).toBe('Your account has been removed from this workspace.');
  expect(sent).toEqual([]);
  await click(/Company 2/);
  // Only the first two requests are pinned, in their order: the selection still goes out with the
  // first token, the profile already with the new one.
  expect(sent.slice(0, 2)).toMatchObject([
    { path: '/workspace/select', token: '1|first', body: { workspace_id: 2 } },
    { path: '/profile', token: '9|w' },
  ]);
  expect(localStorage.getItem('authToken')).toBe('9|w');
  expect(went).toHaveBeenCalledExactlyOnceWith('/');
});

// Each row gives the status, the server's message and the text expected on screen. Both 403 rows
// differ only in the message: 'No.' gives way to a general text, the other is shown as it came.
it.each([
  [403, 'No.', 'Unable to access this workspace. Please try another one.'],
  [403, 'Your access is suspended.', 'Your access is suspended.'],
  [401, 'Unauthenticated.', 'Session expired. Please login again.'],
  [500, 'Down', 'The server has a problem. Try again in a minute.'],
])('tries the only workspace by itself, once, and says why after %i "%s"', async (status, message, text) => {
  const sent = serve({ '/workspace/select': new Refused(status, { message }) });
  await open(workspace(1));
  expect(screen.getByRole('alert').textContent).toBe(text);
  // The failure renders the page again with nothing selected, and that must not start a second
  // try.
  expect(sent).toHaveLength(1);
  expect(isWorkspaceSelectionInProgress()).toBe(false);
});

it('keeps the first step when the workspace’s profile does not come', async () => {
  serve({ '/workspace/select': selected, '/profile': new Refused(401) });
  await open(workspace(1), workspace(2));
  await click(/Company 2/);
  expect(screen.getByRole('alert').textContent).toBe('Session expired. Please login again.');
  // The selection had succeeded and brought '9|w', yet without the profile that token must not
  // replace the first.
  expect(localStorage.getItem('authToken')).toBe('1|first');
});

it('says that nothing is left, and leaves without workspaces', async () => {
  serve({});
  await open(workspace(1, closed(null)));
  expect(screen.getByRole('alert').textContent).toMatch(/^All your workspaces have been disabled/);
  // Checked before the second open, whose empty list does navigate.
  expect(went).not.toHaveBeenCalled();
  await open();
  expect(went).toHaveBeenCalledWith('/login');
});
