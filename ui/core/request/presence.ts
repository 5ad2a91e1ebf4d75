import { forgetOnWorkspaceChange, inThisWorkspace } from '../data/workspace';
import { listIn } from './forms';
import { sessionToken } from './guards';
import { request } from './request';

type Presence = 'online' | 'away' | 'offline';

export interface PresenceEntry {
  employee_id: number;
  name: string;
  profile_image: string | null;
  presence_status: Presence;
  last_seen_at: string | null;
}

export interface PresenceAnswer {
  success: boolean;
  data: PresenceEntry[];
}

/**
 * Requests under the employee's own paths with nothing but the bearer token: no time limit, no retry, no notice, and no end
 * of the session.
 */
const PLAIN = { evenOffline: true, endsSession: false };

export const employeeHttpClient = {
  get: <T>(path: string, read?: (body: unknown) => T) => request(`/employee${path}`, { ...PLAIN, read }),
  /** Outlives the page: the last mark is often sent while the window closes. */
  post: <T>(path: string) => request<T>(`/employee${path}`, { ...PLAIN, method: 'POST', keepalive: true }),
};

const readPresence = (body: unknown): PresenceAnswer => {
  const data = listIn(body, 'data') as unknown[];
  return { ...(body as PresenceAnswer), data: data as PresenceEntry[] };
};

const KEPT_MS = 120_000;

let snapshot: { answer: PresenceAnswer; at: number } | undefined;
/** What the server has of the employee, as far as it is known here. */
let marked: { presence: Presence; at: number } | undefined;

forgetOnWorkspaceChange(() => {
  snapshot = marked = undefined;
});

const isRecent = (at: number | undefined) => at !== undefined && Date.now() - at < KEPT_MS;

async function mark(presence: Presence): Promise<unknown> {
  // A failed mark also holds the next one back.
  marked = { presence, at: Date.now() };
  try {
    return await employeeHttpClient.post(`/presence/${presence}`);
  } catch (error) {
    console.error(`[PresenceAPI] Failed to mark ${presence}:`, error);
    return undefined;
  }
}

/** The same mark is not repeated for a while. */
const markAnew = async (presence: Presence): Promise<unknown> =>
  marked?.presence === presence && isRecent(marked.at) ? undefined : mark(presence);

async function getPresenceFresh(): Promise<PresenceAnswer> {
  const answer = await inThisWorkspace(employeeHttpClient.get('/presence', readPresence));
  snapshot = { answer, at: Date.now() };
  return answer;
}

/** The presence marks of the signed-in employee, and what the server knows of the colleagues'. */
export const PresenceAPI = {
  getPresenceFresh,

  async getPresence(): Promise<PresenceAnswer> {
    return snapshot && isRecent(snapshot.at) ? snapshot.answer : getPresenceFresh();
  },

  goOnline: (): Promise<unknown> => markAnew('online'),

  goAway: (): Promise<unknown> => markAnew('away'),

  goOffline: (): Promise<unknown> => mark('offline'),

  /** Another window of the employee has marked them so. */
  noteMark(presence: Presence): void {
    marked = { presence, at: Date.now() };
  },

  /** For a page that is closing: the request outlives it, and says whose it is as no beacon of the browser could. */
  sendOfflineBeacon(): void {
    if (sessionToken()) void mark('offline');
  },
};
