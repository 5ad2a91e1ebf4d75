import { RETRY_POLICY, TIMINGS } from '../config';

export const sleep = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));

/** Whether a failure may pass by itself: no answer in time, or a server that is busy or out of order. */
export function shouldRetryRequest(
  failure: Error & { response?: { status: number } },
  retries: number,
): boolean {
  if (retries >= RETRY_POLICY.MAX_ATTEMPTS || failure.name === 'NetworkError') return false;
  const status = failure.response?.status;
  return status === undefined || status === 408 || (status >= 500 && status <= 599);
}

export const retryDelayMs = (retries: number): number => TIMINGS.API_RETRY_BASE_DELAY * 2 ** retries;
