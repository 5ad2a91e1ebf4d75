import { useCallback, useEffect, useRef, useState } from 'react';
import { listen } from './events';
import type { ModuleCache } from './module-cache';
import { networkManager } from './network';
import { apiErrorText } from './request';
import { StaleAnswer } from './workspace';

/** How the latest load ended. */
interface Outcome<V> {
  /** The question, by which the outcome of another one is told apart. */
  ask(): Promise<V>;
  value?: V;
  error?: string;
}

const neverChanges = () => () => {};

/**
 * What `cache` knows for `key`, at once and however old, while `ask` brings what is missing or out of date. `ask` keeps
 * its identity for as long as the question is the same; null asks nothing. `onChange` calls back when somebody has
 * outdated the cache and the screen should follow.
 */
export function useCached<K, V>(
  cache: ModuleCache<K, V>,
  key: K,
  ask: (() => Promise<V>) | null,
  onChange: (changed: () => void) => () => void = neverChanges,
) {
  const [latest, setLatest] = useState<Outcome<V>>();
  const loads = useRef(0);

  const load = useCallback(async () => {
    if (!ask) return;
    const number = ++loads.current;
    const end = (outcome: Partial<Outcome<V>>) => {
      if (number === loads.current) setLatest({ ask, ...outcome });
    };
    setLatest((was) => (was?.error === undefined ? was : undefined));
    try {
      end({ value: await cache.load(key, ask) });
    } catch (error) {
      // After a change of workspace the next question is already on its way.
      if (!(error instanceof StaleAnswer)) end({ error: apiErrorText(error) });
    }
  }, [cache, key, ask]);

  const reload = useCallback(() => {
    cache.outdate(key);
    return load();
  }, [cache, key, load]);

  useEffect(() => {
    load();
    const ends = [
      onChange(load),
      networkManager.subscribe((isOnline) => isOnline && load()),
      listen('pusher:resumed', reload),
    ];
    return () => {
      for (const end of ends) end();
    };
  }, [load, reload, onChange]);

  const outcome = latest?.ask === ask ? latest : undefined;
  const value = outcome?.value ?? cache.last(key);
  const isMissing = ask !== null && value === undefined;
  return {
    value,
    /** Both are about a missing value only. */
    loading: isMissing && !outcome,
    error: (isMissing && outcome?.error) || null,
    reload,
  };
}
