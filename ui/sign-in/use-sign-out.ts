import { desktop } from '../core/desktop';
import { navigate } from '../core/window/navigation';
import { useLogin } from './use-login';

/** Ends the session and leads to the sign-in form. */
export function useSignOut(): () => Promise<void> {
  const { logout } = useLogin();
  return async () => {
    await logout();
    const bridge = desktop();
    // Without the session this window shows the form, should the desktop process not open its own.
    if (bridge) await bridge.auth.logout().catch(() => {});
    else navigate('/login', { replace: true });
  };
}
