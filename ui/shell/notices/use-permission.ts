import { useState } from 'react';
import { requestPermission as requestFromSystem } from '../../core/notifications/show';

/** Undefined where there is nothing to permit. */
const read = () => ('Notification' in window ? Notification.permission : undefined);

/** Whether the system may show notices, and the operation that requests it. */
export function usePermission() {
  const [permission, setPermission] = useState(read);
  async function requestPermission(): Promise<void> {
    await requestFromSystem();
    setPermission(read());
  }
  return { permission, requestPermission };
}
