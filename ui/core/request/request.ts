import { StaleAnswer, watchWorkspace } from '../data/workspace';
import { networkManager } from '../network';
import { type ApiError, classifyApiError, extractServerMessage } from './api-error';
import { isOutageTold, isRetryableErrorCode, reportApiError, showApiErrorToast } from './error-reports';
import { sessionToken, signalUnauthorized } from './guards';
import { NetworkError, OFFLINE_TEXT } from './network-error';
import { retryDelayMs, shouldRetryRequest, sleep } from './retry';
import { type Answer, type SendOptions, send } from './send';

/** What the requests of a service add; see `createApiClient`. */
interface ServiceOptions {
  /** The service's name in the log. */
  service?: string;
  /** Never send the request a second time. */
  _noRetry?: boolean;
  /** Never show the service's own notice for this request, the offline refusal excepted. */
  _noToast?: boolean;
  /** Status codes whose failures show no notice and write no log line. */
  _silentStatuses?: number[];
}

export interface RequestOptions extends SendOptions, ServiceOptions {
  /** What the employee is told when it fails. Without it the caller says what happened. */
  notice?: string;
  /** No notice of any kind: the employee did not ask for it, or is told of a failure by the caller. */
  isQuiet?: boolean;
  /** The failure's text where the server gives none; a function words or makes every failure. */
  refusal?: string | ((answer: Answer) => string | Error);
  /** Whether the body of a good answer is one. Without it `success: false` and `status: false` are refusals. */
  accepts?(body: unknown): boolean;
  /** Sends it although there seems to be no network. */
  evenOffline?: boolean;
  /** Whether an answer 401 to the session's token ends the session, as it does unless this is false. */
  endsSession?: boolean;
}

export interface Reading<Body> {
  /**
   * Brings the body of a good answer into the one form that the application knows, whichever of its forms the server has
   * chosen. It fails with `UnexpectedForm` where it is none of them.
   */
  read?(body: unknown): Body;
}

/** The server refused a request. */
export class RequestError extends Error {
  override name = 'RequestError';
  readonly status: number;
  readonly response: Pick<Answer, 'status' | 'data'>;
  /** Nobody has said why: the message names the status alone. */
  readonly isWordless: boolean;

  constructor(message: string | undefined, { status, data }: RequestError['response']) {
    super(message ?? `Request failed (${status})`);
    this.isWordless = message === undefined;
    this.status = status;
    this.response = { status, data };
  }
}

/** The names of what a body holds, two levels deep. Its values may be private. */
function outlineOf(value: unknown, depth = 2): string {
  if (Array.isArray(value)) return `list of ${value.length}`;
  if (typeof value !== 'object' || value === null) return typeof value;
  if (depth === 0) return 'record';
  return `{${Object.entries(value).map(([name, field]) => `${name}: ${outlineOf(field, depth - 1)}`)}}`;
}

/** The server has answered in a form that nobody expected. That is a failure, never an empty list. */
export class UnexpectedForm extends RequestError {
  override name = 'UnexpectedForm';
  override readonly isWordless = true;
  /** For the log. */
  readonly facts: string;

  constructor(body: unknown) {
    super('Couldn’t read the server’s answer.', { status: 200, data: undefined });
    this.facts = `Unexpected form of the answer: ${outlineOf(body)}`;
  }
}

/** Whether the body does not itself say that nothing was done. */
function saysNoRefusal(body: unknown): boolean {
  const { success, status } = (body ?? {}) as { success?: unknown; status?: unknown };
  return success !== false && status !== false;
}

function failureOf(answer: Answer, refusal: RequestOptions['refusal']): Error {
  const reason =
    typeof refusal === 'function'
      ? refusal(answer)
      : (extractServerMessage(answer.data) ?? (refusal && `${refusal} (${answer.status})`));
  return reason instanceof Error ? reason : new RequestError(reason, answer);
}

