export { calendarApi } from './client';
export { openPlannerEvent } from './open-event';
export type { CalendarEvent } from './records';
