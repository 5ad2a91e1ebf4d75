import { useAuthContext } from '../../core/session';
import { useSignOut } from '../../sign-in';
import { closeCheckoutPopup, submitSummary, takeLogoutAfterCheckout } from '../state/actions';
import { keepSummaryDraft, readSummaryDraft, workDayOf } from '../state/summary-draft';
import { useAttendance } from '../state/use-attendance';
import { CheckoutPopup } from './CheckoutPopup';
import { notifyOnFailure } from './notify-on-failure';

const NOTICE_MS = 3000;

/** The one check-out popup of the window. Whoever wants to check out, or to sign out while at work, opens it. */
export function GlobalCheckoutPopup() {
  const { showCheckoutPopup, currentSummary, todaySummary } = useAttendance();
  const { employee, profileData } = useAuthContext();
  const signOut = useSignOut();
  if (!showCheckoutPopup) return null;
  const day = workDayOf(employee?.id, currentSummary);

  async function submit(html: string): Promise<void> {
    const submission = submitSummary(profileData, html);
    void notifyOnFailure(submission, 'Submit Failed', 'Failed to submit summary', NOTICE_MS);
    await submission;
    if (takeLogoutAfterCheckout()) await signOut();
  }

  function close(): void {
    // Whoever does not check out stays signed in as well.
    takeLogoutAfterCheckout();
    closeCheckoutPopup();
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
