import type { Channel, default as Pusher } from 'pusher-js';
import { createContext, useContext, useEffect, useEffectEvent } from 'react';
import { normalizePayload } from '../request';

/**
 * The window's realtime connection. The value and its functions are new for every client, so an effect that depends
 * on what it uses of them takes and binds its channels again when the client is replaced.
 */
export interface PusherContextValue {
  pusher: Pusher | null;
  isConnected: boolean;
  socketId: string | null;
  /** Counted: a channel stays subscribed until each of its holders has released it. None before there is a client. */
  subscribeToChannel(name: string): Channel | null;
  unsubscribeFromChannel(name: string): void;
  /** Ends a channel whatever its count, as for an employee who may not hear it any more. */
  dropChannel(name: string): void;
  subscribeToConversation(id: string): Channel | null;
  unsubscribeFromConversation(id: string): void;
  subscribeToGroup(id: number | string): Channel | null;
  unsubscribeFromGroup(id: number | string): void;
  subscribeToGroupPresence(id: number | string): Channel | null;
  unsubscribeFromGroupPresence(id: number | string): void;
  subscribeToThread(id: number | string): Channel | null;
  unsubscribeFromThread(id: number | string): void;
  /** The channel if it is subscribed already. */
  getChannel(name: string): Channel | null;
}

export const PusherContext = createContext<PusherContextValue | null>(null);

export function usePusher(): PusherContextValue {
  const value = useContext(PusherContext);
  if (!value) throw new Error('usePusher must be used within a PusherProvider');
  return value;
}

/**
 * Holds a channel for as long as the component is mounted and hears its events by their names, each with its payload.
 * The latest handlers are called; a replaced client is followed.
 */
export function useChannel(name: string | null, handlers: Record<string, (payload: never) => void>): void {
  const { pusher, subscribeToChannel, unsubscribeFromChannel } = usePusher();
  const hear = useEffectEvent((event: string, payload: unknown) => handlers[event]?.(payload as never));

  useEffect(() => {
    const channel = pusher && name && subscribeToChannel(name);
    if (!channel) return;
    const heard = (event: string, payload: unknown) => hear(event, normalizePayload(payload));
    channel.bind_global(heard);
    return () => {
      channel.unbind_global(heard);
      unsubscribeFromChannel(name);
    };
  }, [pusher, name, subscribeToChannel, unsubscribeFromChannel]);
}
