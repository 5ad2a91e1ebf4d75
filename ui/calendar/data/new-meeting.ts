import { creatingOnce } from '../../core/request';
import { parseZonedWallTime } from '../../core/time';
import { meetingsApi } from './client';
import type { Meeting, MeetingPayload } from './records';

export function isMeetingOf({ title, scheduled_at, timezone }: Partial<MeetingPayload>) {
  const start = parseZonedWallTime(scheduled_at, timezone)?.getTime();
  return (one: Meeting): boolean => one.title === title && one.start === start;
}

/**
 * For each form in which one is written. `before` is what a former page has sent of it. What is sent after it was made
 * changes it.
 */
export function newMeeting(before?: Partial<MeetingPayload>) {
  let made: Meeting | undefined;
  async function change(meeting: Meeting, payload: Partial<MeetingPayload>): Promise<Meeting> {
    await meetingsApi.updateMeeting(meeting.id, payload);
    return meeting;
  }
  const create = creatingOnce<Partial<MeetingPayload>, Meeting>(
    {
      create: meetingsApi.createMeeting,
      find: async (sent) => (await meetingsApi.getMeetings()).find(isMeetingOf(sent)),
      change,
    },
    before,
  );
  return async (payload: Partial<MeetingPayload>): Promise<Meeting> => {
    made = await (made?.id ? change(made, payload) : create(payload));
    return made;
  };
}
