/*
 * Tells the assistant about the employee's calendar, the people in the workspace and the company's
 * announcements. Calendar events are loaded for a slightly wider range, narrowed to the asked days
 * in the employee's time, sorted by start and written one to a line. `daysOf` settles which days
 * an event touches, and both the filter and the printed time rely on it, so they agree about
 * events that end at midnight. People are filtered here from the full list, while announcements
 * come as a page from the server.
 */
import { attendanceApi } from '../../../attendance';
import { type CalendarEvent, loadEvents } from '../../../calendar';
import { getCompanyEmployees } from '../../../core/people';
import { CalendarDay, formatTimezoneLabel, getActiveTimezone } from '../../../core/time';
import { getCurrentUserIdentity } from '../../core/scope';
import { jobOf } from '../entities';
import type { ToolExecutor, ToolExecutors } from '../executor';
import { counted, dotted, ids, joined, lines, type Row, row, when } from '../phrases';
import { forModel, reading } from '../request';
import { formatToolClock, formatToolTime } from '../times';
import { firstText, stripHtmlToText } from '../values';

const MOST_EVENTS = 60;
const MOST_PEOPLE = 50;
const MOST_ANNOUNCEMENTS = 10;
const NAMED_PARTICIPANTS = 6;

/** The first and the last day of an event, as the employee's clocks show them. What ends at midnight is not on the next day. */
const daysOf = ({ start, end, zone }: CalendarEvent): [first: CalendarDay, last: CalendarDay] => [
  CalendarDay.at(start, zone),
  CalendarDay.at(Math.max(start, end - 1), zone),
];

/**
 * An event from 22:00 to midnight has the same first and last day, so its end is printed as a
 * clock time alone. One that runs past midnight gets a date on both ends.
 */
function eventTime(event: CalendarEvent): string {
  const [first, last] = daysOf(event);
  const isOneDay = first === last;
  if (event.isAllDay)
    return `${formatToolTime(first)}${isOneDay ? '' : `–${formatToolTime(last)}`} (all day)`;
  const end = isOneDay ? formatToolClock(event.end) : formatToolTime(new Date(event.end).toISOString());
  return `${formatToolTime(new Date(event.start).toISOString())}–${end}`;
}

function eventLine(event: CalendarEvent, me?: number): string {
  const { title, location, participants, host, isOwn, kind, platform = '' } = event;
  const names = participants.map(({ name }) => name).filter(Boolean);
  // With nine names, six are printed and "+3" follows. At six or fewer the number isn't positive
  // and nothing is added.
  const others = names.length - NAMED_PARTICIPANTS;
  // False and empty entries drop out of the join, so an event of kind "other" with no place or
  // participants gets no brackets at all.
  const facts = joined(', ', [
    kind !== 'other' && kind,
    platform.replace('_', ' '),
    location,
    names.length > 0 &&
      `with ${names.slice(0, NAMED_PARTICIPANTS).join(', ')}${others > 0 ? ` +${others}` : ''}`,
    isOwn ? 'you organised it' : when(host?.name, (name) => `organised by ${name}`),
  ]);
  // The employee's own events show no answer: the false here becomes an empty string in `when`.
  const answer = !isOwn && participants.find(({ id }) => id === me)?.answer;
  const rsvp = when(answer, (status) => `  your RSVP: ${status}`);
  return `  - ${eventTime(event)}: "${title || '(untitled)'}"${when(facts, (text) => ` (${text})`)}${rsvp}${ids({ event: event.id, meeting: event.meetingId })}`;
}

/** Whether any of an event is on these days. */
function isBetween(event: CalendarEvent, from: CalendarDay, to: CalendarDay): boolean {
  // Both ends count. An event from the 3rd to the 5th is on the days 5 to 9, since it starts by
  // the 9th and its last day is not before the 5th.
  const [first, last] = daysOf(event);
  return first <= to && last >= from;
}

