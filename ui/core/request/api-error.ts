/*
 * Turns a failure of unknown kind into one ApiError, and picks the text the employee sees for it.
 * classifyApiError tries the causes in a fixed order: lost connection, time-out, answer of the
 * server, anything else. For an answer it draws on extractServerMessage and
 * extractValidationErrors, which accept a body of whatever form and give undefined where nothing
 * usable stands in it. apiErrorText works from the raw failure without classifying it and ranks
 * the texts in its own order. Nothing is kept between calls, but the connection state is read anew
 * at each classification.
 */
import { networkManager } from '../network';
import { isTransportFailure, OFFLINE_TEXT } from './network-error';

export type ApiErrorCode =
  | 'NETWORK_ERROR'
  | 'TIMEOUT'
  | 'BAD_REQUEST'
  | 'UNAUTHORIZED'
  | 'FORBIDDEN'
  | 'NOT_FOUND'
  | 'VALIDATION_ERROR'
  | 'RATE_LIMITED'
  | 'SERVER_ERROR'
  | 'UNKNOWN_ERROR';

/** The server's validation errors: texts by field. */
export type ValidationErrors = Record<string, string[]>;

export interface ApiError {
  code: ApiErrorCode;
  /** 0 when there was no answer, 408 for a time-out. */
  statusCode: number;
  /** For logs. */
  message: string;
  /** For the employee; never empty. */
  userMessage: string;
  details?: ValidationErrors;
  endpoint: string;
  method: string;
  timestamp: string;
  raw: unknown;
}

/** What the failures of every client have in common. */
interface Failure {
  name?: string;
  message?: string;
  code?: string;
  config?: { url?: string; method?: string };
  response?: { status: number; data?: unknown };
  /**
   * When set, apiErrorText passes over `message` in favour of the caller's fallback.
   */
  isWordless?: boolean;
}

const HTTP_STATUS_MESSAGES: Record<number, string> = {
  400: 'Bad Request - The server could not understand the request',
  401: 'Unauthorized - Please log in again',
  403: 'Forbidden - You do not have permission to access this resource',
  404: 'Not Found - The requested resource does not exist',
  405: 'Method Not Allowed - This action is not supported',
  408: 'Request Timeout - The server took too long to respond',
  409: 'Conflict - There was a conflict with the current state',
  413: 'Payload Too Large - The file or data is too large',
  422: 'Validation Error - Please check your input',
  429: 'Too Many Requests - Please wait before trying again',
  500: 'Internal Server Error - Something went wrong on our end',
  502: 'Bad Gateway - Server is temporarily unavailable',
  503: 'Service Unavailable - Please try again later',
  504: 'Gateway Timeout - Server took too long to respond',
};

/**
 * Read only for a status below 500. One that has a text above but no entry here, such as 409,
 * becomes UNKNOWN_ERROR.
 */
const CODES: Record<number, ApiErrorCode> = {
  400: 'BAD_REQUEST',
  401: 'UNAUTHORIZED',
  403: 'FORBIDDEN',
  404: 'NOT_FOUND',
  422: 'VALIDATION_ERROR',
  429: 'RATE_LIMITED',
};

/** A record of the server, before it is known which. */
export type Fields = Record<string, unknown>;

export const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** The text by which the server explains a refusal, from the first of its fields that holds something. */
export function extractServerMessage(body: unknown): string | undefined {
  if (typeof body === 'string') return body || undefined;
  if (!isRecord(body)) return undefined;
  const { message, error, msg, detail, errors } = body;
  if (message) return String(message);
  // Either a text or a record with its own message. A record without one ends the search: the
  // fields below are not tried.
  if (error) {
    const inner = isRecord(error) ? error.message : error;
    return inner ? String(inner) : undefined;
  }
  if (msg) return String(msg);
  if (detail) return typeof detail === 'string' ? detail : JSON.stringify(detail);
  if (typeof errors === 'string') return errors || undefined;
  // Only the first text of the first field counts: { name: ['Too short', 'Taken'], age: ['Low'] }
  // gives 'Too short'.
  const first = isRecord(errors) ? Object.values(errors)[0] : undefined;
  return Array.isArray(first) && first[0] ? String(first[0]) : undefined;
}

