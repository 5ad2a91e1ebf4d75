import { ChevronDown, LogOut } from 'lucide-react';
import { attendanceCache, setLogoutAfterCheckout, useAttendance } from '../attendance';
import { Avatar, confirmDialog, Menu, MenuItem, MenuSeparator } from '../core/controls';
import { useOnlineStatus } from '../core/network';
import { useAuthContext } from '../core/session';
import { useSignOut } from '../core/sign-in';

export function ProfileDropdown() {
  const { employee, cachedProfileImageUrl } = useAuthContext();
  const { loadTodaySummary, setShowCheckoutPopup } = useAttendance();
  const signOut = useSignOut();
  const presence = useOnlineStatus() ? 'online' : 'offline';
  if (!employee) return null;

  async function askToSignOut(): Promise<void> {
    const isMeant = await confirmDialog({
      title: 'Sign out of Rivive?',
      text: 'Messages and calls will not reach you on this device until you sign in again.',
      action: 'Sign out',
      danger: true,
    });
    if (!isMeant) return;
    if (attendanceCache.data?.current_status !== 'Working') return signOut();
    // Nobody leaves while at work: the check-out comes first, and signs out when it is done.
    setLogoutAfterCheckout(true);
    await loadTodaySummary();
    setShowCheckoutPopup(true);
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
      <MenuItem icon={<LogOut />} danger onSelect={askToSignOut}>
        Sign out
      </MenuItem>
    </Menu>
  );
}
