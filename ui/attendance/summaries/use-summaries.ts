import { useCached } from '../../core/use-cached';
import { onAttendanceChange } from '../state/summary';
import { fetchSummaries } from '../timesheet/client';
import { summariesStore } from '../timesheet/stores';

/** The daily summaries that the employee has submitted, in the server's order. */
export function useSummaries() {
  const { value, loading, error, reload } = useCached(
    summariesStore,
    'summaries',
    fetchSummaries,
    onAttendanceChange,
  );
  return {
    loading,
    error,
    summaries: value ?? [],
    refetch: reload,
    clearCache: () => summariesStore.clear(),
  };
}
