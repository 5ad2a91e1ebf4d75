import { listen, type WindowEvents } from '../events';

/**
 * Has whoever shows what is kept on the device look again: another window may have changed it, or this one, which says so by an
 * event.
 */
export const followKept =
  (event?: keyof WindowEvents) =>
  (changed: () => void): (() => void) => {
    const end = event && listen(event, changed);
    window.addEventListener('storage', changed);
    return () => {
      end?.();
      window.removeEventListener('storage', changed);
    };
  };
