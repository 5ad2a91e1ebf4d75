import { confirmDialog } from '../controls';
import { listen } from '../events';
import { networkManager } from '../network';
import { sleep } from '../request';
import { askBeforeLeavingWorkspace, orWriteOn } from '../window/leaving';

declare module '../events' {
  interface WindowEvents {
    /** The desktop process closes the window, once `sent` has come true. */
    'window:closing': { sent?: Promise<unknown> };
  }
}

/** As a rule everything is sent before anyone is asked. */
const PATIENCE = 3000;

const senders = new Set<() => boolean>();
const isOnItsWay = (): boolean => networkManager.isOnline && [...senders].some((isSending) => isSending());

/** Returns whether everything was sent in time. */
async function untilSent(): Promise<boolean> {
  const asked = Date.now();
  while (isOnItsWay() && Date.now() - asked < PATIENCE) await sleep(100);
  return !isOnItsWay();
}

const mayLeaveWorkspace = async (): Promise<boolean> =>
  (await untilSent()) ||
  // Anyone may have gone on writing since they pressed it.
  orWriteOn(
    confirmDialog({
      title: 'Switch before everything is sent?',
      text: 'What is still on its way waits here until you come back.',
      action: 'Switch',
      danger: true,
    }),
  );

/**
 * Has another workspace open, and the desktop application close, only after what was written here is sent: it would go out once
 * the employee is back, which may be days later. `isSending` tells whether anything is on its way.
 */
export function sendBeforeLeaving(isSending: () => boolean): void {
  if (senders.size === 0) {
    askBeforeLeavingWorkspace(mayLeaveWorkspace);
    listen('window:closing', (closing) => {
      closing.sent = untilSent();
    });
  }
  senders.add(isSending);
}
