import { confirmDialog } from '../controls';
import { networkManager } from '../network';
import { sleep } from '../request';
import { askBeforeLeavingWorkspace } from '../window/leaving';

/** As a rule everything is sent before anyone is asked. */
const PATIENCE = 3000;

const senders = new Set<() => boolean>();
const isOnItsWay = (): boolean => networkManager.isOnline && [...senders].some((isSending) => isSending());

async function mayLeave(): Promise<boolean> {
  const asked = Date.now();
  while (isOnItsWay()) {
    if (Date.now() - asked >= PATIENCE)
      return confirmDialog({
        title: 'Switch before everything is sent?',
        text: 'What is still on its way waits here until you come back.',
        action: 'Switch',
        danger: true,
      });
    await sleep(100);
  }
  return true;
}

/**
 * Has another workspace open only after what was written in this one is sent: it would go out once the employee is back, which
 * may be days later. `isSending` tells whether anything is on its way.
 */
export function sendBeforeLeavingWorkspace(isSending: () => boolean): void {
  if (senders.size === 0) askBeforeLeavingWorkspace(mayLeave);
  senders.add(isSending);
}
