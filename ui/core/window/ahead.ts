import { whenAtRest } from './at-rest';
import { isMainWindow } from './kind';

type Load = () => Promise<unknown>;

const waiting = new Set<Load>();

async function loadAll(): Promise<void> {
  for (const load of waiting) {
    await new Promise((idle) => requestIdleCallback(idle));
    // What does not come now is loaded when it is opened.
    await load().catch(() => {});
  }
  waiting.clear();
}

/**
 * Loads code before the first press that needs it. Nobody notices: it begins once the page is at rest, in the main window
 * only, and one piece follows the other while nothing else is to be done.
 */
export function loadAhead(...loads: Load[]): void {
  // A development server would make thousands of files for them.
  if (!isMainWindow || import.meta.env.DEV) return;
  if (waiting.size === 0) whenAtRest(() => void loadAll());
  for (const load of loads) waiting.add(load);
}
