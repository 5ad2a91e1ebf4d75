/*
 * Speaks to the employee API for everything that concerns the session: signing in, the profile,
 * the workspaces and a forgotten password. Sign-ins go through `signInRequest`, which brings the
 * different answers into one form, and most later calls go through `sessionRequest`, which checks
 * the connection and the token before sending. Selecting a workspace stands between the two: it
 * sends a token but fails like a sign-in. Nothing is stored here; callers get the answer or an
 * error, and a changed profile is also announced as an event.
 */
import { appConfig } from '../config';
import { fire } from '../events';
import {
  type Answer,
  assertOnline,
  assertTokenNotExpired,
  EXPIRED_TEXT,
  extractServerMessage,
  extractValidationErrors,
  type Reading,
  type RequestOptions,
  recordIn,
  request,
  UnexpectedForm,
} from '../request';
import {
  type ListedWorkspace,
  type LoginAnswer,
  type LoginResult,
  listedWorkspace,
  normalizeLoginResponse,
  readProfile,
} from './normalize';
import { type Refusal, SignInError } from './sign-in-error';
import type { EmployeeProfile, SessionEmployee, Workspace } from './types';

/** The device fields of every sign-in. */
interface DeviceFields {
  platform?: string;
  device_id?: string;
  device_model?: string;
  os_version?: string;
  app_version?: string;
}

/**
 * Sent along by both requests that force the other device out. The challenge token is the one that
 * a refused sign-in hands over under `DEVICE_CONFLICT`.
 */
interface DeviceCode {
  challenge_token: string;
  otp: string;
}

/**
 * Goes out as the body of the PUT as it stands, so a caller sets only the fields that are to
 * change.
 */
export interface ProfileChanges {
  name?: string;
  profile_tagline?: string;
  timezone?: string;
  profile_image?: string | null;
  file_size?: number;
  current_password?: string;
  password?: string;
  password_confirmation?: string;
}

/** A workspace of one's own, entered: its token and who one is there. */
export interface EnteredWorkspace {
  token: string;
  user: Pick<SessionEmployee, 'id' | 'name' | 'email' | 'role' | 'status' | 'workspace_user_id'>;
  workspace: { id: number; name: string };
}

/**
 * The type of an answer that `accepts` has let through. The shape of `data` is the caller's
 * expectation; where it matters, a `read` function or a check on the spot confirms it.
 */
interface SuccessAnswer<Data> {
  success: boolean;
  message?: string;
  data: Data;
}

/** Without all three there is no session to go on with. */
function readEntered(body: unknown): SuccessAnswer<EnteredWorkspace> {
  const { token, user, workspace } = recordIn(recordIn(body).data, body);
  // An error of its own kind, because the server did not refuse: it claimed success and left out
  // something needed. An empty token counts as missing too.
  if (!token || !user || !workspace) throw new UnexpectedForm(body);
  return body as SuccessAnswer<EnteredWorkspace>;
}

const { timeout } = appConfig.api;

/** What the session's answers must say of themselves. */
const accepts = (body: unknown): boolean => Boolean((body as Refusal | undefined)?.success);

/**
 * Prefers the server's text. Without one, a 502 gives `HTTP error! status: 502`, while a 200 whose
 * body was not accepted gives the caller's sentence, since its status would explain nothing.
 */
const textOf = ({ ok, status, data }: Answer, otherwise: string): string =>
  extractServerMessage(data) ?? (ok ? otherwise : `HTTP error! status: ${status}`);

/** A refused sign-in carries the server's codes, also where the status itself is a success. */
const signInRefusal = (otherwise: string) => (answer: Answer) =>
  new SignInError(textOf(answer, otherwise), answer.status, (answer.data ?? {}) as Refusal);

/**
 * The common path of the four sign-ins below. There is no token yet, and no notice is asked for,
 * so the form that called has to show the error. The answer is normalized last, which can still
 * fail if the token or the person is missing.
 */
export async function signInRequest(path: string, body: object): Promise<LoginResult> {
  const refusal = signInRefusal('Login failed');
  const options = { method: 'POST', body, token: null, timeout, accepts, refusal } as const;
  return normalizeLoginResponse(await request<LoginAnswer>(path, options));
}

export const loginApi = (
  body: DeviceFields & { email: string; password: string; recaptcha_token?: string },
): Promise<LoginResult> => signInRequest('/employee/login', body);

export const forceOtherDeviceApi = (
  body: DeviceFields & DeviceCode & { email: string; password: string },
): Promise<LoginResult> => signInRequest('/employee/login/force-other-device', body);

export const handoffLoginApi = (body: DeviceFields & { handoff_token: string }): Promise<LoginResult> =>
  signInRequest('/employee/login/handoff', body);

export const handoffForceOtherDeviceApi = (body: DeviceFields & DeviceCode): Promise<LoginResult> =>
  signInRequest('/employee/login/handoff/force-other-device', body);

