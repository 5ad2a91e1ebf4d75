/*
 * Registers the requests for stored credentials, login and the end of a session. A session ends in
 * two ways that meet in finishSession: logout calls it directly, and the session service reaches
 * it through onSessionEnded. Of the two, only logout opens the login window from here.
 */
import { app, session } from 'electron';
import { args, text } from '../pages/checks';
import { onRequest } from '../pages/ipc';
import { getCredentialManager } from '../services/CredentialManager';
import { endSession, onSessionEnded, setSessionToken } from '../services/session';
import { getTrackingManager } from '../services/tracking';
import { closeConversations } from './other-windows';
import { swapToLoginWindow, swapToMainWindow } from './session-windows';

export function setupAuthHandlers(): void {
  const credentials = getCredentialManager(app.getPath('userData'));
  onRequest('auth:loadCredentials', args(), () => credentials.loadCredentials(), 'Load credentials error:');
  onRequest(
    'auth:saveCredentials',
    args(text, text),
    ([email, password]) => credentials.saveCredentials(email, password),
    'Save credentials error:',
  );
  onRequest(
    'auth:clearCredentials',
    args(),
    () => credentials.clearCredentials(),
    'Clear credentials error:',
  );
  onRequest('auth:loginSuccess', args(), swapToMainWindow, 'Login handler error:');
  onRequest(
    'auth:logout',
    args(),
    () => {
      // The token is dropped before tracking and windows are wound up, so that the steps below run
      // with no session token set.
      setSessionToken(undefined);
      finishSession(false);
      swapToLoginWindow();
    },
    '❌ [LOGOUT] Logout handler error:',
  );
  onRequest('auth:endSession', args(text), ([refusedToken]) => endSession(refusedToken));
  onRequest('attendance:getStatus', args(), () => {}, 'Get attendance status error:');
  onSessionEnded(() => finishSession(true));
  console.log('✅ IPC handlers registered for authentication');
}

/**
 * The flag is false after a logout and true when the session service reports the end; tracking
 * receives it unchanged. Clearing the cache is not awaited, so neither way out is held up by it,
 * and a failure is only logged.
 */
function finishSession(isTokenRefused: boolean): void {
  getTrackingManager().endSession(isTokenRefused);
  closeConversations();
  // Pictures and files that the employee has seen are in it.
  session.defaultSession
    .clearCache()
    .catch((error) => console.error('The cache could not be cleared:', String(error)));
}
