/** The realtime service: the Pusher Channels protocol, with channels authorised by the employee API. */
import { createHmac, randomBytes, randomInt, timingSafeEqual } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';

/**
 * The keys are spelled as they travel: a member is serialised into `channel_data` and parsed back
 * from it without renaming.
 */
interface Member {
  user_id: string;
  user_info: object;
}

interface Frame {
  event: string;
  channel?: string;
  data: unknown;
}

/**
 * A connection gets its id in `accept`, has channels signed for that id by `authorise`, and enters
 * `channels` through `subscribe`. `emit` reads all three maps, and the close handler removes the
 * connection from each of them.
 */
export class Realtime {
  private readonly server = new WebSocketServer({ noServer: true });
  /**
   * Made anew for each instance, so a signature handed out by one instance does not pass in
   * another.
   */
  private readonly secret = randomBytes(32);
  /** Socket ids by connection. */
  private readonly connections = new Map<WebSocket, string>();
  /** The one for whom a connection was authorised, by its socket id. */
  private readonly users = new Map<string, string>();
  /** Subscribers by channel; on a presence channel each is a member. */
  private readonly channels = new Map<string, Map<WebSocket, Member | null>>();

  constructor(private readonly appKey: string) {}

  /** Admits a socket to a private or presence channel; the client hands the result back when it subscribes. */
  authorise(socketId: string, channel: string, member: Member) {
    this.users.set(socketId, member.user_id);
    if (!channel.startsWith('presence-')) return { auth: this.signature(socketId, channel) };
    // The client must return exactly this text, because `subscribe` computes the signature again
    // over the text it receives. Another order of keys would already fail.
    const channel_data = JSON.stringify(member);
    return { auth: this.signature(socketId, channel, channel_data), channel_data };
  }

  /** Sends an event to all subscribers of a channel but one connection, or all those of one user. */
  emit(
    channel: string,
    event: string,
    data: unknown,
    { except, exceptUser, sender }: { except?: WebSocket; exceptUser?: string; sender?: string } = {},
  ): void {
    // The protocol carries data as text inside the message.
    const message = JSON.stringify({ event, channel, data: JSON.stringify(data), user_id: sender });
    // A channel without subscribers has no entry, so nothing is sent. A connection that was never
    // authorised has no known user and therefore still receives events sent with `exceptUser`.
    for (const socket of this.channels.get(channel)?.keys() ?? []) {
      const user = this.users.get(this.connections.get(socket) ?? '');
      if (socket !== except && (!exceptUser || user !== exceptUser)) socket.send(message);
    }
  }

  accept(request: IncomingMessage, stream: Duplex, head: Buffer): void {
    this.server.handleUpgrade(request, stream, head, (socket) => {
      // The question mark ends the key: with the key `abc`, `/app/abcd?` does not match. The
      // handshake is completed before this check so that the client can be told the reason in a
      // protocol message.
      if (!request.url?.startsWith(`/app/${this.appKey}?`)) {
        send(socket, { event: 'pusher:error', data: { code: 4001, message: 'Application does not exist' } });
        socket.close(4001);
        return;
      }
      const id = `${randomInt(1e9)}.${randomInt(1e9)}`;
      this.connections.set(socket, id);
      socket.on('message', (text) => {
        try {
          // Whatever parsing or handling throws is answered with an error event, and the
          // connection stays open.
          this.receive(socket, id, JSON.parse(String(text)));
        } catch (error) {
          send(socket, { event: 'pusher:error', data: { code: null, message: String(error) } });
        }
      });
      socket.on('close', () => {
        this.connections.delete(socket);
        this.users.delete(id);
        // `leave` may delete the channel being visited, which iterating over a Map allows. It does
        // nothing for channels this socket had not joined.
        for (const channel of this.channels.keys()) this.leave(socket, channel);
      });
      // A broken connection also closes, which is all that matters here.
      socket.on('error', () => {});
      send(socket, {
        event: 'pusher:connection_established',
        data: { socket_id: id, activity_timeout: 120 },
      });
    });
  }

  /** How many connections listen to each channel. */
  listeners(): Record<string, number> {
    // Counts connections, not people: one person with two windows counts as 2.
    return Object.fromEntries([...this.channels].map(([channel, { size }]) => [channel, size]));
  }

