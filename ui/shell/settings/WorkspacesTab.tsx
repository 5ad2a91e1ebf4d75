/*
 * Lists the workspaces of the employee, each with a way to switch to it, and links to the website
 * for a new one. The list and the current workspace come from the session; WorkspacesTab decides
 * which row is the current one, and the row decides what it offers.
 */
import { ExternalLink } from 'lucide-react';
import { Button, SettingsSection } from '../../core/controls';
import { useAuthContext, type Workspace } from '../../core/session';
import { openLink } from '../../core/window/links';
import { disabledReason } from '../../sign-in';
import { useEnterWorkspace, WorkspaceMark } from '../workspaces';
import { NEW_WORKSPACE_URL } from './website';

/**
 * A disabled workspace stays in the list but gives its reason in place of the role, and has no
 * button. The current one says so instead of offering a switch, even if it is disabled.
 */
function WorkspaceRow({ workspace, isCurrent }: { workspace: Workspace; isCurrent: boolean }) {
  const enter = useEnterWorkspace();
  const { company, employee, is_disabled } = workspace;
  return (
    <li className="flex min-h-14 items-center gap-3 px-4 py-2.5">
      <WorkspaceMark {...workspace} />
      <div className="min-w-0 flex-1">
        <p className="truncate text-sm font-medium">{company.name}</p>
        <p className="text-xs text-faint first-letter:uppercase">
          {is_disabled ? disabledReason(workspace).text : employee.role}
        </p>
      </div>
      {isCurrent && <span className="text-sm text-quiet">You are here</span>}
      {!isCurrent && !is_disabled && (
        <Button variant="outline" aria-label={`Switch to ${company.name}`} onClick={() => enter(workspace)}>
          Switch
        </Button>
      )}
    </li>
  );
}

export function WorkspacesTab() {
  // Workspaces are matched by the id of their company, not as objects. While there is no current
  // one, no row is marked.
  const { workspaces, currentWorkspace } = useAuthContext();
  return (
    <>
      <SettingsSection title="Your workspaces" text="Each has its own chats, tasks and working hours.">
        <ul className="divide-y divide-line rounded-lg border border-line">
          {workspaces.map((workspace) => (
            <WorkspaceRow
              key={workspace.company.id}
              workspace={workspace}
              isCurrent={workspace.company.id === currentWorkspace?.company.id}
            />
          ))}
        </ul>
      </SettingsSection>
      <SettingsSection title="New workspace" text="For another company or team.">
        <Button variant="outline" onClick={() => openLink(NEW_WORKSPACE_URL)}>
          <ExternalLink />
          Create on the website
        </Button>
      </SettingsSection>
    </>
  );
}
