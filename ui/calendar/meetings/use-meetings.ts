import { useAnswer } from '../../core/data/queries';
import { creatingOnce } from '../../core/request';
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

export const newMeeting = () =>
  creatingOnce<Partial<MeetingPayload>, number>({
    create: async (payload) => (await meetingsApi.createMeeting(payload)).data?.id ?? 0,
    find: async ({ title, scheduled_at = '' }) =>
      (await loadMeetings()).find(
        (meeting) => meeting.title === title && meetingStart(meeting) === Date.parse(scheduled_at),
      )?.id,
    async change(id, payload) {
      await meetingsApi.updateMeeting(id, payload);
      return id;
    },
  });
