import { inThisWorkspace } from '../../core/data/workspace';
import {
  extractValidationErrors,
  isNetworkError,
  OFFLINE_TEXT,
  type RequestOptions,
  request,
  sessionToken,
} from '../../core/request';

type Method = NonNullable<RequestOptions['method']>;

const PATIENCE_MS = 15_000;
const NOT_IN_TIME = 'Rivive did not answer in time';
/** What was sent may have been done. */
export const NOT_KNOWN = 'No answer came, so it is not known whether this was done.';

/** A number, or that of a task as people write it: "GF-118" or "#7". */
const ID = /^(?:#|-|[a-z]\w*-)?\d+$/i;

/**
 * An address whose values may come from the model: in the path only ids, and in the query each of them stays one value,
 * whatever it holds. `apiPath\`/employee/tasks/${id}/activity\``
 */
export const apiPath = (parts: TemplateStringsArray, ...values: (string | number)[]): string =>
  parts.reduce((path, part, index) => {
    const value = String(values[index - 1]);
    if (!path.includes('?') && !ID.test(value)) throw new Error('There is no such id.');
    return path + encodeURIComponent(value) + part;
  });

export function requireAuthToken(): string {
  const token = sessionToken();
  if (!token) throw new Error('The user is not signed in.');
  return token;
}

/**
 * The body of the answer. A failure is one sentence that the model can pass on. Nothing is remembered: the employee, a
 * colleague or another window may have changed it a moment ago.
 */
export async function assistantApiRequest<Body = unknown>(
  method: Method,
  path: string,
  body?: object,
  signal?: AbortSignal,
): Promise<Body> {
  requireAuthToken();
  try {
    const answer = request<Body>(path, {
      method,
      body,
      signal,
      timeout: PATIENCE_MS,
      endsSession: false,
      accepts: () => true,
      refusal: ({ data }) => {
        const { message } = (data ?? {}) as { message?: string };
        const faults = Object.values(extractValidationErrors(data) ?? {}).flat();
        return new Error(message || faults.join(' ') || "Rivive's server couldn't do that.");
      },
    });
    return await inThisWorkspace(answer);
  } catch (error) {
    const { name, message } = error as Error;
    const isLate = signal?.aborted || name === 'RequestTimeout';
    const isCut = isNetworkError(error);
    if (method !== 'GET' && (isLate || isCut) && message !== OFFLINE_TEXT) throw new Error(NOT_KNOWN);
    if (isLate) throw new Error(NOT_IN_TIME);
    if (isCut) throw new Error('Rivive cannot be reached. Check the internet connection.');
    throw error;
  }
}

export const assistantGet = <Body = unknown>(path: string, signal?: AbortSignal): Promise<Body> =>
  assistantApiRequest<Body>('GET', path, undefined, signal);
