import { ChevronsUpDown } from 'lucide-react';
import { Avatar, Menu, MenuCaption, MenuItem } from '../core/controls';
import { useAuthContext, type Workspace } from '../core/session';
import { disabledReason } from '../core/sign-in';
import { toast } from '../core/toast';

function WorkspaceMark({ company, workspace_logo }: Workspace) {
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

export function WorkspaceSwitcher() {
  const { workspaces, currentWorkspace, switchWorkspace } = useAuthContext();
  if (!currentWorkspace) return <span />;
  const { company } = currentWorkspace;

  async function enter({ company: { id, name } }: Workspace): Promise<void> {
    if (id === company.id) return;
    try {
      await switchWorkspace(id);
    } catch (error) {
      toast.error(`Couldn't switch to ${name}`, (error as Error).message);
    }
  }

  return (
    <Menu
      className="w-60"
      trigger={
        <button
          type="button"
          className="ml-4.25 flex h-9 min-w-0 items-center gap-2.5 rounded-md px-2 transition-colors hover:bg-black/5 aria-expanded:bg-black/5"
          aria-label={`Workspace: ${company.name}. Switch workspace`}
        >
          <WorkspaceMark {...currentWorkspace} />
          <span className="truncate text-sm font-semibold">{company.name}</span>
          <ChevronsUpDown className="size-3.5 text-faint" />
        </button>
      }
    >
      <MenuCaption>Workspaces</MenuCaption>
      {workspaces.map((workspace) => (
        <MenuItem
          key={workspace.company.id}
          icon={<WorkspaceMark {...workspace} />}
          className="h-10"
          chosen={workspace.company.id === company.id}
          disabled={workspace.is_disabled}
          onSelect={() => enter(workspace)}
        >
          {workspace.company.name}
          {workspace.is_disabled && (
            <span className="block text-2xs font-normal">{disabledReason(workspace).label}</span>
          )}
        </MenuItem>
      ))}
    </Menu>
  );
}
