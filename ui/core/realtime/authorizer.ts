import type { ChannelAuthorizationCallback, ChannelAuthorizationHandler } from 'pusher-js';
import { appConfig } from '../config';
import { retryDelayMs, sleep } from '../request';

type Authorization = NonNullable<Parameters<ChannelAuthorizationCallback>[1]>;

/** A page has six connections to a host; the screens that fetch after a reconnection need some of them. */
const AT_ONCE = 3;
const LONGEST_PAUSE = 30_000;

/** The permission to hear a channel, or the refusal. Nothing when the API is busy or cannot be reached. */
async function requestPermission(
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

interface Request {
  channelName: string;
  done: ChannelAuthorizationCallback;
  retries: number;
}

/**
 * Gets a client's channels authorised, a few at a time however many there are: first those with the most holders, as the
 * open chat has beside the list of all. Each request is repeated until the API answers, since a channel that fails is not
 * tried again. When the socket is gone, its channels are authorised anew for the next one.
 */
export function channelAuthorizer(
  token: string,
  isOpen: (socketId: string) => boolean,
  holdersOf: (channelName: string) => number,
): ChannelAuthorizationHandler {
  const queueFor = (socketId: string) => ({ socketId, waiting: [] as Request[], workers: 0 });
  let current = queueFor('');

  function takeNext({ waiting }: typeof current): Request | undefined {
    const holders = waiting.map(({ channelName }) => holdersOf(channelName));
    return waiting.splice(holders.indexOf(Math.max(...holders)), 1)[0];
  }

  async function work(queue: typeof current): Promise<void> {
    for (let next = takeNext(queue); next; next = takeNext(queue)) {
      const request = next;
      const answer = await requestPermission(token, queue.socketId, request.channelName);
      if (!isOpen(queue.socketId)) return;
      if (answer instanceof Error) request.done(answer, null);
      else if (answer) request.done(null, answer);
      else {
        const pause = Math.min(retryDelayMs(request.retries++), LONGEST_PAUSE);
        sleep(pause).then(() => isOpen(queue.socketId) && enter(queue, request));
      }
    }
  }

  function enter(queue: typeof current, request: Request): void {
    queue.waiting.push(request);
    if (queue.workers === AT_ONCE) return;
    queue.workers++;
    work(queue).finally(() => queue.workers--);
  }

  return ({ socketId, channelName }, done) => {
    if (current.socketId !== socketId) current = queueFor(socketId);
    enter(current, { channelName, done, retries: 0 });
  };
}