  /** Breaks every connection, as a lost network does. */
  cut(): void {
    // There is no closing handshake, but each socket still raises `close`, and that handler clears
    // the maps.
    for (const socket of this.connections.keys()) socket.terminate();
  }

  /**
   * The signed text is `<socket id>:<channel>`, with `:<channel_data>` added for a presence
   * channel. `authorise` and `subscribe` must pass the parts in the same order.
   */
  private signature(...parts: string[]): string {
    return `${this.appKey}:${createHmac('sha256', this.secret).update(parts.join(':')).digest('hex')}`;
  }

  private receive(socket: WebSocket, id: string, { event, channel, data }: Frame): void {
    const about = data as { channel: string; auth?: string; channel_data?: string };
    if (event === 'pusher:ping') send(socket, { event: 'pusher:pong', data: {} });
    else if (event === 'pusher:subscribe') this.subscribe(socket, id, about);
    else if (event === 'pusher:unsubscribe') this.leave(socket, about.channel);
    else if (event.startsWith('client-') && channel && !isPublic(channel)) {
      // A client event is passed on only if its sender has joined the channel; otherwise it is
      // dropped without an answer. On a private channel the member is null, so the message carries
      // no `user_id`.
      const subscribers = this.channels.get(channel);
      if (subscribers?.has(socket))
        this.emit(channel, event, data, { except: socket, sender: subscribers.get(socket)?.user_id });
    }
  }

  private subscribe(
    socket: WebSocket,
    id: string,
    { channel, auth = '', channel_data }: { channel: string; auth?: string; channel_data?: string },
  ): void {
    const signed = channel_data === undefined ? [id, channel] : [id, channel, channel_data];
    if (!isPublic(channel) && !equal(auth, this.signature(...signed))) {
      const data = { type: 'AuthError', error: 'Invalid signature', status: 401 };
      send(socket, { event: 'pusher:subscription_error', channel, data });
      return;
    }
    const subscribers = this.channels.get(channel) ?? new Map<WebSocket, Member | null>();
    this.channels.set(channel, subscribers);
    const member: Member | null = channel_data ? JSON.parse(channel_data) : null;
    // This must be worked out before the socket is added, or the member would find itself. If user
    // 101 already has one window here, a second one is not new and nobody is told.
    const isNew = member && ![...subscribers.values()].some((other) => other?.user_id === member.user_id);
    subscribers.set(socket, member);
    // The newcomer is already in the map, so the list it receives includes itself. The others hear
    // of it afterwards.
    send(socket, {
      event: 'pusher_internal:subscription_succeeded',
      channel,
      data: member ? { presence: presenceOf(subscribers) } : {},
    });
    if (isNew) this.emit(channel, 'pusher_internal:member_added', member, { except: socket });
  }

  private leave(socket: WebSocket, channel: string): void {
    const subscribers = this.channels.get(channel);
    const member = subscribers?.get(socket);
    subscribers?.delete(socket);
    // Empty channels are dropped, so `listeners` does not report them and a later subscriber
    // starts a new map.
    if (subscribers?.size === 0) this.channels.delete(channel);
    // Other windows of the same person may still be there.
    if (member && ![...(subscribers?.values() ?? [])].some((other) => other?.user_id === member.user_id))
      this.emit(channel, 'pusher_internal:member_removed', { user_id: member.user_id });
  }
}

const isPublic = (channel: string) => !/^(private|presence)-/.test(channel);

/**
 * `timingSafeEqual` throws on inputs of different size, so the lengths are compared first.
 */
const equal = (one: string, other: string) =>
  one.length === other.length && timingSafeEqual(Buffer.from(one), Buffer.from(other));

/**
 * Keying by `user_id` folds the windows of one person together: three connections of two people
 * give a count of 2.
 */
function presenceOf(subscribers: Map<WebSocket, Member | null>) {
  const hash: Record<string, object> = {};
  for (const member of subscribers.values()) if (member) hash[member.user_id] = member.user_info;
  return { ids: Object.keys(hash), hash, count: Object.keys(hash).length };
}

/**
 * Like `emit`, this turns the data into text before the whole message; a frame without a channel
 * simply lacks that key.
 */
const send = (socket: WebSocket, { event, channel, data }: Frame) =>
  socket.send(JSON.stringify({ event, channel, data: JSON.stringify(data) }));
