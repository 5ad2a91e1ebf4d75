import { forgetOnWorkspaceChange, inThisWorkspace } from '../data/workspace';
import { sessionToken } from './guards';
import { request } from './request';

export interface PresenceEntry {
  employee_id: number;
  name: string;
  profile_image: string | null;
  presence_status: 'online' | 'away' | 'offline';
  last_seen_at: string | null;
}

export interface PresenceAnswer {
  success: boolean;
  data: PresenceEntry[];
}

/** Requests under the employee's own paths with nothing but the bearer token: no time limit, no retry, no notice. */
export const employeeHttpClient = {
  get: <T>(path: string) => request<T>(`/employee${path}`, { evenOffline: true }),
  /** Outlives the page: the last mark is often sent while the window closes. */
  post: <T>(path: string) =>
    request<T>(`/employee${path}`, { method: 'POST', keepalive: true, evenOffline: true }),
};

const KEPT_MS = 120_000;

let snapshot: { answer: PresenceAnswer; at: number } | undefined;
let markedOnlineAt: number | undefined;
let markedAwayAt: number | undefined;

forgetOnWorkspaceChange(() => {
  snapshot = markedOnlineAt = markedAwayAt = undefined;
});

const isRecent = (at: number | undefined) => at !== undefined && Date.now() - at < KEPT_MS;

async function mark(presence: PresenceEntry['presence_status']): Promise<unknown> {
  try {
    return await employeeHttpClient.post(`/presence/${presence}`);
  } catch (error) {
    console.error(`[PresenceAPI] Failed to mark ${presence}:`, error);
    return undefined;
  }
}

async function getPresenceFresh(): Promise<PresenceAnswer> {
  const answer = await inThisWorkspace(employeeHttpClient.get<PresenceAnswer>('/presence'));
  snapshot = { answer, at: Date.now() };
  return answer;
}

/** The presence marks of the signed-in employee, and what the server knows of the colleagues'. */
export const PresenceAPI = {
  getPresenceFresh,

  async getPresence(): Promise<PresenceAnswer> {
    return snapshot && isRecent(snapshot.at) ? snapshot.answer : getPresenceFresh();
  },

  async goOnline(): Promise<unknown> {
    if (isRecent(markedOnlineAt)) return undefined;
    // A failed mark also holds the next one back.
    markedOnlineAt = Date.now();
    return mark('online');
  },

  async goAway(): Promise<unknown> {
    if (isRecent(markedAwayAt)) return undefined;
    markedAwayAt = Date.now();
    return mark('away');
  },

  goOffline: (): Promise<unknown> => mark('offline'),

  /** For a page that is closing: the request outlives it, and says whose it is as no beacon of the browser could. */
  sendOfflineBeacon(): void {
    if (sessionToken()) void mark('offline');
  },
};
