import { recordIn, UnexpectedForm } from '../request';
import type {
  ChatSettings,
  EmployeeProfile,
  PusherConfig,
  SessionEmployee,
  Workspace,
  WorkspaceEmployee,
} from './types';

/** An accepted sign-in. */
export interface LoginResult {
  success: boolean;
  message?: string;
  token: string;
  employee: SessionEmployee;
  pusher?: PusherConfig;
  chat_settings?: ChatSettings;
  workspaces: Workspace[];
  requires_workspace_selection: boolean;
  device?: { platform: string; session_id?: number | string };
}

/** A workspace as the sign-in answer and the profile give it. */
interface SignInWorkspace {
  workspace_id?: number;
  workspace_name?: string;
  workspace_logo?: string | null;
  status?: string;
  is_disabled?: boolean;
  disabled_reason?: string | null;
  joined_at?: string | null;
  is_active?: boolean;
  company?: Partial<Workspace['company']>;
  employee?: Partial<WorkspaceEmployee>;
}

type SignInEmployee = SessionEmployee & {
  workspaces?: SignInWorkspace[];
  requires_workspace_selection?: boolean;
};

export type LoginAnswer = Partial<
  Pick<LoginResult, 'success' | 'message' | 'token' | 'pusher' | 'chat_settings' | 'device'>
> & {
  employee?: SignInEmployee;
  /** Some answers name the employee so. */
  user?: SignInEmployee;
  workspaces?: SignInWorkspace[];
  requires_workspace_selection?: boolean;
};

function signInWorkspace(entry: SignInWorkspace, self: Partial<SignInEmployee>): Workspace {
  const { company, employee } = entry;
  const id = (entry.workspace_id || company?.id) as number;
  const name = entry.workspace_name || company?.name || 'Workspace';
  const logo = entry.workspace_logo || company?.logo || null;
  return {
    company: { id, name, logo, status: entry.status || company?.status || 'active' },
    employee: {
      id: employee?.id || self.id || 0,
      name: employee?.name || self.name || '',
      role: employee?.role || self.role || 'employee',
      department: employee?.department || self.department || null,
      designation: employee?.designation || self.designation || null,
      profile_image: employee?.profile_image || self.profile_image || null,
    },
    workspace_id: id,
    workspace_name: name,
    workspace_logo: logo,
    status: entry.status || 'active',
    is_disabled: entry.is_disabled ?? false,
    disabled_reason: entry.disabled_reason || null,
    joined_at: entry.joined_at || null,
    ...(entry.is_active !== undefined && { is_active: entry.is_active }),
  };
}

interface ProfileAnswer {
  success: boolean;
  data: EmployeeProfile;
}

export function readProfile(body: unknown): ProfileAnswer {
  const profile = recordIn(recordIn(body).data, body) as unknown as EmployeeProfile;
  const { employee = {}, workspaces } = profile;
  if (workspaces && !Array.isArray(workspaces)) throw new UnexpectedForm(body);
  const own = workspaces?.map((entry) => signInWorkspace(entry, employee));
  return { ...(body as ProfileAnswer), data: { ...profile, ...(own && { workspaces: own }) } };
}

export function normalizeLoginResponse(answer: LoginAnswer): LoginResult {
  const { token } = answer;
  if (!token) throw new Error('Invalid response: missing authentication token');
  const self = answer.employee ?? answer.user;
  if (!self) throw new Error('Invalid response: missing employee data');
  const { id, name, email, role, status, company_id, workspace_user_id = null } = self;
  const workspaces = answer.workspaces?.length ? answer.workspaces : (self.workspaces ?? []);
  return {
    success: answer.success ?? false,
    message: answer.message,
    token,
    employee: { id, name, email, role, status, company_id, workspace_user_id },
    pusher: answer.pusher,
    chat_settings: answer.chat_settings,
    workspaces: workspaces.map((entry) => signInWorkspace(entry, self)),
    requires_workspace_selection:
      answer.requires_workspace_selection ?? self.requires_workspace_selection ?? false,
    device: answer.device,
  };
}

/** A workspace as the list of them gives it; who the employee is in it comes with the profile. */
export interface ListedWorkspace {
  workspace_id: number;
  workspace_name?: string;
  workspace_logo?: string | null;
  status?: string;
  role?: string;
  is_disabled?: boolean;
  disabled_reason?: string | null;
  is_active?: boolean;
}

export function listedWorkspace(entry: ListedWorkspace): Workspace {
  const { workspace_id, workspace_name } = entry;
  const logo = entry.workspace_logo || null;
  const status = entry.status || 'active';
  return {
    company: { id: workspace_id, name: workspace_name || 'Workspace', logo, status },
    employee: {
      id: 0,
      name: '',
      role: entry.role || 'employee',
      department: null,
      designation: null,
      profile_image: null,
    },
    workspace_id,
    workspace_name,
    workspace_logo: logo,
    status,
    is_disabled: Boolean(entry.is_disabled),
    disabled_reason: entry.disabled_reason || null,
    joined_at: null,
    is_active: Boolean(entry.is_active),
  };
}
