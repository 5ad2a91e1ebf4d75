/** Runs in an isolated world before the page's first script, and gives the preload script its part of Electron. */
import type * as Electron from 'electron';
import { strict } from '../strict-object';
import { fromChromium } from './addresses';
import { makeCodec } from './codec';
import type { FromPage, PageSettings, ToPage } from './messages';
import { noticeEvents, type PageNotice } from './notification';
import { cut, joinPieces } from './pieces';
import { openWorldChannel } from './world-channel';

declare const settings: PageSettings;
/**
 * The text of the preload script, wrapped as a function by `PreloadLink.install`. Its parameters
 * hide the globals of the same names, such as `location`.
 */
declare const preload: (
  require: (id: string) => unknown,
  process: object,
  module: object,
  exports: object,
  location: object,
) => void;

type Listener = Parameters<Electron.IpcRenderer['on']>[1];

/** Newer than the type library. */
interface Base64 {
  fromBase64(text: string): Uint8Array<ArrayBuffer>;
}

const notices = noticeEvents(settings.secret);
/**
 * The outbox is a binding that the desktop process adds to this world; the inbox is set in
 * `connect` for that process to call.
 */
const world = globalThis as unknown as Record<string, (text: string) => void>;
const codec = makeCodec({
  encode: (bytes) => (bytes as Uint8Array & { toBase64(): string }).toBase64(),
  decode: (text) => (Uint8Array as unknown as Base64).fromBase64(text),
});

function connect() {
  const post = world[settings.outbox] as (text: string) => void;
  const send = (message: FromPage) => {
    // The whole message is packed before the first piece leaves, so a value that cannot be copied
    // throws with nothing sent.
    for (const piece of cut(codec.pack(message))) post(piece);
  };
  const listeners = new Map<string, { listener: Listener; once: boolean }[]>();
  const requests = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>();
  let lastId = 0;

  const add = (channel: string, listener: Listener, once: boolean) => {
    // Each change stores a new list, so a delivery in progress goes on over the list it began
    // with, even if a listener adds or removes one.
    listeners.set(channel, [...(listeners.get(channel) ?? []), { listener, once }]);
    return ipcRenderer;
  };
  const remove = (channel: string, listener: Listener) => {
    listeners.set(
      channel,
      (listeners.get(channel) ?? []).filter((entry) => entry.listener !== listener),
    );
    return ipcRenderer;
  };

  const ipcRenderer = strict('ipcRenderer', {
    invoke: (channel: string, ...args: unknown[]) =>
      new Promise((resolve, reject) => {
        const id = ++lastId;
        // A throw from packing rejects the promise and skips the next line, so no request is left
        // waiting for an answer.
        send({ kind: 'invoke', id, channel, args, url: location.href });
        requests.set(id, { resolve, reject });
      }),
    send: (channel: string, ...args: unknown[]) => send({ kind: 'send', channel, args, url: location.href }),
    on: (channel: string, listener: Listener) => add(channel, listener, false),
    once: (channel: string, listener: Listener) => add(channel, listener, true),
    off: remove,
    removeListener: remove,
  });

  // `PreloadLink.post` calls this global once for each piece, and the pieces must come in order to
  // form a text again.
  world[settings.inbox] = joinPieces((text) => {
    const message = codec.unpack(text) as ToPage;
    if (message.kind === 'event') {
      for (const { listener, once } of listeners.get(message.channel) ?? []) {
        // Removed before the call, so the listener is gone even if it throws.
        if (once) remove(message.channel, listener);
        listener({ sender: ipcRenderer } as unknown as Electron.IpcRendererEvent, ...message.args);
      }
      return;
    }
    if (message.kind === 'notice') {
      // Passes the event on to the page's main world, where `playNotifications` listens under the
      // same name.
      document.dispatchEvent(new CustomEvent(notices.acted, { detail: message.event }));
      return;
    }
    // The entry is dropped before it is settled; an id without an entry is ignored through `?.`.
    const request = requests.get(message.id);
    requests.delete(message.id);
    if (message.kind === 'answer') request?.resolve(message.value);
    else request?.reject(new Error(message.message));
  });

  document.addEventListener(notices.shown, (event) =>
    send({ kind: 'notice', notice: (event as CustomEvent<PageNotice>).detail }),
  );
  addEventListener('focus', () => send({ kind: 'focus', has: true }));
  addEventListener('blur', () => send({ kind: 'focus', has: false }));
  // Chromium then asks whether to leave the page, which tells the shell that somebody wants to close the window.
  addEventListener('beforeunload', (event) => event.preventDefault());
  return ipcRenderer;
}

// Only a top document connects and runs the preload script. Inner frames and `about:` or `data:`
// documents get neither.
if (window === top && location.protocol !== 'about:' && location.protocol !== 'data:') {
  const ipcRenderer = connect();
  const { expose, find } = openWorldChannel(settings.secret, 'preload');
  /** The page's content policy forbids to run a text there, so only `() => some.name` can be carried out. */
  const executeInMainWorld = ({ func }: Electron.ExecutionScript) => {
    // `() => Object.is` gives the path 'Object.is', which `find` looks up in the page's world.
    // Other forms do not match and leave `path` undefined.
    const [, path] = /^\(\) => ([\w.]+)$/.exec(String(func)) ?? [];
    if (!path) throw new Error(`The stand-in shell cannot run this in a page: ${func}`);
    return find(path);
  };
  const electron = strict('electron', {
    ipcRenderer,
    contextBridge: strict('contextBridge', { exposeInMainWorld: expose, executeInMainWorld }),
  });
  const require = (id: string) => {
    if (id === 'electron') return electron;
    throw new Error(`A sandboxed preload script cannot load ${id}`);
  };
  // Its `exports` object is also passed on its own, so a CommonJS script can write to either name.
  const module = { exports: {} };
  // Turns Chromium's form of the address back, so the preload script reads the application's own
  // scheme.
  const ownLocation = strict('location', { href: fromChromium(location.href) });
  preload(require, strict('process', settings.process), module, module.exports, ownLocation);
}
