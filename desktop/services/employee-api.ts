import { net } from 'electron';
import { config, getApiUrl } from '../config';
import { endSession } from './session';

export interface ApiAnswer {
  status: number;
  /** The status is one of success. */
  ok: boolean;
  /** The parsed body, or nothing when it is empty or not JSON. */
  body: unknown;
}

/** POSTs to the employee API for an employee; fails when no answer came in time, and then only. */
export type PostToApi = (path: string, token: string, body?: object) => Promise<ApiAnswer>;

/** Goes the way the system's own network settings say, proxies included. A refused token ends the session. */
export const postToEmployeeApi: PostToApi = async (path, token, body) => {
  const answer = await net.fetch(getApiUrl(path), {
    method: 'POST',
    headers: {
      Authorization: `Bearer ${token}`,
      'Content-Type': 'application/json',
      Accept: 'application/json',
    },
    body: body && JSON.stringify(body),
    signal: AbortSignal.timeout(config.api.timeout),
  });
  if (answer.status === 401) endSession(token);
  return { status: answer.status, ok: answer.ok, body: await answer.json().catch(() => undefined) };
};
