import { useEffect, useState } from 'react';
import { networkManager } from './network-manager';

/** Whether the interface believes that it is online; draws its user again at every change. */
export function useOnlineStatus(): boolean {
  const [online, setOnline] = useState(() => networkManager.isOnline);
  useEffect(() => networkManager.subscribe(setOnline), []);
  return online;
}
