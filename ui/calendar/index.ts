export type { CallRosterEntry } from './calls/call';
export { requestStartCall, type StartCallRequest, useInCall } from './calls/in-call';
export { invalidateCalendar, loadEvents, useCalendarEvents } from './data/events';
export { joinAddress } from './data/links';
export { openPlannerEvent } from './data/open-event';
export type { CalendarEvent } from './data/records';
