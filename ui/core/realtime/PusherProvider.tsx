/*
 * Keeps one realtime connection per complete session and offers it to the screens through a
 * context. An effect hands the session to `connectSession`, which waits for the page to rest,
 * loads the client and reports back through two state setters: one for the connection, one for the
 * socket's id. From the connection come the channel functions, made anew with each one. A changed
 * token, employee or company ends the old connection before the next begins.
 */
import { type ReactNode, useEffect, useMemo, useRef, useState } from 'react';
import { fire } from '../events';
import { loadPart } from '../on-demand';
import type { PusherConfig } from '../session/types';
import { SESSION } from '../storage/keys';
import { local } from '../storage/local';
import { whenAtRest } from '../window/at-rest';
import type { Connection } from './connection';
import { PusherContext, type PusherContextValue } from './context';
import { PUSHER_CHANNELS } from './names';
import { ResumeNotices } from './resume';

type ChannelFunctions = Omit<PusherContextValue, 'pusher' | 'isConnected' | 'socketId'>;

/**
 * Without a connection, subscribing gives null and releasing does nothing. The functions stay
 * bound to the connection they were made for, so a late release cannot touch the holders of its
 * successor.
 */
function channelFunctions(connection: Connection | null, employeeId?: number): ChannelFunctions {
  const subscriptions = connection?.subscriptions;
  const subscribe = (name: string) => {
    if (subscriptions) return subscriptions.take(name);
    if (employeeId) console.warn(`[Pusher][User:${employeeId}] Cannot subscribe - Pusher not initialized`);
    return null;
  };
  const release = (name: string) => subscriptions?.release(name);
  return {
    subscribeToChannel: subscribe,
    unsubscribeFromChannel: release,
    dropChannel: (name) => subscriptions?.drop(name),
    subscribeToConversation: (id) => subscribe(PUSHER_CHANNELS.conversation(id)),
    unsubscribeFromConversation: (id) => release(PUSHER_CHANNELS.conversation(id)),
    subscribeToGroup: (id) => subscribe(PUSHER_CHANNELS.group(id)),
    unsubscribeFromGroup: (id) => release(PUSHER_CHANNELS.group(id)),
    subscribeToGroupPresence: (id) => subscribe(PUSHER_CHANNELS.groupPresence(id)),
    unsubscribeFromGroupPresence: (id) => release(PUSHER_CHANNELS.groupPresence(id)),
    subscribeToThread: (id) => subscribe(PUSHER_CHANNELS.thread(id)),
    unsubscribeFromThread: (id) => release(PUSHER_CHANNELS.thread(id)),
    getChannel: (name) => subscriptions?.get(name) ?? null,
  };
}

function storedConfig(): PusherConfig | null {
  try {
    // A missing entry is parsed as 'null', and the client then takes its default key and cluster.
    return JSON.parse(local.get(SESSION.pusherConfig) ?? 'null');
  } catch (error) {
    console.error('[Pusher] pusher_config could not be read:', error);
    return null;
  }
}

interface ConnectionOfSession {
  token: string;
  employeeId: number;
  companyId: number;
  notices: ResumeNotices;
  onSocket(id: string | null): void;
  onOpen(connection: Connection | null): void;
}

/**
 * Opens the connection of a session as soon as the page is at rest, until the returned operation ends it. It stands outside
 * the component: the client holds what is made here, and in there that would hold the former client, and this the one before.
 */
function connectSession({ token, onOpen, ...settings }: ConnectionOfSession): () => void {
  let ended = false;
  let opened: Connection | undefined;
  // Counts the start as an interruption, so that the first connection is announced like a regained
  // one.
  settings.notices.interrupted();
  const connect = async () => {
    const [{ createPusherClient }, { openConnection }] = await loadPart(() =>
      Promise.all([import('./client'), import('./connection')]),
    );
    // Read at each call, because the client needs this function before `opened` is assigned; until
    // then every channel has 0 holders.
    const holdersOf = (name: string) => opened?.subscriptions.holdersOf(name) ?? 0;
    // The session may have ended during the loading, when there was nothing to close yet; a client
    // made now would never be closed.
    if (ended) return;
    opened = openConnection(createPusherClient(token, storedConfig(), holdersOf), settings);
    onOpen(opened);
  };
  const stayAway = whenAtRest(() =>
    connect().catch((error) =>
      console.error(`[Pusher][User:${settings.employeeId}] The client could not be loaded:`, error),
    ),
  );
  // Closing disconnects the client, which reports the lost socket through `onSocket`; then the
  // screens get null in place of the connection.
  return () => {
    ended = true;
    stayAway();
    opened?.close();
    onOpen(null);
  };
}

interface PusherProviderProps {
  user: { id: number; company_id?: number } | null;
  token: string | null;
  loginCompleted: boolean;
  children: ReactNode;
}

/**
 * Holds the window's realtime connection while there is a complete session. The first screen comes before it: what
 * happens until the connection stands is requested then, as after a lost one.
 */
export function PusherProvider({ user, token, loginCompleted, children }: PusherProviderProps) {
  const [connection, setConnection] = useState<Connection | null>(null);
  const [socketId, setSocketId] = useState<string | null>(null);
  // Made once per provider and shared by successive connections.
  const [notices] = useState(() => new ResumeNotices((detail) => fire('pusher:resumed', detail)));
  const wasOpen = useRef(false);
  const employeeId = user?.id;
  const companyId = user?.company_id;

  // Depends on the ids, not on the user object, so a refreshed user with the same ids keeps the
  // connection.
  useEffect(() => {
    if (!token || !employeeId || !companyId || !loginCompleted) {
      // Logs the end of a session that had been complete, not a first render without one. If the
      // user is gone too, nothing is logged.
      if (wasOpen.current && employeeId) {
        console.log(`[Pusher][User:${employeeId}] User logged out or incomplete login, disconnecting...`);
      }
      wasOpen.current = false;
      return;
    }
    console.log(`[Pusher][User:${employeeId}] Starting Pusher connection (company: ${companyId})`);
    wasOpen.current = true;
    return connectSession({
      token,
      employeeId,
      companyId,
      notices,
      onSocket: setSocketId,
      onOpen: setConnection,
    });
  }, [token, employeeId, companyId, loginCompleted, notices]);

  // A dropped socket leaves the connection in place, so these keep their identity and effects that
  // depend on them do not subscribe again.
  const functions = useMemo(() => channelFunctions(connection, employeeId), [connection, employeeId]);
  const value = useMemo(
    () => ({ pusher: connection?.client ?? null, isConnected: socketId !== null, socketId, ...functions }),
    [connection, socketId, functions],
  );
  return <PusherContext value={value}>{children}</PusherContext>;
}
