import { attendance, checkOut, setLogoutAfterCheckout } from '../attendance';
import { confirmDialog } from '../core/controls';
import { useSignOut } from '../sign-in';

const isAtWork = () => attendance.getState().currentSummary?.current_status === 'Working';

const CONSEQUENCE = 'Messages and calls will not reach you on this device until you sign in again.';

/** Asks whether the employee means to sign out, and does it. */
export function useSignOutQuestion(): () => Promise<void> {
  const signOut = useSignOut();
  return async () => {
    const isMeant = await confirmDialog({
      title: 'Sign out of Rivive?',
      text: isAtWork() ? `You check out first. ${CONSEQUENCE}` : CONSEQUENCE,
      action: 'Sign out',
      danger: true,
    });
    if (!isMeant) return;
    if (!isAtWork()) return signOut();
    // The check-out signs out when it is done.
    setLogoutAfterCheckout(true);
    await checkOut();
  };
}
