/*
 * Builds the object through which a page talks to the desktop process. Tables of groups, member
 * names and channels are turned into functions: requests go out through `invoke`, while listeners
 * and subscriptions hang on incoming events. The generic `invoke` and `events` take a channel from
 * the page and check it against a list first. Replies that arrive before anybody listens are held
 * for the first subscriber.
 */
import type { IpcRenderer, IpcRendererEvent } from 'electron';
import {
  type DesktopBridge,
  type EventChannel,
  INVOKE_CHANNELS,
  LISTENER_MEMBERS,
  REQUEST_MEMBERS,
  type RequestChannel,
  SUBSCRIBABLE_EVENTS,
  SUBSCRIPTION_MEMBERS,
} from '../../bridge';
import type { PageSetup } from './page-setup';

type Ipc = Pick<IpcRenderer, 'invoke' | 'on' | 'removeListener'>;
type Callback = (...payload: unknown[]) => void;
/**
 * By group name, then by member name; `C` is the kind of channel a member may use.
 */
type Tables<C> = Record<string, Record<string, C>>;

const ANSWERS: EventChannel = 'notification:reply';

/** The packaged assets lie beside the interface. */
const getAssetPath = (path: string): string => `/assets/${path.replace(/^\//, '').replace(/^assets\//, '')}`;

/**
 * The bridge of the contract, on top of Electron's messages to the desktop process. A callback is another function each
 * time that it crosses from the page; `isSame` compares two of them in there.
 */
export function makeBridge(
  ipc: Ipc,
  setup: PageSetup,
  isSame: (a: Callback, b: Callback) => boolean,
): DesktopBridge {
  const request =
    (channel: RequestChannel) =>
    (...args: unknown[]) =>
      ipc.invoke(channel, ...args);

  /** What was written into notices before the page had loaded what sends it: nobody writes it again. */
  const written: unknown[][] = [];
  // Kept under a name because `removeListener` needs the same function again.
  const keepWritten = (_event: IpcRendererEvent, ...payload: unknown[]) => written.push(payload);
  ipc.on(ANSWERS, keepWritten);

  const subscription = (channel: EventChannel) => (callback: Callback) => {
    const listener = (_event: IpcRendererEvent, ...payload: unknown[]) => callback(...payload);
    ipc.on(channel, listener);
    if (channel === ANSWERS) {
      // From the first subscriber on nothing is held any more. `splice(0)` empties the list as it
      // is read, so a later subscriber does not get old replies again. The callback may thus run
      // before the caller has the function that ends the subscription.
      ipc.removeListener(channel, keepWritten);
      for (const payload of written.splice(0)) callback(...payload);
    }
    return () => {
      ipc.removeListener(channel, listener);
    };
  };

  // Like `subscription`, but gives the page no function to end it.
  const listener = (channel: EventChannel) => (callback: Callback) => {
    subscription(channel)(callback);
  };

  // Generic subscriptions, kept because `removeListener` gets the page's callback, while the one
  // registered with `ipc` is a wrapper around it.
  const subscribed = new Set<{ channel: EventChannel; callback: Callback; end(): void }>();

  const members = <C extends string>(group: string, table: Tables<C>, make: (channel: C) => unknown) =>
    Object.fromEntries(Object.entries(table[group] ?? {}).map(([name, channel]) => [name, make(channel)]));

  // The groups come from `REQUEST_MEMBERS` alone, so a group has to be named there for its
  // listeners to appear. Where a name occurs twice in a group, the later table wins.
  const groups = Object.fromEntries(
    Object.keys(REQUEST_MEMBERS).map((group) => [
      group,
      {
        ...members(group, REQUEST_MEMBERS, request),
        ...members(group, LISTENER_MEMBERS, listener),
        ...members(group, SUBSCRIPTION_MEMBERS, subscription),
      },
    ]),
  );

  return {
    ...groups,
    app: {
      ...groups.app,
      // `||` also replaces an empty version, not just a missing one.
      getVersion: async () => (await ipc.invoke('app:getVersion'))?.version || '1.0.0',
    },
    platform: process.platform,
    cpuCores: setup.cpuCores,
    versions: {
      node: process.versions.node,
      chrome: process.versions.chrome,
      electron: process.versions.electron,
    },
    servers: setup.servers,
    getAssetPath,
    // Being `async`, it turns the error for an unknown channel into a rejected promise.
    invoke: async (channel: RequestChannel, ...args: unknown[]) => {
      if (!INVOKE_CHANNELS.some((offered) => offered === channel)) {
        throw new Error(`The desktop bridge does not offer ${channel}`);
      }
      return ipc.invoke(channel, ...args);
    },
    events: {
      on(channel: EventChannel, callback: Callback) {
        // An unknown event does not throw: the caller gets an end function that does nothing.
        if (!SUBSCRIBABLE_EVENTS.some((offered) => offered === channel)) return () => {};
        // Generic callbacks expect an event object first. They get an empty one in place of
        // Electron's, then the first value of the payload.
        const stop = subscription(channel)((payload) => callback({}, payload));
        const entry = {
          channel,
          callback,
          end() {
            subscribed.delete(entry);
            stop();
          },
        };
        subscribed.add(entry);
        return entry.end;
      },
      removeListener(channel: EventChannel, callback: Callback) {
        // Ends one subscription at a time, the oldest first: a callback that was added twice has
        // to be removed twice.
        [...subscribed].find((one) => one.channel === channel && isSame(one.callback, callback))?.end();
      },
    },
  } as unknown as DesktopBridge;
}
