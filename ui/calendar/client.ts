import { request } from '../core/request';
import type { CalendarDay } from '../core/time';
import type { CalendarApiReply, CalendarEvent } from './records';

/** The employee API's calendar. The caller finds the words for a failure. */
export const calendarApi = {
  /** The events from one day to another, both included. */
  getEvents: (start_date: CalendarDay, end_date: CalendarDay) =>
    request<CalendarApiReply<CalendarEvent[]>>('/employee/calendar/events', {
      query: { start_date, end_date },
    }),
};