/** One request in the name of the session. */
async function sessionRequest<Body>(
  path: string,
  token: string,
  otherwise: string,
  options: RequestOptions & Reading<Body> = {},
): Promise<Body> {
  // Both checks throw before anything is sent. As the function is async, callers see a rejected
  // promise and need no second way of catching.
  assertOnline();
  assertTokenNotExpired(token);
  // On 401 the server's text is passed over for the one about the expired session. For any other
  // status the server's words come first.
  const refusal = (answer: Answer) => (answer.status === 401 ? EXPIRED_TEXT : textOf(answer, otherwise));
  // The options are spread last, so a caller can replace any default, such as `refusal`, and not
  // only add to them.
  return request(path, { token, timeout, accepts, refusal, ...options });
}

/** `isQuiet` where the employee did not ask for it. */
export const getProfileApi = (token: string, isQuiet = false): Promise<SuccessAnswer<EmployeeProfile>> =>
  sessionRequest('/employee/profile', token, 'Failed to fetch profile', {
    isQuiet,
    notice: 'Failed to load profile',
    read: readProfile,
  });

export async function updateProfileApi(
  token: string,
  fields: ProfileChanges,
): Promise<SuccessAnswer<{ id: number; name: string; profile_image?: string }>> {
  const otherwise = 'Failed to update profile';
  // The body's type is taken from this function's own return type, so the two cannot drift apart.
  const answer = await sessionRequest<Awaited<ReturnType<typeof updateProfileApi>>>(
    '/employee/profile',
    token,
    otherwise,
    { method: 'PUT', body: fields, notice: otherwise },
  );
  const { id, name, profile_image = '' } = answer.data;
  const avatar = 'profile_image' in answer.data ? profile_image : undefined;
  // Reached only when the request has succeeded; a refusal rejects above, and listeners never hear
  // of a change that the server turned down.
  fire('profile-updated', { userId: id, name, avatar });
  return answer;
}

export async function getWorkspacesApi(token: string): Promise<{ success: true; workspaces: Workspace[] }> {
  const { data } = await sessionRequest<SuccessAnswer<{ workspaces?: ListedWorkspace[] } | undefined>>(
    '/employee/workspace/list',
    token,
    'Failed to fetch workspaces',
    { notice: 'Failed to load workspaces' },
  );
  // A missing or odd list counts as no workspaces instead of failing in `map`.
  const listed = Array.isArray(data?.workspaces) ? data.workspaces : [];
  return { success: true, workspaces: listed.map(listedWorkspace) };
}

/** Exchanges the first-step token for the workspace's. A refusal leaves the first-step session as it is. */
export const selectWorkspaceApi = (
  token: string,
  body: { workspace_id: number },
): Promise<SuccessAnswer<EnteredWorkspace>> => {
  // Built as for a sign-in and sent past `sessionRequest`, so a 401 keeps the server's text, code
  // and status and does not read as an expired session.
  const refusal = signInRefusal('Failed to select workspace');
  const options = { method: 'POST', body, token, timeout, accepts, refusal, read: readEntered } as const;
  return request('/employee/workspace/select', options);
};

/**
 * Unlike the selection above, this starts from a full session: an expired token stops it before
 * sending, and a 401 reads as the end of the session.
 */
export const switchWorkspaceApi = (
  token: string,
  body: { workspace_id: number },
): Promise<SuccessAnswer<EnteredWorkspace>> =>
  sessionRequest('/employee/workspace/switch', token, 'Failed to switch workspace', {
    method: 'POST',
    body,
    read: readEntered,
  });

/** Who the employee is in the workspace that was selected or switched to. */
export function employeeInWorkspace({ user, workspace }: EnteredWorkspace): SessionEmployee {
  // The company comes from the workspace, not from the user, who carries none here. A missing
  // `workspace_user_id` becomes null.
  const { id, name, email, role, status, workspace_user_id = null } = user;
  return { id, name, email, role, status, company_id: workspace.id, workspace_user_id };
}

/** The two requests of a forgotten password come before any session, so nothing guards them. */
const passwordRequest = (path: string, body: object, refusal: RequestOptions['refusal']): Promise<Refusal> =>
  request(path, { method: 'POST', body, token: null, timeout, refusal, evenOffline: true });

/**
 * Both functions here read only the body for their text, so a refusal without one gives the fixed
 * sentence and no status number.
 */
export const forgotPasswordApi = (email: string): Promise<Refusal> =>
  passwordRequest(
    '/employee/forgot-password',
    { email },
    ({ data }) => extractServerMessage(data) ?? 'Failed to send reset code',
  );

export const resetPasswordApi = (body: {
  email: string;
  otp: string;
  password: string;
  password_confirmation: string;
}): Promise<Refusal> =>
  passwordRequest('/employee/reset-password', body, ({ data }) => {
    // All fields are flattened in the order they came: two texts for `password` and one for `otp`
    // become one sentence row of three.
    const fieldTexts = Object.values(extractValidationErrors(data) ?? {}).flat();
    // Joining nothing gives an empty string, which `??` would keep; `||` moves on to the next
    // text.
    return fieldTexts.join(' ') || extractServerMessage(data) || 'Failed to reset password';
  });
