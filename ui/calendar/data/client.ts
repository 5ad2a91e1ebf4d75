import { inThisWorkspace } from '../../core/data/workspace';
import {
  extractServerMessage,
  RequestError,
  type SendOptions,
  send,
  sessionToken,
  UnexpectedForm,
} from '../../core/request';
import type { CalendarDay } from '../../core/time';
import {
  listIn,
  readCreated,
  readEvent,
  readMeeting,
  type SentEvent,
  type SentMeeting,
} from './read-answers';
import type {
  CalendarEvent,
  CalendarEventPayload,
  CalendarRefusal,
  Meeting,
  MeetingPayload,
} from './records';

export type Rsvp = 'accepted' | 'declined' | 'tentative';

interface Verdict extends CalendarRefusal {
  success?: boolean;
  status?: boolean;
}

/** Good answers say `success` or `status`. One that only sends the employee to a page has done nothing yet. */
function isRefusal(body: unknown): boolean {
  const { success, status, requires_auth, auth_url } = (body ?? {}) as Verdict;
  if (success === true || status === true) return false;
  return success === false || status === false || Boolean(requires_auth && auth_url);
}

function whatIsWrong(error: unknown) {
  if (error instanceof UnexpectedForm) return error.facts;
  return error instanceof RequestError ? error.status : 'NO_RESPONSE';
}

/**
 * Sends one request, once. Unlike others it tells nobody of a failure, and ends no session: the screen finds the words.
 * Whatever was not done fails, with a `RequestError` where the server has answered, and so does an answer that cannot be read.
 */
async function ask<Reply = unknown>(
  path: string,
  options: SendOptions = {},
  read = (answer: unknown) => answer as Reply,
): Promise<Reply> {
  const { method = 'GET' } = options;
  try {
    const answer = await inThisWorkspace(send(`/employee${path}`, { ...options, token: sessionToken() }));
    if (!answer.ok || isRefusal(answer.data))
      throw new RequestError(extractServerMessage(answer.data), answer);
    // What was asked to be done is done, also where the server has no word for it.
    return read(answer.data ?? {});
  } catch (error) {
    console.error(`[CalendarAPI] ✗ ${method} ${path}`, whatIsWrong(error));
    throw error;
  }
}

const post = <Reply = unknown>(path: string, body?: object, read?: (answer: unknown) => Reply) =>
  ask<Reply>(path, { method: 'POST', body }, read);

/** What the server says about a failed request; nothing where no answer came. */
export const refusalOf = (failure: unknown): CalendarRefusal =>
  failure instanceof RequestError ? ((failure.response.data ?? {}) as CalendarRefusal) : {};

export const statusOf = (failure: unknown): number | undefined =>
  failure instanceof RequestError ? failure.status : undefined;

interface SentSync {
  sync_summary?: { created?: number | string; updated?: number | string };
}

/** A record that stands under `data`. */
const recordIn = <Sent extends { id?: unknown }>(answer: unknown): Sent => {
  const { data } = answer as { data?: Sent };
  if (!data?.id) throw new UnexpectedForm(answer);
  return data;
};

