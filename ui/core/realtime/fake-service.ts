/*
 * Plays the server side of the Pusher protocol inside the page. `install` puts a socket class and
 * an authorising `fetch` in the place of the global ones, so it must run before the client
 * connects. A socket that opens registers itself with the service, and what a test sends goes to
 * the newest of those. Connecting and answering take 10 ms timers, so a test has to advance its
 * clock to see their results.
 */
import { vi } from 'vitest';

type Message = { event: string; channel?: string; data?: Record<string, unknown> };

/** A realtime service and its authorisation, played inside the page for tests with a fake clock. */
export class FakeService {
  /** New sockets fail while it is down. */
  down = false;
  /** Answers each authorisation; a status other than 200 refuses. */
  authorize = async (_channel: string): Promise<number> => 200;
  readonly asked: string[] = [];
  /** Addresses of all sockets so far, the failed ones included. */
  readonly addresses: string[] = [];
  #sockets: FakeSocket[] = [];

  install(): void {
    // Inside the constructor below, `this` is the socket, so the service needs a name of its own.
    const service = this;
    vi.stubGlobal(
      'WebSocket',
      class extends FakeSocket {
        constructor(address: string) {
          super(service);
          service.addresses.push(address);
        }
      },
    );
    vi.stubGlobal('fetch', async (_address: string, { body }: { body: URLSearchParams }) => {
      const channel = String(body.get('channel_name'));
      // Noted before the answer is known, so refused channels are listed too.
      this.asked.push(channel);
      const status = await this.authorize(channel);
      return new Response(JSON.stringify({ auth: `key:${body.get('socket_id')}` }), { status });
    });
  }

  /** The channels of the newest socket. */
  get channels(): string[] {
    return [...(this.#sockets.at(-1)?.channels ?? [])];
  }

  open(socket: FakeSocket): string {
    this.#sockets.push(socket);
    // Counts only sockets that opened: the first gets `1.1`, the next one `2.1`.
    return `${this.#sockets.length}.1`;
  }

  /** Cuts every connection without a goodbye. */
  drop(): void {
    for (const socket of this.#sockets) socket.end();
  }

  send(event: string, data: unknown, channel = 'private-user_7'): void {
    this.#sockets.at(-1)?.receive({ event, channel, data: data as Message['data'] });
  }
}

class FakeSocket {
  onopen?: () => void;
  onclose?: (event: object) => void;
  onmessage?: (event: object) => void;
  readonly channels = new Set<string>();
  #open = false;

  constructor(service: FakeService) {
    // The client sets its handlers after the constructor has returned, so nothing may be reported
    // sooner. `down` is read when the timer ends, not when the socket is made.
    setTimeout(() => {
      if (service.down) return this.onclose?.({ code: 1006, wasClean: false });
      this.#open = true;
      this.onopen?.();
      const socket_id = service.open(this);
      this.receive({ event: 'pusher:connection_established', data: { socket_id, activity_timeout: 120 } });
    }, 10);
  }

  receive(message: Message): void {
    if (this.#open) this.onmessage?.({ data: JSON.stringify(message) });
  }

  send(text: string): void {
    const { event, data }: Message = JSON.parse(text);
    const channel = String(data?.channel);
    if (event === 'pusher:ping') setTimeout(() => this.receive({ event: 'pusher:pong' }), 10);
    if (event === 'pusher:unsubscribe') this.channels.delete(channel);
    if (event !== 'pusher:subscribe') return;
    this.channels.add(channel);
    setTimeout(
      () => this.receive({ event: 'pusher_internal:subscription_succeeded', channel, data: {} }),
      10,
    );
  }

  end(): void {
    if (!this.#open) return;
    // Closed before it is reported, so answers still waiting on a timer are discarded and a
    // `close` from within the handler does nothing.
    this.#open = false;
    this.onclose?.({ code: 1006, wasClean: false });
  }

  close(): void {
    this.end();
  }
}
