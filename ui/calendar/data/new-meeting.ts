import { creatingOnce } from '../../core/request';
import { parseZonedWallTime } from '../../core/time';
import { meetingsApi } from './client';
import type { Meeting, MeetingPayload } from './records';

/** For each form in which one is written. `before` is what a former page has sent of it. */
export const newMeeting = (before?: Partial<MeetingPayload>) =>
  creatingOnce<Partial<MeetingPayload>, Meeting>(
    {
      create: meetingsApi.createMeeting,
      async find({ title, scheduled_at, timezone }) {
        const start = parseZonedWallTime(scheduled_at, timezone)?.getTime();
        return (await meetingsApi.getMeetings()).find((one) => one.title === title && one.start === start);
      },
      async change(meeting, payload) {
        await meetingsApi.updateMeeting(meeting.id, payload);
        return meeting;
      },
    },
    before,
  );
