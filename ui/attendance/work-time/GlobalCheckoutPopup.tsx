import { useAuthContext } from '../../core/session';
import { useSignOut } from '../../sign-in';
import { takeLogoutAfterCheckout } from '../state/actions';
import { keepSummaryDraft, readSummaryDraft, workDayOf } from '../state/summary-draft';
import { useAttendance } from '../state/use-attendance';
import { CheckoutPopup } from './CheckoutPopup';
import { showFailure } from './show-failure';

/** The one check-out popup of the window. Whoever wants to check out, or to sign out while at work, opens it. */
export function GlobalCheckoutPopup() {
  const { showCheckoutPopup, setShowCheckoutPopup, currentSummary, todaySummary, submitSummary } =
    useAttendance();
  const { employee } = useAuthContext();
  const signOut = useSignOut();
  if (!showCheckoutPopup) return null;
  const day = workDayOf(employee?.id, currentSummary);

  async function submit(html: string): Promise<void> {
    try {
      await submitSummary(html);
    } catch (error) {
      showFailure('Submit Failed', error, 'Failed to submit summary');
      throw error;
    }
    if (takeLogoutAfterCheckout()) await signOut();
  }

  function close(): void {
    // Whoever does not check out stays signed in as well.
    takeLogoutAfterCheckout();
    setShowCheckoutPopup(false);
  }

  return (
    <CheckoutPopup
      initialSummary={readSummaryDraft(day) ?? todaySummary}
      onChange={(html) => keepSummaryDraft(day, html)}
      onClose={close}
      onSubmit={submit}
    />
  );
}
