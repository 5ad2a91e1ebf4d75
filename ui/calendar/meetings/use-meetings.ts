import { queryClient, useAnswer } from '../../core/data/queries';
import { meetingsApi } from '../data/client';
import { CALENDAR } from '../data/events';
import { isMeetingOf } from '../data/new-meeting';
import type { Meeting, MeetingPayload } from '../data/records';

const MEETINGS = [CALENDAR, 'meetings'];

export const useMeetings = () =>
  useAnswer({
    queryKey: MEETINGS,
    queryFn: async () => (await meetingsApi.getMeetings()).sort((a, b) => a.start - b.start || 0),
    staleTime: 5 * 60_000,
  });

/** Whether a meeting that was sent, and not answered, has turned up among the others. */
export const isMeetingMade = (sent: Partial<MeetingPayload>): boolean =>
  queryClient.getQueryData<Meeting[]>(MEETINGS)?.some(isMeetingOf(sent)) ?? false;
