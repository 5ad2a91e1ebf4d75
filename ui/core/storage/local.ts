import type { StorageBridge } from '../../../bridge';
import { isOwnWork, LAST_CHAT, OPEN_CHAT, REPLACEABLE, SECRETS } from './keys';

declare global {
  interface Window {
    /** Of the desktop application alone. */
    riviveStorage?: StorageBridge;
  }
}

/** Has the disk know at once of what an employee has written, and in which chat they write. */
function note(key: string): void {
  if ((isOwnWork(key) || key === LAST_CHAT || key.startsWith(OPEN_CHAT)) && globalThis.indexedDB)
    import('./written-on-disk').then(
      (disk) => disk.noteWritten(key),
      () => {},
    );
}

/** Local storage that never throws: it may be full, refused or hold what another version wrote. */
export const local = {
  get(key: string): string | null {
    try {
      const kept = localStorage.getItem(key);
      const bridge = kept && SECRETS.includes(key) && window.riviveStorage;
      return bridge ? bridge.unseal(kept) : kept;
    } catch {
      return null;
    }
  },

  /** Returns whether the value was kept. */
  set(key: string, value: string): boolean {
    // A browser goes on having on the disk, for as long as it likes, what was removed here.
    const kept = (SECRETS.includes(key) && window.riviveStorage?.seal(value)) || value;
    for (const spare of REPLACEABLE.includes(key) ? [''] : [...REPLACEABLE, '']) {
      try {
        localStorage.setItem(key, kept);
        note(key);
        return true;
      } catch (error) {
        if (spare) local.remove(spare);
        else console.warn(`[Storage] ${key} could not be kept:`, error);
      }
    }
    return false;
  },

  remove(key: string): void {
    try {
      localStorage.removeItem(key);
      note(key);
    } catch {
      // Nothing was readable, so nothing is left.
    }
  },

  /** Removes whatever has such a name. */
  removeAll(isMeant: (key: string) => boolean): void {
    for (const key of Object.keys(localStorage)) if (isMeant(key)) local.remove(key);
  },

  /** The parsed value, or nothing when it is absent or not JSON. */
  getJson<T>(key: string): T | undefined {
    const text = local.get(key);
    if (text === null) return undefined;
    try {
      return JSON.parse(text) as T;
    } catch {
      return undefined;
    }
  },

  setJson(key: string, value: unknown): boolean {
    return local.set(key, JSON.stringify(value));
  },
};
