/*
 * Asks before signing out, and says what the employee would lose by it. `ask` gathers the
 * consequences, puts the question that fits the place and the state of work, and returns the next
 * step. The hook then signs out, starts the check-out that leads to it, or does nothing.
 */
import { countKnowledgeDocuments, countReminders, countUnsentChats } from '../assistant';
import { attendance, checkOut, isCheckOutUntold, setLogoutAfterCheckout } from '../attendance';
import { chooseDialog, confirmDialog } from '../core/controls';
import { desktop } from '../core/desktop';
import { countUnsentWork } from '../core/session';
import { useSignOut } from '../sign-in';

/**
 * As long as no summary is known, this counts as not checked in.
 */
const isAtWork = () =>
  (attendance.getState().currentSummary?.current_status ?? 'Not Checked In') !== 'Not Checked In';

const CONSEQUENCE = 'Messages and calls will not reach you on this device until you sign in again.';

/** What the employee gave the assistant is nowhere else. */
function lossOfDocuments(): string {
  // Three documents give "The 3 documents … are on this device only and are removed."; one takes
  // the singular throughout.
  const count = countKnowledgeDocuments();
  if (!count) return '';
  const documents = count === 1 ? 'The document' : `The ${count} documents`;
  const place =
    count === 1 ? 'is on this device only and is removed' : 'are on this device only and are removed';
  return ` ${documents} in the assistant's company knowledge ${place}.`;
}

async function lossOfChats(): Promise<string> {
  // A count that fails is taken as none, so that it cannot keep anyone from signing out. The
  // reminders do the same.
  const count = await countUnsentChats().catch(() => 0);
  if (!count) return '';
  const chats = count === 1 ? 'A chat' : `${count} chats`;
  return ` ${chats} with the assistant could not be saved on the server yet and ${count === 1 ? 'is' : 'are'} removed.`;
}

async function lossOfReminders(): Promise<string> {
  const count = await countReminders().catch(() => 0);
  if (!count) return '';
  return count === 1
    ? ' A reminder that you asked the assistant for is removed.'
    : ` ${count} reminders that you asked the assistant for are removed.`;
}

function lossOfTexts(): string {
  const count = countUnsentWork();
  if (!count) return '';
  return count === 1
    ? ' A text that you have not sent yet is removed.'
    : ` ${count} texts that you have not sent yet are removed.`;
}

async function debtToCompany(): Promise<string> {
  // If this cannot be found out, the question comes without the warning.
  if (!(await isCheckOutUntold().catch(() => false))) return '';
  return ' The company has not heard of your check-out yet: leave Rivive open until there is a connection, or your work time goes on.';
}

/** What is to be done, in the order in which it is done; nothing for somebody who would rather stay. */
async function ask(): Promise<'sign out' | 'check out first' | undefined> {
  // Each part is either empty or begins with a blank, so they can be joined in any number. The
  // counts are complete before the dialog opens.
  const consequence =
    CONSEQUENCE +
    (await debtToCompany()) +
    lossOfTexts() +
    lossOfDocuments() +
    (await lossOfReminders()) +
    (await lossOfChats());
  const question = { title: 'Sign out of Rivive?', action: 'Sign out', danger: true };
  // The desktop application stops recording with the session, so that the day ends there.
  if (!isAtWork() || desktop()) {
    const text = isAtWork()
      ? `Your summary of the day comes first, and checks you out. ${consequence}`
      : consequence;
    if (!(await confirmDialog({ ...question, text }))) return undefined;
    // Looked up again after the answer, because the work may have begun or ended while the dialog
    // was open.
    return isAtWork() ? 'check out first' : 'sign out';
  }
  const text = `You are still checked in, and your work time goes on until you check out here or elsewhere. ${consequence}`;
  // Outside the desktop application somebody at work has three ways: "other" checks out first,
  // "action" signs out with the work time still running, and anything else means staying.
  const answer = await chooseDialog({ ...question, text, other: 'Check out first' });
  return answer === 'other' ? 'check out first' : answer === 'action' ? 'sign out' : undefined;
}

/** Asks whether the employee means to sign out, and does it. */
export function useSignOutQuestion(): () => Promise<void> {
  const signOut = useSignOut();
  return async () => {
    const answer = await ask();
    if (answer === 'sign out') return signOut();
    // No answer leaves the session and the work time untouched.
    if (!answer) return;
    // The check-out signs out when it is done.
    setLogoutAfterCheckout(true);
    await checkOut();
  };
}
