import type { ChannelAuthorizationCallback, ChannelAuthorizationHandler } from 'pusher-js';
import { appConfig } from '../config';
import { retryDelayMs, sleep } from '../request';

type Authorization = NonNullable<Parameters<ChannelAuthorizationCallback>[1]>;

/** A page has six connections to a host; the screens that fetch after a reconnection need some of them. */
const AT_ONCE = 3;
const LONGEST_PAUSE = 30_000;

/** The permission to hear a channel, or the refusal. Nothing when the API is busy or cannot be reached. */
async function ask(
  token: string,
  socketId: string,
  channelName: string,
): Promise<Authorization | Error | undefined> {
  try {
    const response = await fetch(appConfig.api.pusherAuthUrl, {
      method: 'POST',
      headers: { Authorization: `Bearer ${token}`, Accept: 'application/json' },
      body: new URLSearchParams({ socket_id: socketId, channel_name: channelName }),
      signal: AbortSignal.timeout(appConfig.api.timeout),
    });
    if (response.ok) return await response.json();
    const isBusy = response.status === 429 || response.status >= 500;
    return isBusy ? undefined : new Error(String(response.status));
  } catch {
    return undefined;
  }
}

/**
 * Gets a client's channels authorised, a few at a time however many there are. It asks until the API answers, since a
 * channel that fails is not tried again. When the socket is gone, its channels ask anew for the next one.
 */
export function channelAuthorizer(
  token: string,
  isOpen: (socketId: string) => boolean,
): ChannelAuthorizationHandler {
  const queueFor = (socketId: string) => ({
    socketId,
    waiting: [] as { channelName: string; done: ChannelAuthorizationCallback }[],
    workers: 0,
  });
  let queue = queueFor('');

  async function work({ socketId, waiting }: typeof queue): Promise<void> {
    for (let next = waiting.shift(); next; next = waiting.shift()) {
      let answer = await ask(token, socketId, next.channelName);
      for (let retries = 0; !answer && isOpen(socketId); retries++) {
        await sleep(Math.min(retryDelayMs(retries), LONGEST_PAUSE));
        answer = await ask(token, socketId, next.channelName);
      }
      if (!answer || !isOpen(socketId)) return;
      if (answer instanceof Error) next.done(answer, null);
      else next.done(null, answer);
    }
  }

  return ({ socketId, channelName }, done) => {
    if (queue.socketId !== socketId) queue = queueFor(socketId);
    const mine = queue;
    mine.waiting.push({ channelName, done });
    if (mine.workers === AT_ONCE) return;
    mine.workers++;
    work(mine).finally(() => mine.workers--);
  };
}
