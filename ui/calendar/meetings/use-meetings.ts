import { outdate, useAnswer } from '../../core/queries';
import { meetingsApi } from '../data/client';
import { CALENDAR } from '../data/events';
import { meetingStart } from './meeting';

export const useMeetings = () =>
  useAnswer({
    queryKey: [CALENDAR, 'meetings'],
    queryFn: async () => {
      const meetings = (await meetingsApi.getMeetings()).data?.data ?? [];
      return meetings.sort((a, b) => meetingStart(a) - meetingStart(b) || 0);
    },
    staleTime: 5 * 60_000,
  });

/** Whatever shows events or meetings requests them again. */
export const meetingsChanged = (): void => outdate(CALENDAR);
