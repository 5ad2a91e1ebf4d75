/** Every tab of a browser hears what happens at the company; one of them tells the employee. */
import { desktop } from '../desktop';
import { isMainWindow } from '../window/kind';

const LOCK = 'rivive-notices';

/** Where tabs cannot agree, each speaks for itself. */
let speaks = true;
let isWaiting = false;
/** The request by which this tab holds the lock. */
let held: LockOptions | undefined;

/** Holds the lock until the tab is closed, or another one takes it. */
function hold(options: LockOptions): void {
  const speak = () => {
    held = options;
    if (!options.steal) isWaiting = false;
    speaks = true;
    return new Promise<never>(() => {});
  };
  // A tab that comes forward may also take the lock from itself.
  navigator.locks.request(LOCK, options, speak).catch(() => held === options && giveWay());
}

/** Waits until the tab that speaks is closed. */
function giveWay(): void {
  speaks = false;
  if (isWaiting) return;
  isWaiting = true;
  hold({});
}

function comeForward(): void {
  if (speaks) return;
  speaks = true;
  hold({ steal: true });
}

// The desktop application has one main window. Only pages without encryption have no locks.
if (isMainWindow && !desktop() && navigator.locks) {
  giveWay();
  if (document.hasFocus()) comeForward();
  window.addEventListener('focus', comeForward);
}

/** Whether this is the tab that the employee looked at last: it knows which chat is being read. */
export const isSpeaker = (): boolean => speaks;
