import { useMemo } from 'react';
import { useAuthContext } from '../../core/session';
import { fetchSummaries } from '../timesheet/client';
import { summariesStore } from '../timesheet/stores';
import { useStored } from '../timesheet/use-stored';

/** The daily summaries that the employee has submitted, in the server's order. */
export function useSummaries() {
  const { token } = useAuthContext();
  const ask = useMemo(() => () => fetchSummaries(token), [token]);
  const { value, loading, error, reload } = useStored(summariesStore, 'summaries', ask);
  return {
    loading,
    error,
    summaries: value ?? [],
    refetch() {
      summariesStore.clear();
      return reload();
    },
    clearCache: () => summariesStore.clear(),
  };
}
