/*
 * Runs the session's API functions through the real request code against the fake server of
 * `serve`, and looks at what comes back: the value, the error, the events fired and the notices
 * shown. Each test names its answers by path, so the same call can meet a success, a refusal by
 * status or a refusal hidden in the body. The toast mock, the event listener, the offline state
 * and the workspace-selection flag are shared by the whole run, so they are cleared or set back
 * before the next test.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { listen } from '../events';
import { networkManager } from '../network';
import { setWorkspaceSelectionInProgress } from '../request';
import {
  forgotPasswordApi,
  getProfileApi,
  getWorkspacesApi,
  loginApi,
  resetPasswordApi,
  selectWorkspaceApi,
  updateProfileApi,
} from './client';
import { INES, Refused, serve } from './fixtures';

/**
 * `vi.mock` is lifted above the imports, so its factory can only use a variable that was lifted
 * along with it.
 */
const { toastError } = vi.hoisted(() => ({ toastError: vi.fn() }));
vi.mock('../toast', () => ({ toast: { error: toastError } }));

/**
 * Registered once and never removed. Its calls would add up from test to test if `clearAllMocks`
 * did not reset the count.
 */
const unauthorized = vi.fn();
listen('auth:unauthorized', unauthorized);
const credentials = { email: 'ines@tarnfield.test', password: 'x' };

afterEach(async () => {
  // Dynamic imports that a test has set off are awaited first. A notice that arrives late is then
  // wiped with the mocks and not counted in the following test.
  await vi.dynamicImportSettled();
  vi.clearAllMocks();
  vi.unstubAllGlobals();
  localStorage.clear();
});

describe('signing in', () => {
  it('reads both forms of the answer alike', async () => {
    const workspaces = [{ company: { id: 4, name: 'Tarnfield' } }];
    // The first answer puts the workspaces and the flag beside the employee, the second puts both
    // inside `user`.
    const answers = [
      { success: true, token: '1|x', employee: INES, workspaces, requires_workspace_selection: true },
      { success: true, token: '1|x', user: { ...INES, workspaces, requires_workspace_selection: true } },
    ];
    // The function runs once per request, so the two sign-ins below take one form each, in this
    // order.
    serve({ '/login': () => answers.shift() });
    const result = await loginApi(credentials);
    expect(await loginApi(credentials)).toEqual(result);
    // The answer gave no more than the company's id and name. The rest is filled in: id 4 serves
    // as `workspace_id` too, the status becomes active, and the employee is taken from the person
    // who signed in.
    expect(result).toMatchObject({
      requires_workspace_selection: true,
      employee: { id: 3, workspace_user_id: null },
      workspaces: [
        {
          company: { id: 4, name: 'Tarnfield', status: 'active' },
          workspace_id: 4,
          workspace_name: 'Tarnfield',
          is_disabled: false,
          employee: { id: 3, name: 'Ines Halvorsen', role: 'employee' },
        },
      ],
    });
  });

  const conflict = {
    success: false,
    error_code: 'DEVICE_CONFLICT',
    message: 'Signed in elsewhere',
    challenge_token: 'c',
    otp_expires_in: 300,
    active_session: { device_name: 'Laptop' },
  };
  // The same facts as they appear on the error, with the names in camel case. Only `statusCode`
  // differs between the cases, so each case adds it.
  const challenge = {
    message: 'Signed in elsewhere',
    errorCode: 'DEVICE_CONFLICT',
    challengeToken: 'c',
    otpExpiresIn: 300,
    activeSession: { device_name: 'Laptop' },
  };

  // The first four are turned down because `success` is not true or the status is an error. The
  // last two do say `success: true`, so they get past that check and fail only when the answer is
  // read for its token and its person.
  it.each([
    ['a refusal with a code', new Refused(409, conflict), { ...challenge, statusCode: 409 }],
    ['a refusal under a status of success', conflict, { ...challenge, statusCode: 200 }],
    ['a refusal without a text', new Refused(502), { message: 'HTTP error! status: 502', statusCode: 502 }],
    ['an answer that says nothing', {}, { message: 'Login failed' }],
    [
      'an answer without a token',
      { success: true },
      { message: 'Invalid response: missing authentication token' },
    ],
    [
      'an answer without a person',
      { success: true, token: 'x' },
      { message: 'Invalid response: missing employee data' },
    ],
  ])('fails with %s', async (_, answer, failure) => {
    serve({ '/login': answer });
    await expect(loginApi(credentials)).rejects.toMatchObject(failure);
    // A failed sign-in is reported by the error alone, since `signInRequest` asks for no notice.
    expect(toastError).not.toHaveBeenCalled();
  });
});

