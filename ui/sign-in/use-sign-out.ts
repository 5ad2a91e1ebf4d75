import { desktop } from '../core/desktop';
import { holdOwnWork, useAuthContext } from '../core/session';
import { navigate } from '../core/window/navigation';

/** Ends the session. Going to the sign-in screen is the caller's next step. */
export function useLogout(): () => void {
  const { clearAuth } = useAuthContext();
  return () => {
    try {
      const forgetOwnWork = holdOwnWork();
      clearAuth();
      forgetOwnWork();
    } catch (error) {
      console.error('[LOGOUT] The session could not be cleared:', error);
    }
  };
}

/** Ends the session and leads to the sign-in form. */
export function useSignOut(): () => Promise<void> {
  const logout = useLogout();
  return async () => {
    logout();
    const bridge = desktop();
    // Without the session this window shows the form, should the desktop process not open its own.
    if (bridge) await bridge.auth.logout().catch(() => {});
    else navigate('/login', { replace: true });
  };
}
