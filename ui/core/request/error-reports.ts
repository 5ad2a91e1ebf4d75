import { RecentKeys } from '../data/recent-keys';
import { toast } from '../toast';
import { type ApiError, type ApiErrorCode, classifyApiError } from './api-error';
import { OFFLINE_TEXT } from './network-error';

/** Failures that pass by themselves; one fixed text for each, whatever the caller or the server says. */
const RETRYABLE_ERROR_CODES = {
  NETWORK_ERROR: OFFLINE_TEXT,
  TIMEOUT: 'The server took too long to respond. Please try again.',
  SERVER_ERROR: 'Unable to reach the server. Please try again in a moment.',
} satisfies { [C in ApiErrorCode]?: string };

/** The texts shown a moment ago, for every client of the page. */
const shown = new RecentKeys(5000);

export const isRetryableErrorCode = (code: ApiErrorCode): boolean => code in RETRYABLE_ERROR_CODES;

/** Whether the text was shown a moment ago; else it counts as shown now. */
export const isDuplicateToast = (text: string, now?: number): boolean => shown.isRepeat(text, now);

/** Whether something has just told that the server is out of order; else this counts as told. */
export const isOutageTold = (): boolean => isDuplicateToast(RETRYABLE_ERROR_CODES.SERVER_ERROR);

export function showApiErrorToast(apiError: ApiError): void {
  const fixed: { [C in ApiErrorCode]?: string } = RETRYABLE_ERROR_CODES;
  const text = fixed[apiError.code] ?? apiError.userMessage;
  if (isDuplicateToast(text)) return;
  toast.error(text);
  const { code, statusCode, message, endpoint, method, details, timestamp } = apiError;
  console.error(`❌ [API Error] ${code} (${statusCode})`, { message, endpoint, method, details, timestamp });
}

/** Shows a failure to the employee, in the caller's words where it gives some. */
export function reportApiError(failure: unknown, userText?: string): ApiError {
  const classified = classifyApiError(failure);
  const apiError = userText ? { ...classified, userMessage: userText } : classified;
  showApiErrorToast(apiError);
  return apiError;
}