async function attempt(path: string, options: RequestOptions & Reading<unknown>): Promise<unknown> {
  const { method = 'GET', evenOffline, endsSession = true, accepts = saysNoRefusal, read } = options;
  if (!evenOffline && !networkManager.isOnline) throw new NetworkError(OFFLINE_TEXT);
  const token = options.token === undefined ? sessionToken() : options.token;
  const answer = await send(path, { ...options, token });
  const { ok, status, data } = answer;
  if (ok && (data !== undefined || method !== 'GET') && accepts(data)) {
    // An action may be answered without a word, which is an answer without any of its fields.
    const body = data ?? {};
    return read ? read(body) : body;
  }
  // After a sign-out or a switch the last answers to the former token come in, and say nothing about the session.
  if (status === 401 && endsSession && token && token === sessionToken()) signalUnauthorized();
  throw failureOf(answer, options.refusal);
}

/** A service tells by itself of what it has not repeated, unless the session ends or there is no network. */
function reportOfService(apiError: ApiError, options: RequestOptions, retries: number): void {
  const { code, statusCode, message, endpoint, method, details, raw: failure } = apiError;
  const isQuiet = retries > 0 || options._noToast || [401, 429].includes(statusCode);
  const isTold = failure instanceof NetworkError ? failure.message === OFFLINE_TEXT : !isQuiet;
  if (isTold) showApiErrorToast(apiError);
  const facts = { code, statusCode, message, endpoint, method, details, retries };
  console.error(`❌ [${options.service}] Response error:`, facts);
}

function report(path: string, failure: Error, options: RequestOptions, retries: number): void {
  const { isQuiet, _silentStatuses } = options;
  const { service, notice }: RequestOptions = isQuiet ? {} : options;
  const config = { url: path, method: options.method ?? 'GET' };
  const apiError = classifyApiError(Object.assign(failure, { config }));
  const isUnread = failure instanceof UnexpectedForm;
  if (isUnread) console.error(`❌ [API] ${config.method} ${path}`, failure.facts);
  if (_silentStatuses?.includes(apiError.statusCode)) return;
  if (service) reportOfService(apiError, options, retries);
  // For as long as there is no network, the window says so itself.
  if (failure.message === OFFLINE_TEXT) return;
  if (!notice) {
    // Without the server's words: they may repeat what the employee has written.
    if (!service && !isUnread) console.error(`❌ [API] ${config.method} ${path}`, apiError.code);
    return;
  }
  // What could not be loaded says so in its place: of a server that is out of order one notice tells.
  const isOutage = !service && config.method === 'GET' && isRetryableErrorCode(apiError.code);
  if (isOutage && isOutageTold()) return;
  // Outside a service the notice also stands for a server that is out of order.
  const { name, message } = failure;
  reportApiError(service ? failure : { name, message, config }, notice);
}

/**
 * Sends a request to the employee API and gives the body of its answer. `path` stands below the API's base, as in
 * "/employee/profile". Whatever goes wrong fails with an error whose text can be shown.
 */
export async function request<Body>(
  path: string,
  options: RequestOptions & Reading<Body> = {},
): Promise<Body> {
  const hasWorkspaceChanged = watchWorkspace();
  const { service, signal, _noRetry } = options;
  for (let retries = 0; ; retries++) {
    try {
      return (await attempt(path, options)) as Body;
    } catch (error) {
      const failure = error as Error;
      if (signal?.aborted || failure instanceof StaleAnswer) throw failure;
      if (!service || _noRetry || !shouldRetryRequest(failure, retries)) {
        // Anyone who asked for it has left.
        if (!hasWorkspaceChanged()) report(path, failure, options, retries);
        throw failure;
      }
      const delay = retryDelayMs(retries);
      await sleep(delay);
      // Under the token of another workspace it would be done there.
      if (hasWorkspaceChanged()) throw new StaleAnswer();
      if (signal?.aborted) throw failure;
      console.log(`🔄 [${service}] Retry ${retries + 1}/3 after ${delay}ms:`, path);
    }
  }
}