export const calendarApi = {
  /** The events from one day to another, both included. The server counts its days in UTC. */
  getEvents: (start_date: CalendarDay, end_date: CalendarDay, eventTypes: readonly string[] = []) =>
    ask<CalendarEvent[]>(
      '/calendar/events',
      { query: { start_date, end_date, 'event_types[]': eventTypes } },
      (answer) => listIn<SentEvent>(answer).map(readEvent),
    ),
  getEventsByDate: (date: CalendarDay) => ask('/calendar/events/by-date', { query: { date } }),
  getTodayEvents: () => ask('/calendar/events/today'),
  getUpcomingEvents: () => ask('/calendar/events/upcoming'),
  getEvent: (id: number) =>
    ask<CalendarEvent>(`/calendar/events/${id}`, {}, (answer) => readEvent(recordIn<SentEvent>(answer))),
  getAllToday: () => ask('/calendar/all/today'),
  getAllThisWeek: () => ask('/calendar/all/this-week'),
  getAllThisMonth: () => ask('/calendar/all/this-month'),
  getSummary: (start_date: CalendarDay, end_date: CalendarDay) =>
    ask('/calendar/summary', { query: { start_date, end_date } }),
  searchEmployees: (search?: string) => ask('/calendar/employees', { query: { search } }),

  /** Returns what the server has made, if it says so. */
  createEvent: (payload: CalendarEventPayload) =>
    post<CalendarEvent | undefined>('/calendar/events', payload, (answer) => readCreated(answer as object)),
  updateEvent: (id: number, body: CalendarEventPayload) =>
    ask(`/calendar/events/${id}`, { method: 'PUT', body }),
  deleteEvent: (id: number) => ask(`/calendar/events/${id}`, { method: 'DELETE' }),
  rsvpEvent: (id: number, status: Rsvp) => post(`/calendar/events/${id}/rsvp`, { status }),
  /** Brings what the employee's Google Calendar holds. */
  syncGoogleCalendar: (start_date?: CalendarDay, end_date?: CalendarDay) =>
    post('/calendar/sync', { start_date, end_date }, (answer) => {
      const { created, updated } = (answer as SentSync).sync_summary ?? {};
      return { created: Number(created ?? 0), updated: Number(updated ?? 0) };
    }),
};

export const meetingsApi = {
  getMeetings: (query?: SendOptions['query']) =>
    ask<Meeting[]>('/meetings', { query }, (answer) => listIn<SentMeeting>(answer).map(readMeeting)),
  getUpcomingMeetings: () => ask('/meetings/upcoming'),
  getMeeting: (id: number) =>
    ask<Meeting>(`/meetings/${id}`, {}, (answer) => readMeeting(recordIn<SentMeeting>(answer))),
  /** Returns the new meeting, with the id 0 where the server does not say which it is. */
  createMeeting: (payload: Partial<MeetingPayload>) =>
    post<Meeting>('/meetings', payload, (answer) => {
      const { data } = answer as { data?: SentMeeting & { meeting?: SentMeeting } };
      return readMeeting(data?.id ? data : (data?.meeting ?? {}));
    }),
  createMeetingFromChat: (payload: object) => post('/meetings/from-chat', payload),
  updateMeeting: (id: number, body: Partial<MeetingPayload> | CalendarEventPayload) =>
    ask(`/meetings/${id}`, { method: 'PUT', body }),
  cancelMeeting: (id: number) => ask(`/meetings/${id}`, { method: 'DELETE' }),
  rsvpMeeting: (id: number, status: Rsvp) => post(`/meetings/${id}/rsvp`, { status }),
  shareMeetingInChat: (id: number, chat_group_id: number, message: string) =>
    post(`/meetings/${id}/share-in-chat`, { chat_group_id, message }),
};

export interface PlatformConnectionStatus {
  connected: boolean;
  email?: string;
}

interface SentStatus {
  connected?: boolean;
  data?: { google_email?: string; zoom_email?: string; email?: string };
}

/** The employee's account at a service that holds meetings. */
const accountApi = (service: 'zoom' | 'google-meet') => ({
  /** Where the employee allows its use, in the browser. */
  getAuthUrl: () =>
    ask<string>(`/${service}/auth-url`, {}, (answer) => {
      const { auth_url } = answer as { auth_url?: string };
      if (!auth_url) throw new UnexpectedForm(answer);
      return auth_url;
    }),
  completeCallback: (code: string) => post(`/${service}/callback`, { code }),
  getStatus: () =>
    ask<PlatformConnectionStatus>(`/${service}/status`, {}, (answer) => {
      const { connected, data } = answer as SentStatus;
      return { connected: connected === true, email: data?.google_email || data?.zoom_email || data?.email };
    }),
  disconnect: () => post(`/${service}/disconnect`),
});

export const zoomApi = accountApi('zoom');
export const googleMeetApi = accountApi('google-meet');
