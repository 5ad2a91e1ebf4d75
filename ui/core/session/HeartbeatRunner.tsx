import { useEffect } from 'react';
import { useAuthContext } from './context';
import { heartbeatService } from './heartbeat';

/** Keeps the heartbeat going while the page is signed in. */
export function HeartbeatRunner(): null {
  const { loginCompleted, token } = useAuthContext();
  useEffect(() => {
    if (!loginCompleted || !token) return;
    heartbeatService.start(() => token);
    return () => heartbeatService.stop();
  }, [loginCompleted, token]);
  return null;
}
