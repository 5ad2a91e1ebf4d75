import { ChevronsUpDown } from 'lucide-react';
import { Menu, MenuCaption, MenuItem } from '../core/controls';
import { useAuthContext, type Workspace } from '../core/session';
import { toast } from '../core/toast';

function WorkspaceMark({ name }: { name: string }) {
  return (
    <span
      className="grid size-6 shrink-0 place-items-center rounded-sm bg-late text-xs font-semibold text-white"
      aria-hidden
    >
      {name.charAt(0).toUpperCase()}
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
          <WorkspaceMark name={company.name} />
          <span className="truncate text-sm font-semibold">{company.name}</span>
          <ChevronsUpDown className="size-3.5 text-faint" />
        </button>
      }
    >
      <MenuCaption>Workspaces</MenuCaption>
      {workspaces.map((workspace) => (
        <MenuItem
          key={workspace.company.id}
          icon={<WorkspaceMark name={workspace.company.name} />}
          className="h-10"
          chosen={workspace.company.id === company.id}
          disabled={workspace.is_disabled}
          title={workspace.disabled_reason ?? undefined}
          onSelect={() => enter(workspace)}
        >
          {workspace.company.name}
        </MenuItem>
      ))}
    </Menu>
  );
}
