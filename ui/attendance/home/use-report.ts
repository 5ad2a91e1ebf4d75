import { useCallback, useEffect, useState } from 'react';
import { listen } from '../../core/events';

/** Loads one of the shared reports when Home opens and when something may have been missed. */
export function useReport(fetch: () => Promise<unknown>) {
  const [loading, setLoading] = useState(true);
  const reload = useCallback(async () => {
    setLoading(true);
    await fetch();
    setLoading(false);
  }, [fetch]);
  useEffect(() => {
    reload();
    return listen('pusher:resumed', reload);
  }, [reload]);
  return { loading, reload };
}
