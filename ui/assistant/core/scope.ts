import { listen } from '../../core/events';
import { getSessionEmployee, isOwnAccount } from '../../core/session';
import type { Workspace } from '../../core/session/types';
import { SESSION } from '../../core/storage/keys';
import { local } from '../../core/storage/local';

export interface UserIdentity {
  /** A positive number, or nothing. */
  employeeId?: number;
  name?: string;
  companyId?: number;
  companyName?: string;
}

const positive = (...ids: unknown[]): number | undefined => ids.map(Number).find((id) => id > 0);

interface StoredProfile {
  employee?: { id?: number; name?: string };
}

/** Who is signed in, and where. Some lists of workspaces name the employee with the id 0: the first real one counts. */
export function getCurrentUserIdentity(): UserIdentity {
  const workspace = local.getJson<Workspace>(SESSION.currentWorkspace);
  const profile = local.getJson<StoredProfile>(SESSION.profileData)?.employee;
  const session = getSessionEmployee();
  const { employee, company, company_id, company_name } = (workspace ?? {}) as {
    employee?: { id?: number; name?: string };
    company?: { id?: number; name?: string };
    company_id?: number;
    company_name?: string;
  };
  return {
    employeeId: positive(employee?.id, profile?.id, session?.id),
    name: employee?.name || profile?.name || session?.name || undefined,
    companyId: positive(company?.id, company_id),
    companyName: company?.name || company_name || undefined,
  };
}

/** Under which the assistant's data of one employee at one company is kept. */
export function assistantScope(): string {
  const { companyId = 'none', employeeId = 'anon' } = getCurrentUserIdentity();
  return `${companyId}:${employeeId}`;
}

/** Whether it is the signed-in person's, at whichever of their companies. */
export const isOwnScope = (scope: string): boolean =>
  scope === assistantScope() || isOwnAccount(...(scope.split(':') as [string, string]));

let leaving = new AbortController();
listen('workspace:changed', () => {
  leaving.abort(new DOMException('The workspace has changed', 'AbortError'));
  leaving = new AbortController();
});

/**
 * One employee at one company. Whatever takes time keeps the scope in which it began: its signal aborts when the workspace
 * changes, and after each wait `signal.throwIfAborted()` keeps what belongs to one company out of the next.
 */
export interface WorkspaceScope {
  scope: string;
  signal: AbortSignal;
}

/** Ends also with `stop`. */
export const currentScope = (stop?: AbortSignal): WorkspaceScope => ({
  scope: assistantScope(),
  signal: stop ? AbortSignal.any([stop, leaving.signal]) : leaving.signal,
});
