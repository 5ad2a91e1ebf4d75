import { attempt } from '../../core/request';
import { useAuthContext } from '../../core/session';
import { useSignOut } from '../../sign-in';
import { checkOut, closeCheckoutPopup, submitSummary, takeLogoutAfterCheckout } from '../state/actions';
import { beginSummary, dropOlderDraft, keepSummaryDraft } from '../state/summary-draft';
import { useAttendance } from '../state/use-attendance';
import { useShiftZone, workDate } from '../state/work-date';
import { CheckoutPopup } from './CheckoutPopup';

const NOTICE_MS = 3000;

/** The one check-out popup of the window. Anyone who wants to check out, or to sign out while at work, opens it. */
export function GlobalCheckoutPopup() {
  const { showCheckoutPopup, currentSummary, todaySummary, isSummaryUnknown, summaryLoading } =
    useAttendance();
  const { profileData } = useAuthContext();
  const signOut = useSignOut();
  const shiftZone = useShiftZone();
  if (!showCheckoutPopup) return null;
  const day = workDate(currentSummary, shiftZone);

  async function submit(html: string): Promise<void> {
    const submission = submitSummary(profileData, html);
    void attempt('Submit Failed', submission, 'Failed to submit summary', NOTICE_MS);
    await submission;
    if (takeLogoutAfterCheckout()) await signOut();
  }

  function close(): void {
    // Anyone who does not check out stays signed in as well.
    takeLogoutAfterCheckout();
    closeCheckoutPopup();
  }

  return (
    <CheckoutPopup
      begin={beginSummary(day, todaySummary)}
      unknown={isSummaryUnknown && { isLoading: summaryLoading, onRetry: checkOut }}
      onChange={(html) => keepSummaryDraft(day, html, todaySummary)}
      onOlderUsed={() => dropOlderDraft(day)}
      onClose={close}
      onSubmit={submit}
    />
  );
}
