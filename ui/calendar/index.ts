export type { CallRosterEntry } from './calls/call';
export { requestStartCall, type StartCallRequest, useInCall } from './calls/in-call';
export { invalidateCalendar, useCalendarEvents } from './data/events';
export { openPlannerEvent } from './data/open-event';
export { endOf, hostOf, joinAddress, startOf } from './data/read-event';
export type { CalendarEvent } from './data/records';
