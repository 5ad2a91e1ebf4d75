import type { ReactNode } from 'react';
import { PusherContext, type PusherContextValue } from './context';

const NOT_CONNECTED: PusherContextValue = {
  pusher: null,
  isConnected: false,
  socketId: null,
  subscribeToChannel: () => null,
  unsubscribeFromChannel: () => {},
  subscribeToConversation: () => null,
  unsubscribeFromConversation: () => {},
  subscribeToGroup: () => null,
  unsubscribeFromGroup: () => {},
  subscribeToGroupPresence: () => null,
  unsubscribeFromGroupPresence: () => {},
  subscribeToThread: () => null,
  unsubscribeFromThread: () => {},
  getChannel: () => null,
};

interface PusherProviderProps {
  user: { id: number; company_id?: number } | null;
  token: string | null;
  loginCompleted: boolean;
  children: ReactNode;
}

export function PusherProvider({ children }: PusherProviderProps) {
  return <PusherContext value={NOT_CONNECTED}>{children}</PusherContext>;
}
