import { net } from 'electron';
import { config, getApiUrl } from '../config';
import { getServers } from '../utils/environment';
import { companyClock } from './company-clock';
import { endSession } from './session';

export interface ApiAnswer {
  status: number;
  /** The status is one of success. */
  ok: boolean;
  /** The parsed body, or nothing when it is empty or not JSON. */
  body: unknown;
}

/** POSTs to the employee API. Rejects only without an answer, never for a status. */
export type PostToApi = (path: string, token: string, body?: object) => Promise<ApiAnswer>;

/** Uses the system's proxy. An answer 401 ends the session. */
export const postToEmployeeApi: PostToApi = async (path, token, body) => {
  const answer = await net.fetch(getApiUrl(path), {
    method: 'POST',
    headers: {
      Authorization: `Bearer ${token}`,
      Accept: 'application/json',
      // A form brings its own type, with the boundary between its fields.
      ...(!(body instanceof FormData) && { 'Content-Type': 'application/json' }),
    },
    body: body instanceof FormData ? body : body && JSON.stringify(body),
    signal: AbortSignal.timeout(config.api.timeout),
  });
  companyClock.sync(answer.headers.get('date'));
  if (answer.status === 401) endSession(token);
  return { status: answer.status, ok: answer.ok, body: await answer.json().catch(() => undefined) };
};

/** Learns the company's time before it is needed: every answer tells it, whatever was requested. */
export async function syncCompanyClock(): Promise<void> {
  const answer = await net.fetch(`${getServers().api}/up`, { method: 'HEAD' }).catch(() => undefined);
  companyClock.sync(answer?.headers.get('date') ?? null);
}
