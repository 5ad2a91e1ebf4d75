import { ChevronDown, LogOut } from 'lucide-react';
import { Avatar, confirmDialog, Menu, MenuItem, MenuSeparator } from '../core/controls';
import { desktop } from '../core/desktop';
import { navigate } from '../core/navigation';
import { useOnlineStatus } from '../core/network';
import { useAuthContext } from '../core/session';
import { useLogin } from '../core/sign-in';

export function ProfileDropdown() {
  const { employee, cachedProfileImageUrl } = useAuthContext();
  const { logout } = useLogin();
  const presence = useOnlineStatus() ? 'online' : 'offline';
  if (!employee) return null;

  async function signOut(): Promise<void> {
    const isMeant = await confirmDialog({
      title: 'Sign out of Rivive?',
      text: 'Messages and calls will not reach you on this device until you sign in again.',
      action: 'Sign out',
      danger: true,
    });
    if (!isMeant) return;
    await logout();
    const bridge = desktop();
    if (bridge) await bridge.auth.logout();
    else navigate('/login', { replace: true });
  }

  return (
    <Menu
      align="end"
      className="w-60"
      trigger={
        <button
          type="button"
          className="flex h-8 items-center gap-1 rounded-md px-1 text-faint transition-colors hover:bg-black/5 aria-expanded:bg-black/5"
          aria-label={`${employee.name}, ${presence}. Open profile menu`}
        >
          <Avatar
            name={employee.name}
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
        <p className="truncate text-sm font-medium">{employee.name}</p>
        <p className="truncate text-xs text-faint">{employee.email}</p>
      </div>
      <MenuSeparator />
      <MenuItem icon={<LogOut />} danger onSelect={signOut}>
        Sign out
      </MenuItem>
    </Menu>
  );
}
