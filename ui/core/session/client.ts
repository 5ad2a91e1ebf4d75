import { appConfig } from '../config';
import { fire } from '../events';
import {
  assertOnline,
  assertTokenNotExpired,
  extractValidationErrors,
  isSessionToken,
  logApiError,
  type PlainAnswer,
  type PlainRequestOptions,
  RequestTimeout,
  reportApiError,
  requestAnswer,
  signalUnauthorized,
} from '../request';
import {
  type ListedWorkspace,
  type LoginAnswer,
  type LoginResult,
  listedWorkspace,
  normalizeLoginResponse,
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

interface DeviceCode {
  challenge_token: string;
  otp: string;
}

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

interface Answer<Data> {
  success: boolean;
  message?: string;
  data: Data;
}

const httpError = (status: number) => `HTTP error! status: ${status}`;

/** Sends one request of the session, which is never repeated; `refuse` says with what a refusal fails. */
async function call<Body, Result = Body>(
  path: string,
  options: PlainRequestOptions,
  refuse: (answer: PlainAnswer, body: Refusal) => Error,
  report: (error: unknown) => void,
  read: (body: Body) => Result = (body) => body as unknown as Result,
): Promise<Result> {
  try {
    const answer = await requestAnswer(path, { timeout: appConfig.api.timeout, ...options });
    const body = (answer.data ?? {}) as Refusal;
    if (!answer.ok || !body.success) throw refuse(answer, body);
    return read(body as Body);
  } catch (error) {
    if (!(error instanceof RequestTimeout)) report(error);
    throw error;
  }
}

/** A refused sign-in carries the server's codes, also where the status itself is a success. */
const signInRefusal =
  (otherwise: string) =>
  ({ ok, status }: PlainAnswer, body: Refusal) =>
    new SignInError(body.message || (ok ? otherwise : httpError(status)), status, body);

export async function signInRequest(path: string, body: object): Promise<LoginResult> {
  assertOnline();
  const result = await call<LoginAnswer, LoginResult>(
    path,
    { method: 'POST', body, token: null },
    signInRefusal('Login failed'),
    logApiError,
    normalizeLoginResponse,
  );
  console.log(`[API] POST ${path} OK`);
  return result;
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

/** One request in the name of the session: an answer 401 ends it. */
async function sessionCall<Body>(
  path: string,
  token: string,
  options: PlainRequestOptions,
  unsuccessful: (body: Refusal) => string,
  report: (error: unknown) => void,
): Promise<Body> {
  assertOnline();
  assertTokenNotExpired(token);
  const refuse = ({ ok, status }: PlainAnswer, body: Refusal) => {
    if (status === 401) {
      if (isSessionToken(token)) signalUnauthorized();
      return new Error('Session expired. Please login again.');
    }
    return new Error(ok ? unsuccessful(body) : body.message || httpError(status));
  };
  return call<Body>(path, { token, ...options }, refuse, report);
}

export async function getProfileApi(token: string): Promise<Answer<EmployeeProfile>> {
  const answer = await sessionCall<Answer<EmployeeProfile>>(
    '/employee/profile',
    token,
    {},
    () => 'Failed to fetch profile',
    (error) => reportApiError(error, 'Failed to load profile'),
  );
  console.log('[API] GET /employee/profile OK');
  return answer;
}

export async function updateProfileApi(
  token: string,
  fields: ProfileChanges,
): Promise<Answer<{ id: number; name: string; profile_image: string | null }>> {
  const answer = await sessionCall<Answer<{ id: number; name: string; profile_image: string | null }>>(
    '/employee/profile',
    token,
    { method: 'PUT', body: fields },
    ({ message }) => message || 'Failed to update profile',
    (error) => reportApiError(error, 'Failed to update profile'),
  );
  const { id, name, profile_image } = answer.data;
  fire('profile-updated', { userId: id, name, avatar: profile_image });
  return answer;
}

export async function getWorkspacesApi(token: string): Promise<{ success: true; workspaces: Workspace[] }> {
  const { data } = await sessionCall<Answer<{ workspaces?: ListedWorkspace[] } | undefined>>(
    '/employee/workspace/list',
    token,
    {},
    () => 'Failed to fetch workspaces',
    (error) => reportApiError(error, 'Failed to load workspaces'),
  );
  const listed = Array.isArray(data?.workspaces) ? data.workspaces : [];
  console.log('[API] GET /employee/workspace/list OK —', listed.length);
  return { success: true, workspaces: listed.map(listedWorkspace) };
}

/** Exchanges the first-step token for the workspace's. A refusal leaves the first-step session as it is. */
export async function selectWorkspaceApi(
  token: string,
  body: { workspace_id: number },
): Promise<Answer<EnteredWorkspace>> {
  assertOnline();
  const answer = await call<Answer<EnteredWorkspace>>(
    '/employee/workspace/select',
    { method: 'POST', body, token },
    signInRefusal('Failed to select workspace'),
    logApiError,
  );
  console.log('[API] POST /employee/workspace/select OK');
  return answer;
}

export async function switchWorkspaceApi(
  token: string,
  body: { workspace_id: number },
): Promise<Answer<EnteredWorkspace>> {
  const answer = await sessionCall<Answer<EnteredWorkspace>>(
    '/employee/workspace/switch',
    token,
    { method: 'POST', body },
    ({ message }) => message || 'Failed to switch workspace',
    logApiError,
  );
  console.log(`[API] POST /workspace/switch OK (${answer.data.workspace.name})`);
  return answer;
}

/** Who the employee is in the workspace that was selected or switched to. */
export function employeeInWorkspace({ user, workspace }: EnteredWorkspace): SessionEmployee {
  const { id, name, email, role, status, workspace_user_id = null } = user;
  return { id, name, email, role, status, company_id: workspace.id, workspace_user_id };
}

/** The two requests of a forgotten password come before any session, so nothing guards them. */
async function passwordRequest(
  path: string,
  body: object,
  refusalText: (body: Refusal) => string,
): Promise<Refusal> {
  const answer = await requestAnswer(path, {
    method: 'POST',
    body,
    token: null,
    timeout: appConfig.api.timeout,
  });
  const data = (answer.data ?? {}) as Refusal;
  if (!answer.ok || data.success === false) throw new Error(refusalText(data));
  return data;
}

export const forgotPasswordApi = (email: string): Promise<Refusal> =>
  passwordRequest(
    '/employee/forgot-password',
    { email },
    ({ message }) => message || 'Failed to send reset code',
  );

export const resetPasswordApi = (body: {
  email: string;
  otp: string;
  password: string;
  password_confirmation: string;
}): Promise<Refusal> =>
  passwordRequest('/employee/reset-password', body, (refusal) => {
    const fieldTexts = Object.values(extractValidationErrors(refusal) ?? {}).flat();
    return fieldTexts.join(' ') || refusal.message || 'Failed to reset password';
  });
