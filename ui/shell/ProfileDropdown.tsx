/*
 * Draws the avatar button and the profile menu behind it. The session context supplies the
 * employee and the workspaces, while the entries themselves do little: they hand over to the
 * picture editor, the router, the update check or the question before signing out. The picture
 * editor is rendered beside the menu, not within it, so it does not depend on the menu being open.
 * The update entry exists only where there is a desktop bridge.
 */
import { ChevronDown, Download, ImageUp, LogOut, Settings } from 'lucide-react';
import { Avatar, Menu, MenuCaption, MenuItem, MenuSeparator } from '../core/controls';
import { desktop } from '../core/desktop';
import { useOnlineStatus } from '../core/network';
import { useAuthContext } from '../core/session';
import { isolated } from '../core/text';
import { navigate } from '../core/window/navigation';
import { usePictureEditor } from './picture/use-picture-editor';
import { requestUpdateCheck } from './updates/check-request';
import { useSignOutQuestion } from './use-sign-out-question';
import { WorkspaceItem } from './workspaces';

export function ProfileDropdown() {
  const { employee, cachedProfileImageUrl, workspaces, currentWorkspace } = useAuthContext();
  const { choosePicture, pictureEditor } = usePictureEditor();
  const askToSignOut = useSignOutQuestion();
  const presence = useOnlineStatus() ? 'online' : 'offline';
  // Stands after all the hooks, because React needs them to run in the same order on each render.
  if (!employee) return null;
  // With `||` an empty name falls back to the e-mail address as well. The head of the menu tests
  // `employee.name` in the same way, so the address is not printed twice.
  const name = employee.name || employee.email;
  // With workspaces 12 and 31, of which 12 is current, 31 remains. If none remains, the caption
  // and its separator are left out too.
  const others = workspaces.filter(({ company }) => company.id !== currentWorkspace?.company.id);
  return (
    <>
      <Menu
        align="end"
        className="max-w-100 min-w-60"
        trigger={
          <button
            type="button"
            className="flex h-8 items-center gap-1 rounded-md px-1 text-faint transition-colors hover:bg-black/5 aria-expanded:bg-black/5"
            aria-label={`${isolated(name)}, ${presence}. Open profile menu`}
            data-walkthrough="profile"
          >
            <Avatar
              name={name}
              src={cachedProfileImageUrl}
              presence={presence}
              // The dot is cut out of the ground here, not of the surface.
              className="size-6.5 *:last:size-2.5 *:last:border-2 *:last:border-ground"
            />
            <ChevronDown className="size-3.5" />
          </button>
        }
      >
        <div className="px-2 py-1.5">
          <p className="truncate text-sm font-medium">{name}</p>
          {employee.name && <p className="truncate text-xs text-faint">{employee.email}</p>}
        </div>
        <MenuSeparator />
        <MenuItem icon={<ImageUp />} onSelect={choosePicture}>
          Change picture
        </MenuItem>
        <MenuItem icon={<Settings />} onSelect={() => navigate('/settings')}>
          Settings
        </MenuItem>
        {desktop() && (
          <MenuItem icon={<Download />} onSelect={requestUpdateCheck}>
            Check for updates
          </MenuItem>
        )}
        {others.length > 0 && (
          <>
            <MenuSeparator />
            <MenuCaption>Switch workspace</MenuCaption>
            {others.map((workspace) => (
              <WorkspaceItem key={workspace.company.id} workspace={workspace} />
            ))}
          </>
        )}
        <MenuSeparator />
        <MenuItem icon={<LogOut />} danger onSelect={askToSignOut}>
          Sign out
        </MenuItem>
      </Menu>
      {pictureEditor}
    </>
  );
}
