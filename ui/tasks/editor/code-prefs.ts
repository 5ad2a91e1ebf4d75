import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { local } from '../../core/storage/local';

/** How every block of code is shown. */
interface CodeBlockPrefs {
  /** Whether long lines go on below instead of scrolling. */
  wrap: boolean;
  lineNumbers: boolean;
}

const KEY = 'rivive.code.prefs';

const store = createStore<CodeBlockPrefs>(() => ({
  wrap: false,
  lineNumbers: true,
  ...local.getJson<Partial<CodeBlockPrefs>>(KEY),
}));

export const useCodeBlockPrefs = (): CodeBlockPrefs => useStore(store);

export function setCodeBlockPrefs(patch: Partial<CodeBlockPrefs>): void {
  const prefs = { ...store.getState(), ...patch };
  local.setJson(KEY, prefs);
  store.setState(prefs);
}
