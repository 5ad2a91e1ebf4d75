import type { AxiosError } from 'axios';
import { RETRY_POLICY, TIMINGS } from '../config';

/** What a service client fails with; without `config` when the request was refused before it left. */
export type ClientFailure = Partial<Pick<AxiosError, 'config' | 'response' | 'code' | 'apiError'>> & Error;

export const sleep = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));

export function shouldRetryRequest(failure: ClientFailure, retries: number): boolean {
  if (retries >= RETRY_POLICY.MAX_ATTEMPTS || failure.name === 'NetworkError') return false;
  const status = failure.response?.status;
  return status === undefined || status === 408 || (status >= 500 && status <= 599);
}

export const retryDelayMs = (retries: number): number => TIMINGS.API_RETRY_BASE_DELAY * 2 ** retries;
