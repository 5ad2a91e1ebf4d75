import { inThisWorkspace } from '../../core/data/workspace';
import { extractServerMessage, RequestError, type SendOptions, send, sessionToken } from '../../core/request';
import type { CalendarDay } from '../../core/time';
import type {
  CalendarApiReply,
  CalendarEvent,
  CalendarEventPayload,
  CalendarRefusal,
  ConnectionStatus,
  CreatedEvent,
  Meeting,
  MeetingPayload,
} from './records';

type Rsvp = 'accepted' | 'declined' | 'tentative';

/** Some good answers have `status` for `success`. */
function isRefusal(body: unknown): boolean {
  const { success, status } = (body ?? {}) as { success?: unknown; status?: unknown };
  return success === false && status !== true;
}

/**
 * Sends one request, once. Unlike others it tells nobody of a failure, and ends no session: the screen finds the words.
 * Whatever was not done fails, with a `RequestError` where the server has answered.
 */
async function ask<Reply = CalendarApiReply>(path: string, options: SendOptions = {}): Promise<Reply> {
  try {
    const answer = await inThisWorkspace(send(`/employee${path}`, { ...options, token: sessionToken() }));
    if (answer.ok && !isRefusal(answer.data)) return answer.data as Reply;
    throw new RequestError(extractServerMessage(answer.data) ?? `Request failed (${answer.status})`, answer);
  } catch (error) {
    const status = error instanceof RequestError ? error.status : 'NO_RESPONSE';
    console.error(`[CalendarAPI] ✗ ${options.method ?? 'GET'} ${path}`, status);
    throw error;
  }
}

const post = <Reply = CalendarApiReply>(path: string, body?: object) =>
  ask<Reply>(path, { method: 'POST', body });

/** What the server says about a failed request; nothing where no answer came. */
export const refusalOf = (failure: unknown): CalendarRefusal =>
  failure instanceof RequestError ? ((failure.response.data ?? {}) as CalendarRefusal) : {};

export const statusOf = (failure: unknown): number | undefined =>
  failure instanceof RequestError ? failure.status : undefined;

export const calendarApi = {
  /** The events from one day to another, both included. The server counts its days in UTC. */
  getEvents: (start_date: CalendarDay, end_date: CalendarDay, eventTypes: readonly string[] = []) =>
    ask<CalendarApiReply<CalendarEvent[]> | CalendarEvent[]>('/calendar/events', {
      query: { start_date, end_date, 'event_types[]': eventTypes },
    }),
  getEventsByDate: (date: CalendarDay) => ask('/calendar/events/by-date', { query: { date } }),
  getTodayEvents: () => ask('/calendar/events/today'),
  getUpcomingEvents: () => ask('/calendar/events/upcoming'),
  getEvent: (id: number) => ask(`/calendar/events/${id}`),
  getAllToday: () => ask('/calendar/all/today'),
  getAllThisWeek: () => ask('/calendar/all/this-week'),
  getAllThisMonth: () => ask('/calendar/all/this-month'),
  getSummary: (start_date: CalendarDay, end_date: CalendarDay) =>
    ask('/calendar/summary', { query: { start_date, end_date } }),
  searchEmployees: (search?: string) => ask('/calendar/employees', { query: { search } }),

  createEvent: (payload: CalendarEventPayload) => post<CreatedEvent>('/calendar/events', payload),
  updateEvent: (id: number, body: CalendarEventPayload) =>
    ask(`/calendar/events/${id}`, { method: 'PUT', body }),
  deleteEvent: (id: number) => ask(`/calendar/events/${id}`, { method: 'DELETE' }),
  rsvpEvent: (id: number, status: Rsvp) => post(`/calendar/events/${id}/rsvp`, { status }),
  /** Brings what the employee's Google Calendar holds. */
  syncGoogleCalendar: (start_date?: CalendarDay, end_date?: CalendarDay) =>
    post<{ sync_summary?: { created?: number; updated?: number } }>('/calendar/sync', {
      start_date,
      end_date,
    }),
};

export const meetingsApi = {
  getMeetings: (query?: SendOptions['query']) =>
    ask<CalendarApiReply<{ data?: Meeting[] }>>('/meetings', { query }),
  getUpcomingMeetings: () => ask('/meetings/upcoming'),
  getMeeting: (id: number) => ask(`/meetings/${id}`),
  createMeeting: (payload: Partial<MeetingPayload>) =>
    post<CalendarApiReply<Meeting & { meeting?: Meeting }>>('/meetings', payload),
  createMeetingFromChat: (payload: object) => post('/meetings/from-chat', payload),
  updateMeeting: (id: number, body: Partial<MeetingPayload> | CalendarEventPayload) =>
    ask(`/meetings/${id}`, { method: 'PUT', body }),
  cancelMeeting: (id: number) => ask(`/meetings/${id}`, { method: 'DELETE' }),
  rsvpMeeting: (id: number, status: Rsvp) => post(`/meetings/${id}/rsvp`, { status }),
  shareMeetingInChat: (id: number, chat_group_id: number, message: string) =>
    post(`/meetings/${id}/share-in-chat`, { chat_group_id, message }),
};

/** The employee's account at a service that holds meetings. */
const accountApi = (service: 'zoom' | 'google-meet') => ({
  /** Where the employee allows its use, in the browser. */
  getAuthUrl: () => ask<{ auth_url?: string }>(`/${service}/auth-url`),
  completeCallback: (code: string) => post(`/${service}/callback`, { code }),
  getStatus: () => ask<ConnectionStatus>(`/${service}/status`),
  disconnect: () => post(`/${service}/disconnect`),
});

export const zoomApi = accountApi('zoom');
export const googleMeetApi = accountApi('google-meet');
