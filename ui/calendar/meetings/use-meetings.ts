import { useAnswer } from '../../core/data/queries';
import { meetingsApi } from '../data/client';
import { CALENDAR } from '../data/events';

export const useMeetings = () =>
  useAnswer({
    queryKey: [CALENDAR, 'meetings'],
    queryFn: async () => (await meetingsApi.getMeetings()).sort((a, b) => a.start - b.start || 0),
    staleTime: 5 * 60_000,
  });
