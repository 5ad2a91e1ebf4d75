import { useAuthContext } from '../../core/session';
import { useNotifications } from './use-notifications';

/** Keeps a signed-in employee told of what happens. */
export function NotificationsHost(): null {
  const { employee, loginCompleted } = useAuthContext();
  useNotifications({ userId: employee?.id, enabled: loginCompleted });
  return null;
}
