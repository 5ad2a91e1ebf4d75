import { creatingOnce } from '../../core/request';
import { parseZonedWallTime } from '../../core/time';
import { meetingsApi } from './client';
import type { Meeting, MeetingPayload } from './records';

export function isMeetingOf({ title, scheduled_at, timezone }: Partial<MeetingPayload>) {
  const start = parseZonedWallTime(scheduled_at, timezone)?.getTime();
  return (one: Meeting): boolean => one.title === title && one.start === start;
}

/** For each form in which one is written. `before` is what a former page has sent of it. */
export const newMeeting = (before?: Partial<MeetingPayload>) =>
  creatingOnce<Partial<MeetingPayload>, Meeting>(
    {
      create: meetingsApi.createMeeting,
      find: async (sent) => (await meetingsApi.getMeetings()).find(isMeetingOf(sent)),
      async change(meeting, payload) {
        await meetingsApi.updateMeeting(meeting.id, payload);
        return meeting;
      },
    },
    before,
  );
