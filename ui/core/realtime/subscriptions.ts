import type { Channel, default as Pusher } from 'pusher-js';

export type SubscriptionError = { error?: string; status?: number };

/** The channels of one client, each subscribed once and counted by its holders. */
export class Subscriptions {
  readonly #client: Pick<Pusher, 'subscribe' | 'unsubscribe'>;
  /** A channel that was dropped is gone, though some may still hold it. */
  readonly #held = new Map<string, { channel: Channel | null; holders: number }>();

  constructor(client: Pick<Pusher, 'subscribe' | 'unsubscribe'>) {
    this.#client = client;
  }

  /** Subscribes a channel for the client's life: it stays when all who took it have released it. */
  keep(name: string): Channel {
    return this.#subscribe(name, Number.POSITIVE_INFINITY, (reason) =>
      console.warn('Pusher subscription failed:', name, reason),
    );
  }

  take(name: string): Channel {
    const { channel, holders } = this.#held.get(name) ?? { channel: null, holders: 0 };
    if (channel) {
      this.#held.set(name, { channel, holders: holders + 1 });
      return channel;
    }
    return this.#subscribe(name, holders + 1, (reason) =>
      console.error(`[Pusher] Subscription failed for ${name}:`, reason),
    );
  }

  release(name: string): void {
    const held = this.#held.get(name);
    if (!held || --held.holders > 0) return;
    this.drop(name);
    this.#held.delete(name);
  }

  /** Hears a channel no more, also where somebody still holds it. The next one to take it subscribes it again. */
  drop(name: string): void {
    const held = this.#held.get(name);
    if (!held?.channel) return;
    this.#client.unsubscribe(name);
    held.channel = null;
  }

  holdersOf(name: string): number {
    return this.#held.get(name)?.holders ?? 0;
  }

  get(name: string): Channel | null {
    return this.#held.get(name)?.channel ?? null;
  }

  #subscribe(name: string, holders: number, failed: (reason: unknown) => void): Channel {
    const channel = this.#client.subscribe(name);
    channel.bind('pusher:subscription_error', ({ status, error }: SubscriptionError) =>
      failed(status ?? error),
    );
    this.#held.set(name, { channel, holders });
    return channel;
  }
}
