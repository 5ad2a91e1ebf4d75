import { Avatar, MenuItem } from '../core/controls';
import { useAuthContext, type Workspace } from '../core/session';
import { disabledReason } from '../core/sign-in';
import { toast } from '../core/toast';

export function WorkspaceMark({ company, workspace_logo }: Workspace) {
  const logo = company.logo || workspace_logo;
  if (logo) return <Avatar name={company.name} src={logo} className="size-6 rounded-sm" />;
  return (
    <span
      className="grid size-6 shrink-0 place-items-center rounded-sm bg-late text-xs font-semibold text-white"
      aria-hidden
    >
      {company.name.charAt(0).toUpperCase()}
    </span>
  );
}

/** Goes over to another workspace, or says why not. */
export function useEnterWorkspace(): (workspace: Workspace) => Promise<void> {
  const { currentWorkspace, switchWorkspace } = useAuthContext();
  return async ({ company: { id, name } }) => {
    if (id === currentWorkspace?.company.id) return;
    try {
      await switchWorkspace(id);
    } catch (error) {
      toast.error(`Couldn't switch to ${name}`, (error as Error).message);
    }
  };
}

/** A workspace as an entry of a menu. */
export function WorkspaceItem({ workspace, chosen }: { workspace: Workspace; chosen?: boolean }) {
  const enter = useEnterWorkspace();
  return (
    <MenuItem
      icon={<WorkspaceMark {...workspace} />}
      className="h-10"
      chosen={chosen}
      disabled={workspace.is_disabled}
      onSelect={() => enter(workspace)}
    >
      {workspace.company.name}
      {workspace.is_disabled && (
        <span className="block text-2xs font-normal">{disabledReason(workspace).label}</span>
      )}
    </MenuItem>
  );
}
