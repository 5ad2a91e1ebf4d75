import { type PlainRequestOptions, plainRequest, type RequestError } from '../core/request';
import type { CalendarDay } from '../core/time';
import type { CalendarApiReply, CalendarEvent } from './records';

/** Fails with what the request failed with; the caller finds the words for the employee. */
async function request<Data>(path: string, options: PlainRequestOptions): Promise<CalendarApiReply<Data>> {
  try {
    return await plainRequest(`/employee${path}`, options);
  } catch (error) {
    const { response, message } = error as Partial<RequestError>;
    const method = options.method ?? 'GET';
    console.error(
      `[CalendarAPI] ✗ ${method} ${path}`,
      response?.status ?? 'NO_RESPONSE',
      response?.data ?? message,
    );
    throw error;
  }
}

/** The employee API's calendar. */
export const calendarApi = {
  /** The events from one day to another, both included. */
  getEvents: (start_date: CalendarDay, end_date: CalendarDay) =>
    request<CalendarEvent[]>('/calendar/events', { query: { start_date, end_date } }),
};
