import { listen, type WindowEvents } from '../events';

/**
 * Has whoever shows what is kept on the device look again: another window may have changed it, or this one, which says so by an
 * event. `part` is what the names have in common: other windows tell of every letter that is written there.
 */
export const followKept =
  (event?: keyof WindowEvents, part = '') =>
  (changed: () => void): (() => void) => {
    const end = event && listen(event, changed);
    const hear = ({ key }: StorageEvent) => (key ?? part).includes(part) && changed();
    window.addEventListener('storage', hear);
    return () => {
      end?.();
      window.removeEventListener('storage', hear);
    };
  };