const getMyCalendar: ToolExecutor = async (input) => {
  // A date that is absent or can't be parsed falls back to today, and the end to seven days after
  // the start. As the last day is included, the default covers eight days.
  const start = CalendarDay.parse(firstText(input.start_date)) ?? CalendarDay.today();
  const end = CalendarDay.parse(firstText(input.end_date)) ?? CalendarDay.addDays(start, 7);
  // The server's days begin at another hour than the employee's.
  const all = await reading(loadEvents(CalendarDay.addDays(start, -1), CalendarDay.addDays(end, 1)));
  // This removes what the widened request brought in beyond the asked days. Events whose start
  // isn't a number go too, as they could be neither placed nor sorted.
  const events = all
    .filter((event) => !Number.isNaN(event.start) && isBetween(event, start, end))
    .sort((a, b) => a.start - b.start)
    .slice(0, MOST_EVENTS);
  if (events.length === 0)
    return { text: `No calendar events between ${start} and ${end}.`, summary: 'No events' };
  const me = getCurrentUserIdentity().employeeId;
  const meetings = events.filter(({ kind }) => kind === 'meeting').length;
  return {
    text: lines(
      `Calendar ${start} to ${end} (times in ${formatTimezoneLabel(getActiveTimezone())}):`,
      ...events.map((event) => eventLine(event, me)),
    ),
    summary: dotted(counted(events.length, 'event'), meetings > 0 && counted(meetings, 'meeting')),
  };
};

const findPeople: ToolExecutor = async ({ query }) => {
  // Without a query there are no words, `every` holds for everybody, and the whole workspace is
  // listed. Otherwise a name must contain each word, in whatever order.
  const words = firstText(query).toLowerCase().split(/\s+/).filter(Boolean);
  const people = (await reading(getCompanyEmployees({ silent: true }))).filter(({ name }) =>
    words.every((word) => name.toLowerCase().includes(word)),
  );
  const summary = counted(people.length, 'person', 'people');
  if (people.length === 0) return { text: `Nobody in this workspace matches "${query ?? ''}".`, summary };
  // With 62 matches 50 are printed and the last line says 12 more. At 50 or fewer that line is
  // false and `lines` drops it.
  const rest = people.length - MOST_PEOPLE;
  return {
    text: lines(
      `${query ? `People matching "${query}"` : 'People in the workspace'} (${people.length}):`,
      ...people
        .slice(0, MOST_PEOPLE)
        .map(
          (person) =>
            `  - ${person.name}${when(jobOf(person), (job) => ` — ${job}`)}${ids({ employee: person.id })}`,
        ),
      rest > 0 && `  (+${rest} more — narrow the search)`,
    ),
    summary,
  };
};

const getAnnouncements: ToolExecutor = async (_, { signal }) => {
  const latest = await reading(attendanceApi.getAnnouncements(1, MOST_ANNOUNCEMENTS, forModel(signal)));
  const all = latest.map(row);
  if (all.length === 0) return { text: 'No company announcements right now.', summary: 'None' };
  // Only an explicit false in either field means unread. An announcement with neither flag is
  // treated as read.
  const isUnread = ({ is_read, read }: Row) => is_read === false || read === false;
  const lineOf = (one: Row) => {
    // `||` moves on from an empty description to the next field. Markup is stripped before the
    // cut, so tags don't use up the 300 characters.
    const said = stripHtmlToText(one.description || one.message || one.content).slice(0, 300);
    const title = stripHtmlToText(one.title) || 'Announcement';
    const at = formatToolTime(firstText(one.created_at), 'utc', false);
    return `  - ${at}: "${title}"${isUnread(one) ? ' (unread)' : ''} — ${said}`;
  };
  // Counted over what was returned, before the lines are limited, so it matches the total next to
  // it in the summary.
  const unread = all.filter(isUnread).length;
  return {
    text: lines('Company announcements (newest first):', ...all.slice(0, MOST_ANNOUNCEMENTS).map(lineOf)),
    summary: dotted(counted(all.length, 'announcement'), unread > 0 && `${unread} unread`),
  };
};

/**
 * The keys are the tool names, spread into `readTools` with the other groups. A key used twice
 * there would replace the earlier tool.
 */
export const companyReadTools = {
  get_my_calendar: getMyCalendar,
  find_people: findPeople,
  get_announcements: getAnnouncements,
} satisfies ToolExecutors;
