import { ChevronsUpDown } from 'lucide-react';
import { Menu, MenuCaption } from '../core/controls';
import { useAuthContext } from '../core/session';
import { WorkspaceItem, WorkspaceMark } from './workspaces';

export function WorkspaceSwitcher() {
  const { workspaces, currentWorkspace } = useAuthContext();
  if (!currentWorkspace) return <span />;
  const { company } = currentWorkspace;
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
        <WorkspaceItem
          key={workspace.company.id}
          workspace={workspace}
          chosen={workspace.company.id === company.id}
        />
      ))}
    </Menu>
  );
}
