import { desktop } from '../core/desktop';
import { setWorkspaceSelectionInProgress, sleep } from '../core/request';
import type { AuthContextValue, AuthSession, EmployeeProfile, LoginResult } from '../core/session';
import { saveDeviceSessionId } from './device';
import { fetchAndStoreProfile } from './profile-store';
import { mustSucceed, saveCredentialsIfRemembered } from './remembered';

/** The overlay of the sign-in screen shows at least this long, so that it is never a flash. */
const SHORTEST_SIGN_IN_MS = 1000;

export interface Attempt {
  setAuth: AuthContextValue['setAuth'];
  startedAt: number;
  /** What the employee typed, to be remembered if they wish. */
  credentials?: { email: string; password: string };
  /** Runs when nothing is left to choose. The desktop window may be gone by then. */
  onSuccess?: () => void;
}

/** The session of an employee who has still to choose a workspace. */
const firstStep = (result: LoginResult): AuthSession => ({
  token: result.token,
  employee: result.employee,
  profileData: null,
  pusherConfig: result.pusher,
  chatSettings: result.chat_settings,
  workspaces: result.workspaces,
  currentWorkspace: null,
});

/** Of several workspaces the session itself takes the one that the profile belongs to. */
const withProfile = (result: LoginResult, profile: EmployeeProfile): AuthSession => ({
  ...firstStep(result),
  employee: { ...result.employee, company_id: profile.employee.company_id },
  profileData: profile,
  currentWorkspace: result.workspaces.length === 1 ? result.workspaces[0] : null,
});

/** Opens the main window. The desktop process closes this one meanwhile, so what follows is sure only in a browser. */
export async function openMainWindow(): Promise<void> {
  const bridge = desktop();
  if (!bridge) return;
  await mustSucceed(bridge.auth.loginSuccess());
  // Nothing of the main screen should flash up in a window that is going.
  await sleep(100);
}

/** Writes an accepted sign-in into the session. Returns whether the employee must now choose a workspace. */
export async function completeSignIn(result: LoginResult, attempt: Attempt): Promise<boolean> {
  const { setAuth, startedAt, credentials, onSuccess } = attempt;
  const remember = async () => {
    if (credentials) await saveCredentialsIfRemembered(credentials.email, credentials.password);
  };
  saveDeviceSessionId(result.device?.session_id);
  if (result.requires_workspace_selection) {
    console.log('[WORKSPACE] A workspace must be chosen');
    // Until then an answer 401 does not end the session.
    setWorkspaceSelectionInProgress(true);
    setAuth(firstStep(result));
    await remember();
    return true;
  }
  const profile = await fetchAndStoreProfile(result.token);
  await remember();
  setAuth(withProfile(result, profile));
  await sleep(startedAt + SHORTEST_SIGN_IN_MS - Date.now());
  await openMainWindow();
  onSuccess?.();
  return false;
}
