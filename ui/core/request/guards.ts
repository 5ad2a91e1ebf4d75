import { appConfig } from '../config';
import { fire } from '../events';
import { networkManager } from '../network';
import { local } from '../storage/local';
import { OFFLINE_TEXT } from './network-error';
import { isTokenExpired } from './token';

export const EXPIRED_TEXT = 'Session expired. Please login again.';

/** The bearer token of the moment. Another window may have put its own session in place of this one's. */
export const sessionToken = (): string | null => local.get(appConfig.storage.authToken);

let selectingWorkspace = false;

/**
 * Between the first sign-in step and the choice of a workspace the employee holds a temporary token; an answer 401
 * does not end the session then.
 */
export function setWorkspaceSelectionInProgress(on: boolean): void {
  selectingWorkspace = on;
}

export const isWorkspaceSelectionInProgress = (): boolean => selectingWorkspace;

export function assertOnline(): void {
  if (networkManager.isOnline) return;
  console.error('📴 [AUTH] No internet connection - API call blocked');
  throw new Error(OFFLINE_TEXT);
}

export function assertTokenNotExpired(token: string): void {
  if (!isTokenExpired(token)) return;
  console.error('🔑 [AUTH] Token expired - triggering logout');
  fire('auth:token-expired');
  throw new Error(EXPIRED_TEXT);
}

/** To be called on an answer 401: ends the session unless a workspace is being chosen. */
export function signalUnauthorized(): void {
  if (selectingWorkspace) {
    console.warn('🔒 [AUTH] 401 Unauthorized - suppressed during workspace selection');
    return;
  }
  console.error('🔒 [AUTH] 401 Unauthorized - session invalid, triggering logout');
  fire('auth:unauthorized');
}
