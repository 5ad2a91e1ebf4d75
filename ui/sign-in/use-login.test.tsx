import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { mockDesktop } from '../core/mock-desktop';
import { AuthProvider, useAuthContext } from '../core/session';
import { INES, profile, Refused, serve, workspace } from '../core/session/fixtures';
import { useLogin } from './use-login';

const ines = { email: INES.email, password: 'kessock-weir' };
const REMEMBER = 'voriro_vazezoze_zu';
let now = Date.UTC(2026, 2, 11, 8);

beforeEach(() => {
  // Every test starts with a new run of attempts.
  now += 3_600_000;
  vi.useFakeTimers({ now });
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  localStorage.clear();
  delete window.rivive;
});

const answer = (more: object = {}) => ({
  success: true,
  token: '7|abc',
  employee: INES,
  workspaces: [workspace(1), workspace(2)],
  device: { platform: 'web', session_id: 41 },
  ...more,
});

function open() {
  const { result } = renderHook(() => ({ ways: useLogin(), session: useAuthContext() }), {
    wrapper: AuthProvider,
  });
  return result;
}

/** The outcome of a way in, with all the waiting that belongs to it. */
async function outcome(way: () => Promise<boolean>): Promise<unknown> {
  let result: unknown;
  await act(async () => {
    const running = way().then(
      (mustChoose) => mustChoose,
      (failure: Error) => failure.message,
    );
    await vi.advanceTimersByTimeAsync(2000);
    result = await running;
  });
  return result;
}

it('signs in, takes the profile’s workspace as the current one and opens the main window last', async () => {
  localStorage.setItem(REMEMBER, 'true');
  const { auth } = mockDesktop();
  const sent = serve({ '/login': answer(), '/profile': { success: true, data: profile(2) } });
  const page = open();
  const startedAt = Date.now();
  auth.loginSuccess.mockImplementation(async () => {
    expect(Date.now() - startedAt).toBe(1000);
    expect(localStorage.getItem('authToken')).toBe('7|abc');
    expect(auth.saveCredentials).toHaveBeenCalledWith(ines.email, ines.password);
    return { success: true };
  });
  const onSuccess = vi.fn();
  expect(await outcome(() => page.current.ways.login(ines, onSuccess))).toBe(false);
  expect(auth.loginSuccess).toHaveBeenCalledOnce();
  expect(onSuccess).toHaveBeenCalledOnce();
  expect(page.current.session).toMatchObject({
    loginCompleted: true,
    employee: { company_id: 2 },
    currentWorkspace: { workspace_id: 2 },
  });
  expect(JSON.stringify({ ...localStorage })).not.toMatch(/secret-key|kessock-weir/);
  expect(sent[0]).toMatchObject({ path: '/login', body: { ...ines, device_id: 'd-1' } });
});

it('stops after the first step when a workspace must be chosen', async () => {
  const { auth } = mockDesktop();
  const sent = serve({ '/login': answer({ requires_workspace_selection: true }) });
  const page = open();
  expect(await outcome(() => page.current.ways.login(ines))).toBe(true);
  expect(page.current.session).toMatchObject({
    token: '7|abc',
    loginCompleted: false,
    currentWorkspace: null,
  });
  expect(sent.map(({ path }) => path)).toEqual(['/login']);
  expect(auth.loginSuccess).not.toHaveBeenCalled();
});

it.each([
  { status: 401, forgets: true },
  { status: 401, saved: { email: 'Ines@Tarnfield.test' }, forgets: true },
  { status: 401, saved: { password: 'the right one' }, forgets: false },
  { status: 401, saved: { email: 'owen@tarnfield.test' }, forgets: false },
  { status: 503, forgets: false },
  { status: 403, code: 'ACCOUNT_DISABLED', forgets: false },
  { status: 409, code: 'DEVICE_CONFLICT', forgets: false },
  { status: 422, code: 'RECAPTCHA_FAILED', forgets: false },
])('forgets what is remembered: $forgets, after $status $code where that is $saved', async (refusal) => {
  const { code, status, saved, forgets } = refusal;
  const loadCredentials = async () => ({ success: true, ...ines, ...saved });
  const { auth } = mockDesktop({ auth: { loadCredentials } });
  localStorage.setItem('authToken', 'of another tab');
  serve({ '/login': new Refused(status, { success: false, message: 'No.', error_code: code }) });
  const page = open();
  expect(await outcome(() => page.current.ways.login(ines))).toBe('No.');
  expect(localStorage.getItem('authToken')).toBe('of another tab');
  expect(auth.clearCredentials).toHaveBeenCalledTimes(forgets ? 1 : 0);
  expect(page.current.ways.loading).toBe(false);
});

it('leaves what was written to anyone who has to sign in again, until they sign out', async () => {
  localStorage.setItem('attendance_summary_draft', '{}');
  serve({ '/login': new Refused(401, { message: 'No.' }) });
  const page = open();
  await outcome(() => page.current.ways.login(ines));
  expect(localStorage.getItem('attendance_summary_draft')).toBe('{}');
  await act(() => page.current.ways.logout());
  expect(localStorage.getItem('attendance_summary_draft')).toBeNull();
});

it('refuses the sixth attempt without sending it', async () => {
  const sent = serve({ '/login': new Refused(401, { message: 'No.' }) });
  const page = open();
  const outcomes = [];
  for (let n = 0; n < 6; n++) outcomes.push(await outcome(() => page.current.ways.login(ines)));
  expect(outcomes.at(-1)).toBe('Too many login attempts. Please wait 30 seconds.');
  expect(sent.filter(({ path }) => path === '/login')).toHaveLength(5);
});

it('takes no session over for a device that it cannot name', async () => {
  mockDesktop({ app: { getDeviceInfo: async () => ({ success: false, error: 'no' }) } });
  const sent = serve({});
  const page = open();
  const code = { challengeToken: 't', otp: '123456' };
  expect(await outcome(() => page.current.ways.forceOtherDevice({ ...ines, ...code }))).toMatch(
    /^Unable to identify this device/,
  );
  expect(sent).toEqual([]);
});
