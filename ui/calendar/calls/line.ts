import type { Channel } from 'pusher-js';
import type { CallLine } from './voice';

interface Ear {
  event: string;
  heard(message: never): void;
  opened(): void;
}

/** Stays while the realtime connection, and with it the channel, is replaced. */
export class ChannelLine implements CallLine {
  readonly #ears = new Set<Ear>();

  /** To be set by the code that holds the channel. */
  channelNow: () => Channel | null = () => null;

  say(event: string, message: object): void {
    const channel = this.channelNow();
    if (channel?.subscribed) channel.trigger(event, message);
  }

  hear(event: string, heard: Ear['heard'], opened: Ear['opened']): () => void {
    const ear = { event, heard, opened };
    this.#ears.add(ear);
    if (this.channelNow()?.subscribed) opened();
    return () => this.#ears.delete(ear);
  }

  /** To be called with every event of the channel that is for those who listen here. */
  readonly take = (event: string, message: unknown): void => {
    for (const ear of this.#ears) if (ear.event === event) ear.heard(message as never);
  };

  /** To be called whenever the channel has been subscribed. */
  readonly open = (): void => {
    for (const ear of this.#ears) ear.opened();
  };
}
