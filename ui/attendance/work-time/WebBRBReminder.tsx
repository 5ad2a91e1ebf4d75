import { useEffect } from 'react';
import { notificationService } from '../../core/notifications';
import { useAuthContext } from '../../core/session';
import { DEFAULT_TOAST_OPTIONS, raiseToast, ToastCard } from '../../core/toast';
import { attendance } from '../state/attendance';
import { useAttendance } from '../state/use-attendance';

const MINUTE = 60_000;
const FIRST_REMINDER_MS = 3 * MINUTE;
const SIGNS_OF_LIFE = ['mousemove', 'keydown', 'mousedown', 'scroll', 'touchstart', 'click'];

/** A company's setting in whole units; `otherwise` where it has none. */
function wholeNumber(setting: unknown, least: number, otherwise: number): number {
  const given = Number.parseFloat(String(setting));
  return given ? Math.max(least, Math.trunc(given)) : otherwise;
}

const TITLE = 'Still on BRB';

function showNotice(): () => void {
  const body = 'You are still on break. Click to resume.';
  return notificationService.show({ title: TITLE, body, tag: 'brb-reminder' });
}

function showToast(duration: number): () => void {
  const text = 'You are still on break. Click Back to resume.';
  const description = <ToastCard type="warning" title={TITLE} description={text} />;
  return raiseToast({ ...DEFAULT_TOAST_OPTIONS, duration, description }).dismiss;
}

/** Takes the last reminder back. */
let closeReminder = () => {};

async function remind(period: number): Promise<void> {
  console.log('[WebBRBReminder] Still on break — showing reminder');
  const isAllowed = await notificationService.requestPermission();
  // The break may have ended before the employee has answered.
  if (!attendance.getState().currentSummary?.is_break) return;
  closeReminder();
  closeReminder = isAllowed ? showNotice() : showToast(period);
}

/**
 * Reminds of a break that goes on: after three minutes, then at the company's interval, and after a while without a
 * sign of life. For a plain browser only; the desktop process reminds by itself.
 */
export function WebBRBReminder(): null {
  const isOnBreak = useAttendance().currentSummary?.is_break ?? false;
  const { brb_reminder, activity_tracking_interval } = useAuthContext().profileData?.otherSettings ?? {};
  const period = wholeNumber(brb_reminder, 1, 5) * MINUTE;
  const inactivity = wholeNumber(activity_tracking_interval, 10, 300) * 1000;

  useEffect(() => (isOnBreak ? () => closeReminder() : undefined), [isOnBreak]);

  useEffect(() => {
    if (!isOnBreak) {
      console.log('[WebBRBReminder] Not on break — periodic reminder timer cleared');
      return;
    }
    console.log(`[WebBRBReminder] On break — reminding after 3 min, then every ${period / MINUTE} min`);
    const next = () => {
      remind(period);
      timer = setTimeout(next, period);
    };
    let timer = setTimeout(next, FIRST_REMINDER_MS);
    return () => clearTimeout(timer);
  }, [isOnBreak, period]);

  useEffect(() => {
    if (!isOnBreak) return;
    const ended = new AbortController();
    let timer: ReturnType<typeof setTimeout>;
    const begin = () => {
      clearTimeout(timer);
      timer = setTimeout(() => remind(period), inactivity);
    };
    begin();
    // Captured, since the scrolling of a list does not reach the document otherwise.
    for (const sign of SIGNS_OF_LIFE)
      document.addEventListener(sign, begin, { passive: true, capture: true, signal: ended.signal });
    return () => {
      clearTimeout(timer);
      ended.abort();
    };
  }, [isOnBreak, inactivity, period]);

  return null;
}
