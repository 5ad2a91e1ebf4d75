import { useState } from 'react';
import { requestPermission } from './show';

/** Undefined where there is nothing to permit. */
const read = () => ('Notification' in window ? Notification.permission : undefined);

/** Whether the system may show notices, and the operation that asks for it. */
export function usePermission() {
  const [permission, setPermission] = useState(read);
  async function ask(): Promise<void> {
    await requestPermission();
    setPermission(read());
  }
  return { permission, ask };
}
