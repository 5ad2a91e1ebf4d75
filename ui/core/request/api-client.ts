import axios, { type AxiosInstance, type InternalAxiosRequestConfig } from 'axios';
import { appConfig, TIMINGS } from '../config';
import { fire } from '../events';
import { inThisWorkspace } from '../module-cache';
import { networkManager } from '../network';
import { local } from '../storage/local';
import { type ApiError, classifyApiError } from './api-error';
import { showApiErrorToast } from './error-reports';
import { isSessionToken, isWorkspaceSelectionInProgress } from './guards';
import { isTransportFailure, NetworkError, OFFLINE_TEXT, UNREACHABLE_TEXT } from './network-error';
import { type ClientFailure, retryDelayMs, shouldRetryRequest, sleep } from './retry';

declare module 'axios' {
  interface AxiosRequestConfig {
    /** Never send the request a second time. */
    _noRetry?: boolean;
    /** Never show a notice for this request, the offline refusal excepted. */
    _noToast?: boolean;
    /** Status codes whose failures show no notice and write no log line. */
    _silentStatuses?: number[];
    /** Retries made so far; the client's own. */
    _retryCount?: number;
    /** Set from the first retry on; the client's own. */
    _isRetry?: boolean;
  }
  interface AxiosError {
    apiError?: ApiError;
  }
}

/** Adds the token of the moment. Without a connection the request does not leave. */
function prepare(tag: string, config: InternalAxiosRequestConfig): InternalAxiosRequestConfig {
  if (!networkManager.isOnline) {
    console.error(`📴 [${tag}] No internet connection - request BLOCKED`);
    throw new NetworkError(OFFLINE_TEXT);
  }
  const token = local.get(appConfig.storage.authToken);
  if (token) config.headers.set('Authorization', `Bearer ${token}`);
  // Under the client's own type a form would be turned into JSON.
  if (config.data instanceof FormData) config.headers.delete('Content-Type');
  return config;
}

function endSession(tag: string, config: InternalAxiosRequestConfig | undefined): void {
  if (isWorkspaceSelectionInProgress()) {
    console.warn(`🔒 [${tag}] 401 Unauthorized - suppressed during workspace selection`);
    return;
  }
  const sent = String(config?.headers.get('Authorization') ?? '').replace('Bearer ', '');
  if (!isSessionToken(sent)) return;
  console.error(`🔒 [${tag}] 401 Unauthorized - session invalid`);
  if (!config?._isRetry) fire('auth:unauthorized', { url: config?.url, timestamp: Date.now() });
}

/** Says what failed for good, in the log and to the employee, unless the request asked for silence. */
function report(tag: string, failure: ClientFailure): void {
  const { config } = failure;
  const apiError = classifyApiError(failure);
  failure.apiError = apiError;
  const { code, statusCode, message, endpoint, method, details } = apiError;
  if (config?._silentStatuses?.includes(statusCode)) return;
  if (statusCode !== 429 && !config?._isRetry && !config?._noToast) showApiErrorToast(apiError);
  const retries = config?._retryCount ?? 0;
  console.error(`❌ [${tag}] Response error:`, {
    code,
    statusCode,
    message,
    endpoint,
    method,
    details,
    retries,
  });
}

/** A client for one service, named in its log lines by `serviceTag`. Its owner keeps it for the life of the page. */
export function createApiClient(serviceTag = 'API'): AxiosInstance {
  const client = axios.create({
    // The other adapters name a broken connection and a time-out differently.
    adapter: 'xhr',
    timeout: TIMINGS.API_REQUEST_TIMEOUT,
    headers: { 'Content-Type': 'application/json', Accept: 'application/json' },
  });

  async function recover(failure: ClientFailure): Promise<unknown> {
    const { config, response } = failure;
    // Whoever cancelled a request waits for nothing more from it.
    if (axios.isCancel(failure)) throw failure;
    if (isTransportFailure(failure) && !response) {
      console.error(`📴 [${serviceTag}] Network error - no response received`);
      throw new NetworkError(UNREACHABLE_TEXT);
    }
    if (response?.status === 401) {
      endSession(serviceTag, config);
      throw failure;
    }
    if (failure.code === 'ECONNABORTED') console.error(`⏱️ [${serviceTag}] Request timeout:`, config?.url);
    if (config?._noRetry) {
      console.log(`⛔ [${serviceTag}] Retry disabled for this request (_noRetry):`, config.url);
    }
    const retries = config?._retryCount ?? 0;
    if (config && !config._noRetry && shouldRetryRequest(failure, retries)) {
      config._retryCount = retries + 1;
      config._isRetry = true;
      const delay = retryDelayMs(retries);
      // Under the token of another workspace it would be done there.
      await inThisWorkspace(sleep(delay));
      console.log(`🔄 [${serviceTag}] Retry ${retries + 1}/3 after ${delay}ms:`, config.url);
      return client.request(config);
    }
    report(serviceTag, failure);
    throw failure;
  }

  // Synchronous, so that a request carries the token of the moment in which it was made.
  client.interceptors.request.use((config) => prepare(serviceTag, config), undefined, { synchronous: true });
  client.interceptors.response.use(undefined, recover);
  return client;
}
