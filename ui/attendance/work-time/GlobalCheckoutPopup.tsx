import { useEffect, useState } from 'react';
import { attempt } from '../../core/request';
import { useAuthContext } from '../../core/session';
import { overReload } from '../../core/storage/over-reload';
import { useSignOut } from '../../sign-in';
import { checkOut, closeCheckoutPopup, submitSummary, takeLogoutAfterCheckout } from '../state/actions';
import { attendance } from '../state/attendance';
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

/** On a page that is loaded anew the rest of a sentence would find no popup. */
let wasOpen = overReload('checkout.open', () => attendance.getState().showCheckoutPopup);

/** The one check-out popup of the window. Anyone who wants to check out, or to sign out while at work, opens it. */
export function GlobalCheckoutPopup() {
  const { showCheckoutPopup, todaySummary, currentSummary } = useAttendance();
  const isAtWork = currentSummary?.is_checkedout === false;
  useEffect(() => {
    if (isAtWork && wasOpen) void checkOut();
    if (isAtWork) wasOpen = undefined;
  }, [isAtWork]);
  // Once something else was submitted, it begins anew.
  return showCheckoutPopup && <OpenPopup key={todaySummary} />;
}
