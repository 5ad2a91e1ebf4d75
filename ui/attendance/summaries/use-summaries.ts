import { useAnswer } from '../../core/data/queries';
import { SUMMARIES } from '../state/reports';
import { fetchSummaries } from '../timesheet/client';

/** The daily summaries that the employee has submitted, in the server's order. */
export const useSummaries = () => useAnswer({ queryKey: [SUMMARIES], queryFn: fetchSummaries });
