/*
 * Holds the checks for attendance, chat messages, meetings and reminders that preflightAction runs
 * before the employee is asked. A check answers with a sentence for the model, which holds the
 * action back, or with undefined, which lets it go on. Attendance actions go through ofAttendance
 * and invitations through ofInvitation, which load the state and hand it to a small rule; the
 * others load what they need themselves. What a check cannot load or read speaks for the action,
 * because the caller turns a rejection into undefined.
 */
import type { CalendarEvent } from '../../../../calendar';
import { CalendarDay } from '../../../../core/time';
import { attendanceStatus } from '../../attendance-status';
import type { ActionTool } from '../../catalogue';
import { fetchConversationMessages } from '../../messages';
import { type Row, when } from '../../phrases';
import { formatShiftClock, formatToolClock, parseDisplayDateTime, toolTimeMs } from '../../times';
import { isEmpty, isId, textOf } from '../arguments';
import { normalizeForCompare } from '../records';
import { type Check, isRecent } from './check';

const MINUTE = 60_000;
const RECENT_MESSAGES = 20;
/**
 * An event further ahead than this is not found by ofInvitation, and its answer or cancellation
 * then goes on unchecked.
 */
const INVITATION_DAYS = 60;

/**
 * The rule may return false for "nothing against it"; the wrapper turns that into undefined, as
 * Check demands.
 */
const ofAttendance =
  (check: (status: string, since: string) => string | false): Check =>
  async (_, { look }) => {
    const day = await look.today();
    // A summary without this field says nothing about the day, so no status is derived from it.
    if (day.is_checkedout === undefined) return undefined;
    const status = attendanceStatus(day);
    const since = when(day.check_in, (time) => `, since ${formatShiftClock(time)}`);
    return check(status === 'Not checked in' ? 'not checked in' : status, since) || undefined;
  };

const isAtWork = (status: string): boolean => status === 'Working' || status === 'On Break';

const checkIn = ofAttendance((status, since) => {
  // A break counts as checked in, so both states refuse a second check-in. "not checked in" falls
  // through to false and goes on.
  if (isAtWork(status))
    return `The user is already checked in (status: ${status}${since}). Tell them; don't check in again.`;
  return (
    status === 'Checked out' &&
    "The user already checked out today. Tell them; checking in again isn't possible from here."
  );
});

const newMessage: Check = async ({ channel_id, person_id, message }, { signal, me }) => {
  // A usable channel id wins over a person id where both are given.
  const chat = isId(channel_id) ? { channelId: Number(channel_id) } : { personId: Number(person_id) };
  const written = normalizeForCompare(message);
  const messages = await fetchConversationMessages(chat, RECENT_MESSAGES, signal);
  // Without a known own id, the same text from anyone counts. At 14:00 a message of 13:55 is
  // 300,000 ms old and a repeat; one of 13:45 is 900,000 ms old and may be sent again.
  const isRepeated = messages.some(
    ({ senderId, text, at }) =>
      (me === undefined || senderId === me) &&
      normalizeForCompare(text) === written &&
      isRecent(toolTimeMs(at)),
  );
  return isRepeated
    ? 'The user already sent this exact message there in the last 10 minutes. Tell them instead of sending it again.'
    : undefined;
};

/** Nobody can decide on a message that the card cannot show. */
const namedMessage: Check = async ({ message_preview }) =>
  isEmpty(message_preview)
    ? "That message isn't in the user's chats, or it couldn't be loaded. Offer to look for it: read_chat and search_chat give the ids of messages."
    : undefined;

const newMeeting: Check = async ({ date_time, duration_minutes, confirm_clash }, { look }) => {
  const start = Date.parse(parseDisplayDateTime(textOf(date_time)) ?? '');
  // A time that cannot be read is NaN and is let through here, since neither the past nor a clash
  // can be judged.
  if (Number.isNaN(start)) return undefined;
  // One minute of grace: at 14:00:00 a start at 13:59:00 still passes. This stands before
  // confirm_clash, which therefore never opens the past.
  if (start < Date.now() - MINUTE)
    return `That time (${date_time}) is in the past. Ask the user for a new time.`;
  if (confirm_clash === true) return undefined;
  const end = start + Number(duration_minutes) * MINUTE;
  // The server's days begin at another hour than the employee's.
  const day = CalendarDay.at(start);
  // Of these three days, an event clashes if it starts before the new end and ends after the new
  // start. A meeting at 8:30 PM clashes with one from 8 to 9 PM; a meeting at 9 PM does not.
  const events = await look.events(CalendarDay.addDays(day, -1), CalendarDay.addDays(day, 1));
  const clash = events.find((event) => !event.isAllDay && event.start < end && event.end > start);
  if (clash)
    return `That clashes with "${clash.title}" at ${formatToolClock(clash.start)}. Ask the user whether to pick another time or book it anyway — if they say book it anyway, call create_meeting again with confirm_clash true.`;
};

/** A check of the event that is answered or cancelled. */
const ofInvitation =
  (check: (event: CalendarEvent, args: Row, me: number) => string | false | undefined): Check =>
  async (args, { look, me }) => {
    if (me === undefined) return undefined;
    const today = CalendarDay.today('UTC');
    const events = await look.events(
      CalendarDay.addDays(today, -1),
      CalendarDay.addDays(today, INVITATION_DAYS),
    );
    // The meeting id decides where it is usable; the event id is only the fallback, as the two
    // number different things.
    const event = events.find(({ id, meetingId }) =>
      isId(args.meeting_id) ? meetingId === Number(args.meeting_id) : id === Number(args.event_id),
    );
    return (event && check(event, args, me)) || undefined;
  };

export const dayChecks: Partial<Record<ActionTool, Check[]>> = {
  check_in: [checkIn],
  start_break: [
    ofAttendance(
      (status) =>
        status !== 'Working' &&
        `A break can only start while working; current status is "${status}". Tell the user.`,
    ),
  ],
  end_break: [
    ofAttendance(
      (status) => status !== 'On Break' && `The user isn't on a break (status: "${status}"). Tell them.`,
    ),
  ],
  check_out: [
    ofAttendance(
      (status) =>
        !isAtWork(status) &&
        `The user isn't checked in (status: "${status}"), so there's nothing to check out of. Tell them.`,
    ),
  ],
  send_chat_message: [newMessage],
  pin_chat_message: [namedMessage],
  reply_in_thread: [namedMessage],
  forward_message: [namedMessage],
  create_meeting: [newMeeting],
  cancel_reminder: [
    async ({ text }) =>
      isEmpty(text) ? "That reminder doesn't exist or already went off. Tell the user." : undefined,
  ],
  rsvp_meeting: [
    ofInvitation(({ title, isOwn, participants }, { status }, me) => {
      // Goes before the look at the participants, since an organiser has nothing to answer,
      // whether listed or not.
      if (isOwn) return `The user organised "${title}", so there's nothing to RSVP. Tell them.`;
      const own = participants.find(({ id }) => id === me);
      // Only the same answer again is held back; changing from one answer to another goes on.
      return own?.answer === status && `The user has already answered "${status}" to "${title}". Tell them.`;
    }),
  ],
  cancel_meeting: [
    ofInvitation(
      ({ title, isOwn, host }) =>
        !isOwn &&
        host !== undefined &&
        `Only the organiser (${host.name || 'someone else'}) can cancel "${title}". The user can decline it instead — offer that.`,
    ),
  ],
};
