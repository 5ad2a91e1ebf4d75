import { countKnowledgeDocuments, countUnsentChats } from '../assistant';
import { attendance, checkOut, setLogoutAfterCheckout } from '../attendance';
import { confirmDialog } from '../core/controls';
import { useSignOut } from '../sign-in';

const isAtWork = () => attendance.getState().currentSummary?.current_status === 'Working';

const CONSEQUENCE = 'Messages and calls will not reach you on this device until you sign in again.';

/** What the employee gave the assistant is nowhere else. */
function lossOfDocuments(): string {
  const count = countKnowledgeDocuments();
  if (!count) return '';
  const documents = count === 1 ? 'The document' : `The ${count} documents`;
  const place =
    count === 1 ? 'is on this device only and is removed' : 'are on this device only and are removed';
  return ` ${documents} in the assistant's company knowledge ${place}.`;
}

async function lossOfChats(): Promise<string> {
  const count = await countUnsentChats().catch(() => 0);
  if (!count) return '';
  const chats = count === 1 ? 'A chat' : `${count} chats`;
  return ` ${chats} with the assistant could not be saved on the server yet and ${count === 1 ? 'is' : 'are'} removed.`;
}

/** Asks whether the employee means to sign out, and does it. */
export function useSignOutQuestion(): () => Promise<void> {
  const signOut = useSignOut();
  return async () => {
    const consequence = CONSEQUENCE + lossOfDocuments() + (await lossOfChats());
    const isMeant = await confirmDialog({
      title: 'Sign out of Rivive?',
      text: isAtWork() ? `You check out first. ${consequence}` : consequence,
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