describe('requests of the session', () => {
  it('end it on 401, except where a workspace is selected', async () => {
    localStorage.setItem('authToken', '1|x');
    // The stored token and the one passed to the calls below are the same.
    setWorkspaceSelectionInProgress(true);
    serve({ '/profile': new Refused(401), '/workspace/select': new Refused(401, { message: 'Not yours' }) });
    // The server's own words and the status survive here, because selecting a workspace builds its
    // refusal as a sign-in does.
    await expect(selectWorkspaceApi('1|x', { workspace_id: 4 })).rejects.toMatchObject({
      message: 'Not yours',
      statusCode: 401,
    });
    expect(unauthorized).not.toHaveBeenCalled();
    // The flag outlives the test, and with it still on the next 401 would not be the ordinary case
    // that is checked here.
    setWorkspaceSelectionInProgress(false);
    await expect(getProfileApi('1|x')).rejects.toThrow('Session expired. Please login again.');
    expect(unauthorized).toHaveBeenCalledTimes(1);
  });

  it('say once what failed, and pass on what the server said', async () => {
    serve({ '/workspace/list': new Refused(500, { message: 'Out of order' }) });
    // Both calls reject with the server's text, yet the notice with its own wording is shown a
    // single time.
    await expect(getWorkspacesApi('1|x')).rejects.toThrow('Out of order');
    await expect(getWorkspacesApi('1|x')).rejects.toThrow('Out of order');
    await vi.dynamicImportSettled();
    expect(toastError).toHaveBeenCalledExactlyOnceWith('Failed to load workspaces');
  });

  it('send nothing while offline', async () => {
    // With no answers given, a request that did go out would get a success and appear in `sent`.
    const sent = serve({});
    networkManager.state.setState(false);
    await expect(getProfileApi('1|x')).rejects.toThrow(
      'No internet connection. Please check your network and try again.',
    );
    // Set back before the remaining checks, so that a failure of theirs does not leave later tests
    // offline.
    networkManager.state.setState(true);
    expect(sent).toEqual([]);
    expect(toastError).not.toHaveBeenCalled();
  });

  // The second form has no company object and its id is a string. Both must end as the number 4
  // with the same company.
  it.each([
    ['with its company', { company: { id: 4, name: 'Tarnfield' } }],
    ['by itself', { workspace_id: '4', workspace_name: 'Tarnfield' }],
  ])('read a workspace of the profile that is named %s', async (_, entry) => {
    serve({ '/profile': { success: true, data: { employee: INES, workspaces: [entry] } } });
    const { data } = await getProfileApi('1|x');
    expect(data.workspaces).toMatchObject([
      { company: { id: 4, name: 'Tarnfield' }, workspace_id: 4, employee: { name: 'Ines Halvorsen' } },
    ]);
  });

  // Both answers claim success, so `accepts` lets them through and the `read` step has to catch
  // them. The second has an `access_token`, but none of the three fields that `readEntered` asks
  // for.
  it.each([
    ['the profile', '/profile', getProfileApi, { success: true, profile: {} }],
    [
      'a selected workspace',
      '/workspace/select',
      (token: string) => selectWorkspaceApi(token, { workspace_id: 4 }),
      { success: true, data: { access_token: 'x' } },
    ],
  ])('fail where %s comes in a form that nobody knows', async (_, path, ask, answer) => {
    serve({ [path]: answer });
    await expect(ask('1|x')).rejects.toMatchObject({ name: 'UnexpectedForm' });
  });

  // The company gets a stand-by name for display, while `workspace_name` stays undefined, so the
  // two can still be told apart. The number 1 in `is_active` becomes true.
  it('name a workspace that the list leaves without a name', async () => {
    serve({
      '/workspace/list': { success: true, data: { workspaces: [{ workspace_id: 4, is_active: 1 }] } },
    });
    const { workspaces } = await getWorkspacesApi('1|x');
    expect(workspaces).toMatchObject([{ company: { id: 4, name: 'Workspace' }, is_active: true }]);
    expect(workspaces[0]?.workspace_name).toBeUndefined();
  });

  it('tell everyone of a changed profile once the server has it', async () => {
    const updated = vi.fn();
    const stop = listen('profile-updated', updated);
    const data = { id: 3, name: 'Ines Berg', profile_image: null };
    // The refusal comes first and the success second, so one listener shows that the event waits
    // for the server's consent.
    const answers = [new Refused(422, { message: 'Too long' }), { success: true, data }];
    serve({ '/profile': () => answers.shift() });
    await expect(updateProfileApi('1|x', { name: 'x' })).rejects.toThrow('Too long');
    expect(updated).not.toHaveBeenCalled();
    await updateProfileApi('1|x', { name: 'Ines Berg' });
    expect(updated).toHaveBeenCalledExactlyOnceWith({ userId: 3, name: 'Ines Berg', avatar: '' });
    // The listener would otherwise stay on for the tests that follow.
    stop();
  });
});

describe('a forgotten password', () => {
  const body = { email: 'x', otp: '1', password: 'p', password_confirmation: 'p' };

  // Three steps in order of preference: the texts of all fields joined by spaces, then the general
  // message, then a fixed sentence. In the first case `Invalid` is dropped because the fields say
  // more.
  it.each([
    [
      { message: 'Invalid', errors: { password: ['Too short.', 'No digit.'], otp: ['Wrong.'] } },
      'Too short. No digit. Wrong.',
    ],
    [{ message: 'Invalid' }, 'Invalid'],
    [{}, 'Failed to reset password'],
  ])('names every reason of a refusal: %j', async (answer, message) => {
    serve({ '/reset-password': new Refused(422, answer) });
    await expect(resetPasswordApi(body)).rejects.toThrow(message);
  });

  it('is not reset when the server says no in a friendly status', async () => {
    // The status is 200 here, and only `success: false` in the body tells of the refusal.
    serve({ '/forgot-password': { success: false, message: 'Unknown address' } });
    await expect(forgotPasswordApi('x')).rejects.toThrow('Unknown address');
  });
});
