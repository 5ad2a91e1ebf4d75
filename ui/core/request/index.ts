export { createApiClient } from './api-client';
export {
  type ApiError,
  type ApiErrorCode,
  apiErrorText,
  classifyApiError,
  extractServerMessage,
  extractValidationErrors,
  type Fields,
  isRecord,
  type ValidationErrors,
} from './api-error';
export { beforeReplacing } from './before-replacing';
export { creatingOnce } from './creating-once';
export {
  isDuplicateToast,
  isRetryableErrorCode,
  reportApiError,
  showApiErrorToast,
} from './error-reports';
export { listAt, listIn, recordIn } from './forms';
export {
  assertOnline,
  assertTokenNotExpired,
  EXPIRED_TEXT,
  isWorkspaceSelectionInProgress,
  sessionToken,
  setWorkspaceSelectionInProgress,
  signalUnauthorized,
} from './guards';
export { isNetworkError, NetworkError, OFFLINE_TEXT } from './network-error';
export {
  employeeHttpClient,
  PresenceAPI,
  type PresenceEntry,
} from './presence';
export { type Reading, RequestError, type RequestOptions, request, UnexpectedForm } from './request';
export { retryDelayMs, shouldRetryRequest, sleep } from './retry';
export { type Answer, isClosing, normalizePayload, RequestTimeout, type SendOptions, send } from './send';
export { detectTokenFormat, isTokenExpired } from './token';
export { attempt, withErrorToast } from './with-error-toast';
