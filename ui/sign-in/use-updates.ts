/*
 * Holds the state of an update in a reducer that gets the time along with each step and so need
 * not read the clock itself. Reports of the updater and the outcomes of calls to the desktop
 * process both arrive as steps, and the `readyAt` that results sets a timer for one more step.
 */
import { useEffect, useReducer } from 'react';
import { desktop } from '../core/desktop';
import { onUpdateReport } from '../core/updates/events';
import { mustSucceed } from './remembered';
import { noUpdates, reduceUpdates, type UpdateStep, type Updates } from './updates';

const reduce = (updates: Updates, [step, now]: [UpdateStep, number]) => reduceUpdates(updates, step, now);

/** What the updater of the desktop process does while the sign-in screen shows. In a browser nothing ever happens. */
export function useUpdates() {
  const [updates, dispatch] = useReducer(reduce, undefined, () => noUpdates(Date.now()));
  const { readyAt } = updates;

  useEffect(() => {
    const take = (step: UpdateStep) => dispatch([step, Date.now()]);
    return onUpdateReport((report) => {
      take(report);
      // A finished download is installed without asking; should that fail, the reason comes back
      // as a step.
      if (report.type !== 'update-downloaded') return;
      mustSucceed(desktop()?.app.installUpdate()).catch((error: Error) =>
        take({ type: 'not-installed', error: error.message }),
      );
    });
  }, []);

  useEffect(() => {
    if (readyAt === undefined) return;
    // A `readyAt` that has already passed gives a negative delay, which fires as soon as possible.
    const timer = setTimeout(
      () => dispatch([{ type: 'held-long-enough' }, Date.now()]),
      readyAt - Date.now(),
    );
    return () => clearTimeout(timer);
  }, [readyAt]);

  async function download(): Promise<void> {
    dispatch([{ type: 'accepted' }, Date.now()]);
    try {
      await mustSucceed(desktop()?.app.downloadUpdate());
    } catch (error) {
      console.error('The update could not be downloaded:', error);
      dispatch([{ type: 'refused' }, Date.now()]);
    }
  }

  const postpone = () => dispatch([{ type: 'postponed' }, Date.now()]);

  return { updates, download, postpone };
}
