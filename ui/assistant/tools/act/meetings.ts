import { invalidateCalendar } from '../../../calendar';
import { getActiveTimezone } from '../../../core/time';
import type { ToolExecutor, ToolExecutors } from '../executor';
import { joined, row, when } from '../phrases';
import { apiPath, assistantApiRequest } from '../request';
import { formatToolTime, parseDisplayDateTime, shiftTimeZone, toShiftWallTime } from '../times';
import { firstArray, firstNumber, firstText } from '../values';

const ANSWERS: Record<string, string> = {
  accepted: 'Accepted',
  declined: 'Declined',
  tentative: 'Marked as maybe',
};

async function cancel(id: number | string, signal?: AbortSignal): Promise<void> {
  await assistantApiRequest('DELETE', apiPath`/employee/meetings/${id}`, undefined, signal);
  invalidateCalendar();
}

const createMeeting: ToolExecutor = async (input, { signal }) => {
  const { title, date_time, duration_minutes, participant_ids, description, platform } = input;
  const start = parseDisplayDateTime(String(date_time));
  if (!start) throw new Error(`Invalid meeting time "${date_time}".`);
  const duration = firstNumber(duration_minutes) || 30;
  const reply = await assistantApiRequest(
    'POST',
    '/employee/meetings',
    {
      title,
      description,
      scheduled_at: toShiftWallTime(String(date_time)),
      duration,
      participant_ids: firstArray(participant_ids),
      timezone: shiftTimeZone() ?? getActiveTimezone(),
      platform: platform || 'google_meet',
    },
    signal,
  );
  invalidateCalendar();
  const { requires_auth, auth_url } = row(reply);
  if (requires_auth && auth_url)
    throw new Error('The meeting was not scheduled: the user has to connect the service first, in Settings.');
  const data = row(row(reply).data);
  const meeting = row(data.meeting);
  const id = firstNumber(data.id, meeting.id);
  const link = firstText(data.join_url, meeting.join_url);
  const at = formatToolTime(start);
  return {
    text: joined(' ', [
      `Scheduled "${title}" for ${at} (${duration} min).`,
      when(link, (url) => `Join link: ${url}`),
    ]),
    summary: `Scheduled · ${at}`,
    undo:
      id === undefined
        ? undefined
        : {
            label: 'Cancel it',
            async run() {
              await cancel(id);
              return 'Meeting cancelled.';
            },
          },
  };
};

const rsvpMeeting: ToolExecutor = async ({ meeting_id, event_id, status }, { signal }) => {
  if (!meeting_id && !event_id) throw new Error('Give a meeting_id or event_id from get_my_calendar.');
  const path = meeting_id
    ? apiPath`/employee/meetings/${String(meeting_id)}/rsvp`
    : apiPath`/employee/calendar/events/${String(event_id)}/rsvp`;
  await assistantApiRequest('POST', path, { status }, signal);
  invalidateCalendar();
  const word = ANSWERS[String(status)] ?? String(status);
  return { text: `${word}.`, summary: word };
};

export const meetingActionTools = {
  create_meeting: createMeeting,
  rsvp_meeting: rsvpMeeting,
  async cancel_meeting({ meeting_id }, { signal }) {
    await cancel(String(meeting_id), signal);
    return { text: 'Meeting cancelled. Attendees are notified by Rivive.', summary: 'Cancelled' };
  },
} satisfies ToolExecutors;
