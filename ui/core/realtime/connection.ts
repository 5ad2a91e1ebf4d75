import type { default as Pusher } from 'pusher-js';
import { networkManager } from '../network';
import { onReturn } from '../window/returns';
import { PUSHER_CHANNELS } from './names';
import type { ResumeNotices } from './resume';
import { Subscriptions } from './subscriptions';
import { relay } from './window-events';

export interface Connection {
  client: Pusher;
  subscriptions: Subscriptions;
  close(): void;
}

interface ConnectionSettings {
  employeeId: number;
  companyId: number;
  notices: ResumeNotices;
  /** Hears the id of every new socket, and null when it is lost. */
  onSocket(id: string | null): void;
}

/** Makes a new client the connection of the window: its default channels, its events and its recovery. */
export function openConnection(
  client: Pusher,
  { employeeId, companyId, notices, onSocket }: ConnectionSettings,
): Connection {
  const tag = `[Pusher][User:${employeeId}]`;
  const { connection } = client;

  connection.bind('state_change', ({ previous, current }: { previous: string; current: string }) => {
    if (current === 'connected') {
      // Before anybody is told to request what they missed: without a network nothing is sent.
      networkManager.confirm();
      onSocket(connection.socket_id);
      console.log(`${tag} Connected: ${connection.socket_id}`);
      return;
    }
    onSocket(null);
    // After a drop the client goes straight back to connecting, and says no more of it than this.
    if (previous === 'connected') notices.interrupted();
    if (current === 'connecting') return;
    notices.interrupted();
    console.warn(`${tag} State: ${previous} -> ${current}`);
    if (current === 'disconnected') console.log(`${tag} Disconnected`);
  });
  connection.bind('connecting', () => {
    // A channel that was released while it was being subscribed would come back with the next connection.
    for (const channel of client.allChannels()) {
      if (channel.subscriptionCancelled) client.unsubscribe(channel.name);
    }
  });
  connection.bind('error', (error: { type?: string; data?: { code?: number } }) =>
    console.error(`${tag} Connection error:`, error.data?.code ?? error.type ?? error),
  );
  // The client's own handler for all events leaves out those of membership.
  connection.bind('message', ({ event, data, channel }: { event: string; data: unknown; channel?: string }) =>
    relay(event, data, channel),
  );

  const subscriptions = new Subscriptions(client);
  const names = [
    PUSHER_CHANNELS.userControl(employeeId),
    PUSHER_CHANNELS.messageReaction(employeeId),
    PUSHER_CHANNELS.messageMention(employeeId),
    PUSHER_CHANNELS.employeeNotifications(employeeId),
    PUSHER_CHANNELS.activity(employeeId),
    PUSHER_CHANNELS.company(companyId),
    PUSHER_CHANNELS.companyPublic(companyId),
    PUSHER_CHANNELS.taskAssigned(companyId),
  ];
  console.log(`${tag} Subscribing to ${names.length} channels`);
  const channels = names.map((name) => subscriptions.keep(name));
  const [own] = channels;

  // What is fetched before all of them are heard could miss what comes in between.
  function listen(): void {
    const isWhole = own?.subscribed && !channels.some(({ subscriptionPending }) => subscriptionPending);
    if (!isWhole) notices.connecting();
    else if (notices.connected()) console.log(`${tag} Reconnected — dispatching resume catch-up`);
  }
  for (const channel of channels) {
    channel.bind('pusher:subscription_succeeded', listen);
    channel.bind('pusher:subscription_error', listen);
  }

  function reconnect(): void {
    const { state } = connection;
    if (state === 'connected') return;
    console.log(`${tag} Reconnecting from the state "${state}"`);
    // An unavailable service is tried again only every minute or so, and asking to connect would not hasten it.
    if (state === 'unavailable') client.disconnect();
    client.connect();
  }

  const ends = [
    onReturn((awayMs) => {
      const { state } = connection;
      reconnect();
      notices.returned(state, awayMs);
    }),
    networkManager.subscribe((isOnline) => {
      if (!isOnline) return notices.interrupted();
      reconnect();
      listen();
    }),
  ];

  return {
    client,
    subscriptions,
    close() {
      console.log(`${tag} Disconnecting`);
      for (const end of ends) end();
      client.disconnect();
      notices.cancel();
    },
  };
}
