export type { CallRosterEntry } from './calls/call';
export { requestStartCall, useInCall, useIsTalking } from './calls/in-call';
export { calendarApi, meetingsApi, type Rsvp, refusalOf } from './data/client';
export { invalidateCalendar, loadEvents, useCalendarEvents } from './data/events';
export { joinAddress } from './data/links';
export { newMeeting } from './data/new-meeting';
export { openPlannerEvent } from './data/open-event';
export type { CalendarEvent } from './data/records';
