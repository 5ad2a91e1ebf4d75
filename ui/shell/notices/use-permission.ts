import { useEffect, useState } from 'react';
import { desktop } from '../../core/desktop';
import { requestPermission as requestFromSystem } from '../../core/notifications/show';
import { onReturn } from '../../core/window/returns';

/** Undefined where there is nothing to permit. */
const read = () => ('Notification' in window ? Notification.permission : undefined);

/** To its own pages the desktop application permits everything; whether anything is shown, the system decides. */
async function readFromSystem(): Promise<NotificationPermission | undefined> {
  const answer = await desktop()
    ?.notification.getPermission()
    .catch(() => undefined);
  return answer?.success && !answer.isAllowed ? 'denied' : read();
}

/** Whether the system may show notices, and the operation that requests it. */
export function usePermission() {
  const [permission, setPermission] = useState(read);
  useEffect(() => {
    const look = () => void readFromSystem().then(setPermission);
    look();
    // The employee may come from the system's settings.
    return onReturn(look);
  }, []);
  async function requestPermission(): Promise<void> {
    await requestFromSystem();
    setPermission(await readFromSystem());
  }
  return { permission, requestPermission };
}
