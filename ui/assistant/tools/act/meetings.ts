/*
 * Schedules, answers and cancels meetings for the assistant. Input is checked and times are
 * converted first, then the request goes out, and the calendar is invalidated whether it succeeded
 * or failed. Scheduling also offers an undo, which shares `cancel` with the tool for cancelling.
 */
import {
  calendarApi,
  invalidateCalendar,
  joinAddress,
  meetingsApi,
  newMeeting,
  type Rsvp,
  refusalOf,
} from '../../../calendar';
import { getActiveTimezone } from '../../../core/time';
import type { ToolExecutor, ToolExecutors } from '../executor';
import { joined, when } from '../phrases';
import { changing, changingOnce } from '../request';
import { formatToolTime, parseDisplayDateTime, shiftTimeZone, toShiftWallTime } from '../times';
import { firstArray, firstNumber, firstText } from '../values';

const NOT_CONNECTED =
  'The meeting was not scheduled: the user has to connect the service first, in Settings.';

const ANSWERS: Record<Rsvp, string> = {
  accepted: 'Accepted',
  declined: 'Declined',
  tentative: 'Marked as maybe',
};

/**
 * `finally` passes a failure on after invalidating, so callers still see the error.
 */
const cancel = (id: number): Promise<unknown> =>
  changing(meetingsApi.cancelMeeting(id)).finally(invalidateCalendar);

const createMeeting: ToolExecutor = async (input) => {
  const [title, date_time] = [String(input.title), String(input.date_time)];
  const start = parseDisplayDateTime(date_time);
  // An unreadable time stops here, before any request.
  if (!start) throw new Error(`Invalid meeting time "${date_time}".`);
  // `||` rather than `??`: a duration of 0 becomes 30 minutes too.
  const duration = firstNumber(input.duration_minutes) || 30;
  // Empty texts become undefined, except for the platform, which falls back to Google Meet. The
  // active time zone is used only where the shift has none.
  const fields = {
    title,
    description: firstText(input.description) || undefined,
    scheduled_at: toShiftWallTime(date_time),
    duration,
    participant_ids: firstArray<number>(input.participant_ids),
    timezone: shiftTimeZone() ?? getActiveTimezone(),
    platform: firstText(input.platform) || 'google_meet',
  };
  // The key uses the parsed start, not the text the model wrote for it.
  const meeting = await changingOnce(`meeting ${title} ${start}`, newMeeting, fields)
    .catch((error) => {
      const { requires_auth, auth_url } = refusalOf(error);
      // Only a refusal with both the flag and an address is reworded, since the user can act on
      // that one. Other errors go on unchanged.
      throw requires_auth && auth_url ? new Error(NOT_CONNECTED) : error;
    })
    // Also after a failure: the answer alone may have been lost.
    .finally(invalidateCalendar);
  const at = formatToolTime(start);
  return {
    text: joined(' ', [
      `Scheduled "${title}" for ${at} (${duration} min).`,
      when(joinAddress(meeting), (url) => `Join link: ${url}`),
    ]),
    summary: `Scheduled · ${at}`,
    undo: meeting.id
      ? {
          label: 'Cancel it',
          // Offered only when the answer carried an id, as there is nothing to cancel by
          // otherwise.
          async run() {
            await cancel(meeting.id);
            return 'Meeting cancelled.';
          },
        }
      : undefined,
  };
};

const rsvpMeeting: ToolExecutor = async ({ meeting_id, event_id, status }) => {
  if (!meeting_id && !event_id) throw new Error('Give a meeting_id or event_id from get_my_calendar.');
  const answer = status as Rsvp;
  // Where both ids are given, the meeting is answered and the event is left alone.
  const sent = meeting_id
    ? meetingsApi.rsvpMeeting(Number(meeting_id), answer)
    : calendarApi.rsvpEvent(Number(event_id), answer);
  await changing(sent).finally(invalidateCalendar);
  // Looked up after the request, so the word is reported only for an answer that was accepted.
  const word = ANSWERS[answer];
  return { text: `${word}.`, summary: word };
};

export const meetingActionTools = {
  create_meeting: createMeeting,
  rsvp_meeting: rsvpMeeting,
  async cancel_meeting({ meeting_id }) {
    await cancel(Number(meeting_id));
    return { text: 'Meeting cancelled. Attendees are notified by Rivive.', summary: 'Cancelled' };
  },
} satisfies ToolExecutors;
