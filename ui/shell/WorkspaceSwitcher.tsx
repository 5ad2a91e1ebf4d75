/*
 * Shows the current workspace on a button and lists all of them in the menu behind it, with the
 * current one marked as chosen. The list comes from the session and the unread state from the
 * activity context, keyed by company id; the two meet in the dot on the button. A profile event
 * makes the session load again, and new details arrive here through its context.
 */
import { ChevronsUpDown } from 'lucide-react';
import { useEffect } from 'react';
import { Menu, MenuCaption, UnreadDot } from '../core/controls';
import { listen } from '../core/events';
import { useAuthContext } from '../core/session';
import { useUnreadActivities } from './activity/context';
import { WorkspaceItem, WorkspaceMark } from './workspaces';

export function WorkspaceSwitcher() {
  const { workspaces, currentWorkspace, refreshProfile } = useAuthContext();
  const unread = useUnreadActivities();
  // The company has another name or logo, which come with the profile. A failure is told there.
  useEffect(
    () => listen('pusher:company_profile_updated', () => refreshProfile().catch(() => {})),
    [refreshProfile],
  );
  // Follows the hooks, which must run on each render. The empty span keeps a first item in the
  // flex row of the bar.
  if (!currentWorkspace) return <span />;
  const { company } = currentWorkspace;
  // The current workspace and disabled ones do not count. With 12 open, something unread in 31
  // lights the dot, while something unread in 12 alone does not.
  const hasNewsElsewhere = workspaces.some(
    ({ company: { id }, is_disabled }) => id !== company.id && !is_disabled && unread[id],
  );
  return (
    <Menu
      className="max-w-100 min-w-60"
      trigger={
        <button
          type="button"
          className="ml-4.25 flex h-9 max-w-75 min-w-0 items-center gap-2.5 rounded-md px-2 transition-colors hover:bg-black/5 aria-expanded:bg-black/5"
          aria-label={`Workspace: ${company.name}. Switch workspace${hasNewsElsewhere ? ', there is news in others' : ''}`}
        >
          <span className="relative flex">
            <WorkspaceMark {...currentWorkspace} />
            {hasNewsElsewhere && <UnreadDot className="-top-1 -right-1 ring-2 ring-ground" />}
          </span>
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
