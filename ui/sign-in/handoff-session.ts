import type { AuthSession, ChatSettings, EmployeeProfile, PusherConfig, Workspace } from '../core/session';

interface Company {
  id?: number;
  name?: string;
  logo?: string | null;
}

/** The profile as an invitation finds it: with what a sign-in answer would have carried. */
export type HandoffProfile = Partial<EmployeeProfile> & {
  company?: Company;
  employee?: EmployeeProfile['employee'] & { company?: Company; company_name?: string };
  pusherConfig?: PusherConfig;
  chatSettings?: ChatSettings;
};

/** The session that an invitation's token opens. `listed` are the workspaces that the server lists, if it did. */
export function handoffSession(
  token: string,
  profile: HandoffProfile,
  linkEmail: string,
  listed: Workspace[],
): AuthSession {
  const self = profile.employee;
  if (!self) throw new Error('Invalid profile data received');
  const { id, name, company_id, profile_image = null, department = null, designation = null } = self;
  if (!company_id) throw new Error('Profile is missing company_id');
  const employee = {
    id,
    name,
    email: self.email || linkEmail,
    role: self.role || 'employee',
    status: self.status || 'active',
    profile_image,
    department,
    designation,
    company_id,
  };

  function onlyWorkspace(): Workspace {
    const company = profile.company ?? self?.company;
    const logo = company?.logo ?? null;
    return {
      company: {
        id: company_id as number,
        name: company?.name || self?.company_name || 'Workspace',
        logo,
        status: 'active',
      },
      employee: { id, name, role: employee.role, department, designation, profile_image },
      workspace_id: company_id as number,
      workspace_name: company?.name || 'Workspace',
      workspace_logo: logo,
      status: 'active',
      is_disabled: false,
      disabled_reason: null,
      joined_at: null,
    };
  }

  const known = [listed, profile.workspaces ?? []].find((list) => list.length > 0);
  const workspaces = known ?? [onlyWorkspace()];
  return {
    token,
    employee,
    profileData: profile as EmployeeProfile,
    pusherConfig: profile.pusherConfig,
    chatSettings: profile.chatSettings,
    workspaces,
    currentWorkspace:
      workspaces.find((one) => one.is_active) ??
      workspaces.find((one) => one.company.id === company_id) ??
      workspaces[0],
  };
}
