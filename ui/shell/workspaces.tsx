/*
 * Shows workspaces as menu entries and switches between them. An entry draws the workspace's mark,
 * name and unread count, and choosing it runs the function from `useEnterWorkspace`, which wraps
 * the switch in `leaveWorkspace` and `attempt`.
 */
import { MenuItem, UnreadCount } from '../core/controls';
import { AvatarWithFallback } from '../core/images';
import { attempt } from '../core/request';
import { useAuthContext, type Workspace } from '../core/session';
import { isolated } from '../core/text';
import { leaveWorkspace } from '../core/window/leaving';
import { disabledReason } from '../sign-in';
import { useUnreadActivities } from './activity/context';

export function WorkspaceMark({ company, workspace_logo }: Workspace) {
  // With `||` an empty logo counts as none too, so the next source is tried, and after both the
  // initial.
  const logo = company.logo || workspace_logo;
  if (logo) return <AvatarWithFallback name={company.name} src={logo} size={24} radius={4} />;
  // CSS draws the letter from the attribute, so it is not part of the entry's text.
  return (
    <span
      data-initials={company.name.charAt(0).toUpperCase()}
      className="grid size-6 shrink-0 place-items-center rounded-sm bg-late text-xs font-semibold text-white before:content-[attr(data-initials)]"
    />
  );
}

/** Goes over to another workspace, or says why not. */
export function useEnterWorkspace(): (workspace: Workspace) => void {
  const { currentWorkspace, switchWorkspace } = useAuthContext();
  return ({ company: { id, name } }) => {
    // Choosing the workspace one is in does nothing. Without a current workspace the comparison
    // fails and the switch goes on.
    if (id === currentWorkspace?.company.id) return;
    // The switch is handed over as a function, so it does not start before `leaveWorkspace` calls
    // it.
    void leaveWorkspace(() => attempt(`Couldn’t switch to ${isolated(name)}`, switchWorkspace(id)));
  };
}

/** A workspace as an entry of a menu. */
export function WorkspaceItem({ workspace, chosen }: { workspace: Workspace; chosen?: boolean }) {
  const enter = useEnterWorkspace();
  // A workspace without an entry in the counts has nothing unread.
  const unread = useUnreadActivities()[workspace.company.id] ?? 0;
  return (
    <MenuItem
      icon={<WorkspaceMark {...workspace} />}
      className="h-10"
      chosen={chosen}
      disabled={workspace.is_disabled}
      onSelect={() => enter(workspace)}
    >
      <span className="flex items-center gap-2">
        <span className="min-w-0 flex-1 truncate">
          {workspace.company.name}
          {workspace.is_disabled && (
            <span className="block text-2xs font-normal">{disabledReason(workspace).label}</span>
          )}
        </span>
        {!chosen && <UnreadCount count={unread} />}
      </span>
    </MenuItem>
  );
}