/**
 * Brings both forms of a field to a list and drops other values: { name: 'Taken', age: ['Low', 3],
 * x: 5 } becomes { name: ['Taken'], age: ['Low', '3'] }. If nothing remains the result is
 * undefined, so callers need not test for an empty record.
 */
export function extractValidationErrors(body: unknown): ValidationErrors | undefined {
  if (!isRecord(body) || !isRecord(body.errors)) return undefined;
  const details: ValidationErrors = {};
  for (const [field, texts] of Object.entries(body.errors)) {
    if (Array.isArray(texts)) details[field] = texts.map(String);
    else if (typeof texts === 'string') details[field] = [texts];
  }
  return Object.keys(details).length > 0 ? details : undefined;
}

function isTimeout({ code, message }: Failure): boolean {
  return code === 'ECONNABORTED' || (message ?? '').includes('timeout');
}

export function classifyApiError(raw: unknown, now = new Date()): ApiError {
  // A thrown text becomes the message. Null gives an empty one, which later yields to the fixed
  // text.
  const failure: Failure = isRecord(raw) || raw instanceof Error ? raw : { message: String(raw ?? '') };
  const about = {
    endpoint: failure.config?.url || 'unknown',
    method: failure.config?.method?.toUpperCase() || 'unknown',
    timestamp: now.toISOString(),
    raw,
  };
  // An answer proves that the server was reached, so being offline now does not count against it.
  // Without one, even a time-out is put down to the lost connection, as this is tested first.
  const isLost = !networkManager.isOnline && !failure.response;
  if (isLost || isTransportFailure(raw) || failure.name === 'NetworkError') {
    return {
      code: 'NETWORK_ERROR',
      statusCode: 0,
      message: 'No internet connection',
      userMessage: OFFLINE_TEXT,
      ...about,
    };
  }
  if (isTimeout(failure)) {
    return {
      code: 'TIMEOUT',
      statusCode: 408,
      message: 'Request timed out',
      userMessage: 'The request took too long. Please try again.',
      ...about,
    };
  }
  if (failure.response) {
    // A 422 with { errors: { name: ['Taken'] } } gives VALIDATION_ERROR, the text 'Taken' and the
    // details. A 503 without a body gives SERVER_ERROR and the text of the table; the failure's
    // own message goes to the logs only.
    const { status, data } = failure.response;
    const serverText = extractServerMessage(data);
    const statusText = HTTP_STATUS_MESSAGES[status] ?? 'An error occurred';
    const details = extractValidationErrors(data);
    return {
      code: status >= 500 ? 'SERVER_ERROR' : (CODES[status] ?? 'UNKNOWN_ERROR'),
      statusCode: status,
      message: serverText || failure.message || statusText,
      userMessage: serverText || statusText,
      ...(details && { details }),
      ...about,
    };
  }
  return {
    code: 'UNKNOWN_ERROR',
    statusCode: 0,
    message: failure.message || 'An unexpected error occurred',
    userMessage: 'Something went wrong. Please try again.',
    ...about,
  };
}

/** The text that is shown for a failure of any kind. The caller's own says more than the status of a wordless answer. */
export function apiErrorText(failure: unknown, fallback = ''): string {
  const { response, message, isWordless } = (failure ?? {}) as Failure;
  const body = isRecord(response?.data) ? response.data : {};
  // Flattening skips fields with an empty list: { name: [], age: ['Low'] } gives 'Low'.
  const firstOfField = Object.values(extractValidationErrors(body) ?? {}).flat()[0];
  const own = isWordless && fallback ? '' : message;
  return String(body.message || firstOfField || own || fallback || 'Something went wrong.');
}
