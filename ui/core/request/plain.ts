import { appConfig } from '../config';
import { local } from '../storage/local';
import { extractServerMessage } from './api-error';
import { NetworkError, UNREACHABLE_TEXT } from './network-error';

export interface PlainRequestOptions {
  method?: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
  /** Entries without a value stay out of the address. */
  query?: Record<string, string | number | boolean | null | undefined>;
  /** Sent as JSON, a form as it is. */
  body?: unknown;
  /** The bearer token, null for none; the session's when left out. */
  token?: string | null;
  signal?: AbortSignal;
  /** Milliseconds; without it the request waits as long as it takes. */
  timeout?: number;
  /** Lets the request outlive the page that sent it. */
  keepalive?: boolean;
  /** For a document: the answer's data is its body as it came, a `Blob`. */
  binary?: boolean;
}

export interface PlainAnswer {
  /** The status is 2xx and the body could be read. */
  ok: boolean;
  status: number;
  statusText: string;
  /** The parsed body, or nothing when it is empty or not JSON. */
  data: unknown;
}

/** The request ran past its own time limit. */
export class RequestTimeout extends Error {
  override name = 'RequestTimeout';

  constructor() {
    super('Request timeout - Please check your connection');
  }
}

/** The server refused a plain request. It reads like the failures of the service clients. */
export class RequestError extends Error {
  override name = 'RequestError';
  readonly status: number;
  readonly response: { status: number; data: unknown };

  constructor(message: string, { status, data }: Pick<PlainAnswer, 'status' | 'data'>) {
    super(message);
    this.status = status;
    this.response = { status, data };
  }
}

function addressOf(path: string, query: PlainRequestOptions['query']): string {
  const given = Object.entries(query ?? {}).filter(([, value]) => value !== undefined && value !== null);
  const text = new URLSearchParams(given.map(([name, value]) => [name, String(value)])).toString();
  return `${appConfig.api.baseUrl}${path}${text && `?${text}`}`;
}

async function readAnswer(response: Response, binary = false): Promise<PlainAnswer> {
  const { ok, status, statusText } = response;
  if (binary) return { ok, status, statusText, data: await response.blob() };
  const text = await response.text();
  try {
    return { ok, status, statusText, data: text ? JSON.parse(text) : undefined };
  } catch {
    return { ok: false, status, statusText, data: undefined };
  }
}

/**
 * Sends one request to the employee API and gives back whatever answer comes. `path` stands below the API's base, as in
 * "/employee/profile". It fails only when there is no answer.
 */
export async function requestAnswer(
  path: string,
  { method = 'GET', query, body, token, signal, timeout, keepalive, binary }: PlainRequestOptions = {},
): Promise<PlainAnswer> {
  const isForm = body instanceof FormData;
  const bearer = token === undefined ? local.get(appConfig.storage.authToken) : token;
  const limit = new AbortController();
  const timer = timeout === undefined ? undefined : setTimeout(() => limit.abort(), timeout);
  try {
    const response = await fetch(addressOf(path, query), {
      method,
      headers: {
        Accept: 'application/json',
        // A form brings its own type, with the boundary between its fields.
        ...(!isForm && { 'Content-Type': 'application/json' }),
        ...(bearer && { Authorization: `Bearer ${bearer}` }),
      },
      body: isForm || body === undefined ? (body as FormData | undefined) : JSON.stringify(body),
      signal: signal ? AbortSignal.any([signal, limit.signal]) : limit.signal,
      keepalive,
    });
    return await readAnswer(response, binary);
  } catch (error) {
    if (signal?.aborted) throw error;
    if (limit.signal.aborted) throw new RequestTimeout();
    throw new NetworkError(UNREACHABLE_TEXT);
  } finally {
    clearTimeout(timer);
  }
}

/** Whether the body itself says that nothing was done, whatever the status. */
const isRefusal = (data: unknown): boolean => {
  const { success, status } = (data ?? {}) as { success?: unknown; status?: unknown };
  return success === false || status === false;
};

/**
 * One request beside the service clients: no retry, no notice, no end of the session on 401. A refusal fails with the
 * server's message, else with the text `otherwise`.
 */
export async function plainRequest<T>(
  path: string,
  { otherwise, ...options }: PlainRequestOptions & { otherwise?: string } = {},
): Promise<T> {
  const answer = await requestAnswer(path, options);
  if (answer.ok && !isRefusal(answer.data)) return answer.data as T;
  const text = extractServerMessage(answer.data) ?? otherwise ?? `Request failed (${answer.status})`;
  throw new RequestError(text, answer);
}
