import Pusher from 'pusher-js';
import { servers } from '../config';
import type { PusherConfig } from '../session/types';
import { channelAuthorizer } from './authorizer';

/** The hosted realtime service. What the sign-in names takes the place of the application's key and the cluster. */
const PUSHER_OPTIONS = { appKey: '74a1f0c2d95be8360b17', cluster: 'ap1' };

/** A realtime service of one's own; only on this machine it speaks without TLS. */
function ownService(address: string) {
  const { hostname, port } = new URL(`http://${address}`);
  const forceTLS = !['127.0.0.1', 'localhost'].includes(hostname);
  return { wsHost: hostname, wsPort: Number(port), wssPort: Number(port), forceTLS };
}

/** The library keeps every client that was ever made, in a list and as a listener to the network. A window has one. */
function forgetFormerClients(library: typeof Pusher): void {
  library.instances = [];
  library.Runtime.getNetwork().unbind();
}

/** A client that connects at once. The token is its own for life: a new token needs a new client. */
export function createPusherClient(
  token: string,
  config?: PusherConfig | null,
  holdersOf = (_channelName: string) => 1,
): Pusher {
  forgetFormerClients(Pusher);
  const client: Pusher = new Pusher(config?.app_key || PUSHER_OPTIONS.appKey, {
    cluster: config?.app_cluster || PUSHER_OPTIONS.cluster,
    forceTLS: true,
    ...(servers.realtime ? ownService(servers.realtime) : {}),
    enabledTransports: ['ws'],
    // A machine that wakes up may hold a connection that is dead without having been closed.
    activityTimeout: 30_000,
    pongTimeout: 10_000,
    channelAuthorization: {
      customHandler: channelAuthorizer(
        token,
        (socketId) => client.connection.state === 'connected' && client.connection.socket_id === socketId,
        holdersOf,
      ),
    },
  });
  return client;
}
