import { useCallback, useEffect, useRef, useState } from 'react';
import { type ModuleCache, StaleAnswer } from '../../core/module-cache';
import { networkManager } from '../../core/network';
import { onAttendanceChange } from '../state/summary';

/** How the latest load ended. */
interface Outcome<V> {
  /** The question, by which the outcome of another one is told apart. */
  ask(): Promise<V>;
  value?: V;
  error?: string;
}

/**
 * What `store` holds for `key`. Where it holds nothing, `ask` is asked, which keeps its identity for as long as the
 * question is the same; null asks nothing. What has gone out of date stays on the screen until there is a new answer.
 */
export function useStored<K, V>(store: ModuleCache<K, V>, key: K, ask: (() => Promise<V>) | null) {
  const [latest, setLatest] = useState<Outcome<V>>();
  const loads = useRef(0);

  const load = useCallback(async () => {
    if (!ask) return;
    const number = ++loads.current;
    const end = (error?: string, value?: V) => {
      if (number !== loads.current) return;
      setLatest((was) => ({ ask, error, value: value ?? (was?.ask === ask ? was.value : undefined) }));
    };
    setLatest((was) => (was?.value ? was : undefined));
    try {
      end(undefined, await store.load(key, ask));
    } catch (error) {
      // After a change of workspace the next question is already on its way.
      if (!(error instanceof StaleAnswer)) end((error as Error).message);
    }
  }, [store, key, ask]);

  useEffect(() => {
    load();
    const ends = [onAttendanceChange(load), networkManager.subscribe((isOnline) => isOnline && load())];
    return () => {
      for (const end of ends) end();
    };
  }, [load]);

  const outcome = latest?.ask === ask ? latest : undefined;
  const value = store.get(key) ?? outcome?.value;
  const isMissing = ask !== null && value === undefined;
  return {
    value,
    /** Both are about a missing value only. */
    loading: isMissing && !outcome,
    error: (isMissing && outcome?.error) || null,
    reload: load,
  };
}
