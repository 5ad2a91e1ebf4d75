import { useAnswer } from '../../core/queries';
import { meetingsApi } from '../data/client';
import { CALENDAR } from '../data/events';
import type { Meeting, MeetingPayload } from '../data/records';
import { meetingStart } from './meeting';

async function loadMeetings(): Promise<Meeting[]> {
  const meetings = (await meetingsApi.getMeetings()).data?.data ?? [];
  return meetings.sort((a, b) => meetingStart(a) - meetingStart(b) || 0);
}

export const useMeetings = () =>
  useAnswer({ queryKey: [CALENDAR, 'meetings'], queryFn: loadMeetings, staleTime: 5 * 60_000 });

/** Whether the server has such a meeting, asked where the answer to its creation was lost. */
export const isPlanned = async ({ title, scheduled_at = '' }: Partial<MeetingPayload>): Promise<boolean> =>
  (await loadMeetings()).some(
    (meeting) => meeting.title === title && meetingStart(meeting) === Date.parse(scheduled_at),
  );
