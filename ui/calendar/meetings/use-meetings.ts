import { useAnswer } from '../../core/data/queries';
import { creatingOnce } from '../../core/request';
import { meetingsApi } from '../data/client';
import { CALENDAR } from '../data/events';
import type { Meeting, MeetingPayload } from '../data/records';

const loadMeetings = async (): Promise<Meeting[]> =>
  (await meetingsApi.getMeetings()).sort((a, b) => a.start - b.start || 0);

export const useMeetings = () =>
  useAnswer({ queryKey: [CALENDAR, 'meetings'], queryFn: loadMeetings, staleTime: 5 * 60_000 });

export const newMeeting = () =>
  creatingOnce<Partial<MeetingPayload>, number>({
    create: meetingsApi.createMeeting,
    find: async ({ title, scheduled_at = '' }) =>
      (await loadMeetings()).find(
        (meeting) => meeting.title === title && meeting.start === Date.parse(scheduled_at),
      )?.id,
    async change(id, payload) {
      await meetingsApi.updateMeeting(id, payload);
      return id;
    },
  });
