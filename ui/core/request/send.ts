import { appConfig } from '../config';
import { NetworkError, UNREACHABLE_TEXT } from './network-error';

type Value = string | number | boolean | null | undefined;

export interface SendOptions {
  method?: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
  /** Entries without a value stay out of the address; a list stands there once for each of its values. */
  query?: Record<string, Value | readonly Value[]>;
  /** Sent as JSON, a form as it is. */
  body?: unknown;
  headers?: Record<string, string>;
  /** The bearer token, null for none. */
  token?: string | null;
  signal?: AbortSignal;
  /** Milliseconds; without it the request waits as long as it takes. */
  timeout?: number;
  /** Lets the request outlive the page that sent it. */
  keepalive?: boolean;
  /** For a document: the answer's data is its body as it came, a `Blob`. */
  binary?: boolean;
}

export interface Answer {
  /** The status is 2xx. What a question asks for must be readable as well; an action is done whatever the body says. */
  ok: boolean;
  status: number;
  statusText: string;
  /** The parsed body, or nothing when it is empty or not JSON. */
  data: unknown;
}

/** The request ran past its own time limit. */
export class RequestTimeout extends Error {
  override name = 'RequestTimeout';
  readonly code = 'ECONNABORTED';

  constructor() {
    super('Request timeout - Please check your connection');
  }
}

/** The fields that hold whole numbers, which some servers send as text. */
const NUMBERS = /(^|_)(u?id|ids|count|page)$/;
const WHOLE = /^(0|[1-9]\d{0,14})$/;

/**
 * The server's values in one form: everything that comes from it passes through here.
 *
 * - Null is a missing value. The key of a field stays, so that what was taken away ("picture": null) can be told from what
 *   is not spoken of. An entry of a list goes: in none of the server's lists does a position mean anything.
 * - Ids, counts and the numbers of pages are numbers, also where they came as text. Ids that are not whole numbers stay.
 */
export function normalizePayload<T>(value: T, name = ''): T {
  if (typeof value === 'string')
    return (WHOLE.test(value) && NUMBERS.test(name) ? Number(value) : value) as T;
  if (Array.isArray(value))
    return value.filter((entry) => entry !== null).map((entry) => normalizePayload(entry, name)) as T;
  if (typeof value !== 'object' || value === null) return value ?? (undefined as T);
  const fields = value as Record<string, unknown>;
  for (const key of Object.keys(fields)) fields[key] = normalizePayload(fields[key], key);
  return value;
}

function addressOf(path: string, query: SendOptions['query'] = {}): string {
  const given = Object.entries(query)
    .flatMap(([name, value]) => [value].flat().map((one) => [name, one] as const))
    .filter(([, value]) => value !== undefined && value !== null);
  const text = new URLSearchParams(given.map(([name, value]) => [name, String(value)])).toString();
  const address = path.startsWith('http') ? path : appConfig.api.baseUrl + path;
  return address + (text && `?${text}`);
}

async function readAnswer(response: Response, { method, binary }: SendOptions): Promise<Answer> {
  const { ok, status, statusText } = response;
  if (binary) return { ok, status, statusText, data: await response.blob() };
  const text = await response.text();
  try {
    return { ok, status, statusText, data: text ? normalizePayload(JSON.parse(text)) : undefined };
  } catch {
    return { ok: ok && method !== 'GET', status, statusText, data: undefined };
  }
}

/** A page that is left, or loaded anew, loses its requests some moments before it goes. */
const GOING_MS = 2000;
/** Until then it waits for the next one, which may take long on a slow line. */
const NEXT_PAGE_MS = 60_000;
let isGoing = false;
window.addEventListener('beforeunload', () => {
  isGoing = true;
  // It may stay: timers wait while the employee is asked.
  setTimeout(() => {
    isGoing = false;
  }, NEXT_PAGE_MS);
});

/** Whether the page is closing: it hears no answer any more, and only what is sent at once goes out. */
export const isClosing = (): boolean => isGoing && document.hidden;

/** Sends one request and returns whatever answer comes. It fails only when there is none. */
export async function send(
  path: string,
  { method = 'GET', query, body, headers, token, signal, timeout, keepalive, binary }: SendOptions = {},
): Promise<Answer> {
  const isForm = body instanceof FormData;
  const limit = new AbortController();
  const timer = timeout === undefined ? undefined : setTimeout(() => limit.abort(), timeout);
  try {
    const response = await fetch(addressOf(path, query), {
      method,
      headers: {
        Accept: 'application/json',
        // A form brings its own type, with the boundary between its fields.
        ...(!isForm && { 'Content-Type': 'application/json' }),
        ...(token && { Authorization: `Bearer ${token}` }),
        ...headers,
      },
      body: isForm || body === undefined ? (body as FormData | undefined) : JSON.stringify(body),
      signal: signal ? AbortSignal.any([signal, limit.signal]) : limit.signal,
      keepalive: keepalive || (method !== 'GET' && isClosing()),
      // Else messages and the object store's credentials would stay on the disk.
      cache: 'no-store',
    });
    return await readAnswer(response, { method, binary });
  } catch (error) {
    if (signal?.aborted) throw error;
    if (limit.signal.aborted) throw new RequestTimeout();
    // Nothing has failed: what was on its way is taken up by the next page, or by another one.
    if (isGoing) await new Promise((stays) => setTimeout(stays, GOING_MS));
    throw new NetworkError(UNREACHABLE_TEXT);
  } finally {
    clearTimeout(timer);
  }
}
