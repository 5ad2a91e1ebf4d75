import { useEffect, useState } from 'react';
import { attempt } from '../../core/request';
import { useAuthContext } from '../../core/session';
import { useSignOut } from '../../sign-in';
import { checkOut, closeCheckoutPopup, submitSummary, takeLogoutAfterCheckout } from '../state/actions';
import { openSummaryDraft } from '../state/summary-draft';
import { useAttendance } from '../state/use-attendance';
import { useShiftZone, workDate } from '../state/work-date';
import { CheckoutPopup } from './CheckoutPopup';

const NOTICE_MS = 3000;

function OpenPopup() {
  const { currentSummary, todaySummary, isSummaryUnknown, summaryLoading } = useAttendance();
  const { profileData } = useAuthContext();
  const signOut = useSignOut();
  const shiftZone = useShiftZone();
  // Of the day on which it opened, also once that is over.
  const [{ begin, keep, letGo }] = useState(() =>
    openSummaryDraft(workDate(currentSummary, shiftZone), todaySummary),
  );
  useEffect(() => letGo, [letGo]);

  async function submit(html: string): Promise<void> {
    keep({ sent: html });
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
      begin={begin}
      unknown={isSummaryUnknown && { isLoading: summaryLoading, onRetry: checkOut }}
      onChange={(html) => keep({ html })}
      onOffer={(older) => keep({ older })}
      onClose={close}
      onSubmit={submit}
    />
  );
}

/** The one check-out popup of the window. Anyone who wants to check out, or to sign out while at work, opens it. */
export function GlobalCheckoutPopup() {
  const { showCheckoutPopup, todaySummary } = useAttendance();
  // Once something else was submitted, it begins anew.
  return showCheckoutPopup && <OpenPopup key={todaySummary} />;
}
