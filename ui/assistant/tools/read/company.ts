import { CalendarDay, formatTimezoneLabel, getActiveTimezone } from '../../../core/time';
import { getCurrentUserIdentity } from '../../core/scope';
import type { ToolExecutor, ToolExecutors } from '../executor';
import { counted, dotted, ids, joined, lines, type Row, row, when } from '../phrases';
import { apiPath, assistantGet } from '../request';
import { formatToolEndClock, formatToolTime, toolTimeMs } from '../times';
import { firstArray, firstNumber, firstText, stripHtmlToText } from '../values';

const MOST_EVENTS = 60;
const MOST_PEOPLE = 50;
const MOST_ANNOUNCEMENTS = 10;
const NAMED_PARTICIPANTS = 6;

function eventLine(event: Row, me?: number): string {
  const { start_time, end_time, all_day, meeting, organizer, event_type, location } = event;
  const start = firstText(start_time);
  const time = all_day
    ? `${formatToolTime(start.slice(0, 10), 'utc', false)} (all day)`
    : `${formatToolTime(start)}–${formatToolEndClock(firstText(end_time))}`;
  const participants = firstArray<Row>(event.participants);
  const names = participants.map(({ name }) => firstText(name)).filter(Boolean);
  const others = names.length - NAMED_PARTICIPANTS;
  const by = row(organizer);
  const facts = joined(', ', [
    event.is_meeting ? 'meeting' : event_type,
    firstText(row(meeting).platform).replace('_', ' '),
    location,
    names.length > 0 &&
      `with ${names.slice(0, NAMED_PARTICIPANTS).join(', ')}${others > 0 ? ` +${others}` : ''}`,
    by.is_self ? 'you organised it' : when(by.name, (name) => `organised by ${name}`),
  ]);
  const own = participants.find(({ id, employee_id }) => Number(employee_id ?? id) === me);
  const rsvp = by.is_self ? '' : when(own?.status, (status) => `  your RSVP: ${status}`);
  const title = firstText(event.title) || '(untitled)';
  return `  - ${time}: "${title}"${when(facts, (text) => ` (${text})`)}${rsvp}${ids({ event: event.id, meeting: row(meeting).id })}`;
}

/** Whether any of an event is on these days, as the employee's clocks show them. */
function isBetween({ start_time, end_time, all_day }: Row, start: CalendarDay, end: CalendarDay): boolean {
  const [from, to] = [toolTimeMs(firstText(start_time)), toolTimeMs(firstText(end_time))];
  const zone = all_day ? 'UTC' : getActiveTimezone();
  // What ends at midnight is not on the next day.
  const last = to > from ? to - 1 : from;
  return CalendarDay.at(from, zone) <= end && CalendarDay.at(last, zone) >= start;
}

const getMyCalendar: ToolExecutor = async (input, { signal }) => {
  const start = CalendarDay.parse(firstText(input.start_date)) ?? CalendarDay.today();
  const end = CalendarDay.parse(firstText(input.end_date)) ?? CalendarDay.addDays(start, 7);
  // The server's days begin at another hour than the employee's.
  const [from, to] = [CalendarDay.addDays(start, -1), CalendarDay.addDays(end, 1)];
  const reply = await assistantGet(
    apiPath`/employee/calendar/events?start_date=${from}&end_date=${to}`,
    signal,
  );
  const events = firstArray<Row>(row(reply).data, reply)
    .filter((event) => !Number.isNaN(toolTimeMs(firstText(event.start_time))))
    .filter((event) => isBetween(event, start, end))
    .sort((a, b) => toolTimeMs(firstText(a.start_time)) - toolTimeMs(firstText(b.start_time)))
    .slice(0, MOST_EVENTS);
  if (events.length === 0)
    return { text: `No calendar events between ${start} and ${end}.`, summary: 'No events' };
  const me = getCurrentUserIdentity().employeeId;
  const meetings = events.filter(({ is_meeting }) => is_meeting).length;
  return {
    text: lines(
      `Calendar ${start} to ${end} (times in ${formatTimezoneLabel(getActiveTimezone())}):`,
      ...events.map((event) => eventLine(event, me)),
    ),
    summary: dotted(counted(events.length, 'event'), meetings > 0 && counted(meetings, 'meeting')),
  };
};

const findPeople: ToolExecutor = async ({ query }, { signal }) => {
  const reply = await assistantGet('/employee/company-employees', signal);
  const { data } = row(reply);
  const words = firstText(query).toLowerCase().split(/\s+/).filter(Boolean);
  const people = firstArray<Row>(data, row(data).data, reply)
    .map((person) => ({
      id: firstNumber(person.id, person.employee_id),
      name: firstText(person.name, person.full_name),
      title: firstText(person.designation, person.job_title, person.role),
    }))
    .filter(({ id, name }) => id !== undefined && name)
    .filter(({ name }) => words.every((word) => name.toLowerCase().includes(word)));
  const summary = counted(people.length, 'person', 'people');
  if (people.length === 0) return { text: `Nobody in this workspace matches "${query ?? ''}".`, summary };
  const rest = people.length - MOST_PEOPLE;
  return {
    text: lines(
      `${query ? `People matching "${query}"` : 'People in the workspace'} (${people.length}):`,
      ...people
        .slice(0, MOST_PEOPLE)
        .map(
          ({ id, name, title }) =>
            `  - ${name}${when(title, (text) => ` — ${text}`)}${ids({ employee: id })}`,
        ),
      rest > 0 && `  (+${rest} more — narrow the search)`,
    ),
    summary,
  };
};

const getAnnouncements: ToolExecutor = async (_, { signal }) => {
  const reply = row(await assistantGet('/employee/announcements?page=1&per_page=10', signal));
  const inner = row(reply.data);
  const all = firstArray<Row>(inner.data, inner.announcements, reply.data, reply.announcements);
  if (all.length === 0) return { text: 'No company announcements right now.', summary: 'None' };
  const isUnread = ({ is_read, read }: Row) => is_read === false || read === false;
  const lineOf = (one: Row) => {
    const said = stripHtmlToText(one.description || one.message || one.content).slice(0, 300);
    const title = stripHtmlToText(one.title) || 'Announcement';
    const at = formatToolTime(firstText(one.created_at), 'utc', false);
    return `  - ${at}: "${title}"${isUnread(one) ? ' (unread)' : ''} — ${said}`;
  };
  const unread = all.filter(isUnread).length;
  return {
    text: lines('Company announcements (newest first):', ...all.slice(0, MOST_ANNOUNCEMENTS).map(lineOf)),
    summary: dotted(counted(all.length, 'announcement'), unread > 0 && `${unread} unread`),
  };
};

export const companyReadTools = {
  get_my_calendar: getMyCalendar,
  find_people: findPeople,
  get_announcements: getAnnouncements,
} satisfies ToolExecutors;
