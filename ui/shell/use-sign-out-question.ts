import { attendanceCache, setLogoutAfterCheckout, useAttendance } from '../attendance';
import { confirmDialog } from '../core/controls';
import { useSignOut } from '../core/sign-in';

/** Asks whether the employee means to sign out, and does it. */
export function useSignOutQuestion(): () => Promise<void> {
  const { checkOut } = useAttendance();
  const signOut = useSignOut();
  return async () => {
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
    await checkOut();
  };
}
