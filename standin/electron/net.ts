/*
 * Sends requests through Node's HTTP clients behind the interface of Electron's `net`. The `emit`
 * of each request is replaced, so that a redirecting response reaches the listeners as `redirect`,
 * while other events pass unchanged.
 */
import { lookup } from 'node:dns/promises';
import { type ClientRequest, type IncomingMessage, request as requestPlainly } from 'node:http';
import { type RequestOptions, request as requestSecurely } from 'node:https';
import type * as Electron from 'electron';
import { strict } from './strict-object';

type Options = Electron.ClientRequestConstructorOptions & RequestOptions;

/** Node's client in place of Chromium's. As in Electron, a redirect is an event of its own. */
function request({ url, ...options }: Options): ClientRequest {
  const address = url ? new URL(url) : undefined;
  // Only an explicit `http:` goes out unencrypted; a missing protocol means HTTPS.
  const send = (address ?? options).protocol === 'http:' ? requestPlainly : requestSecurely;
  const sent = address ? send(address, options) : send(options);
  const emit = sent.emit.bind(sent);
  sent.emit = (event: string, ...args: unknown[]) => {
    const { statusCode = 0, headers } = (args[0] ?? {}) as Partial<IncomingMessage>;
    if (event !== 'response' || statusCode < 300 || !headers?.location) return emit(event, ...args);
    const location = new URL(headers.location, `${sent.protocol}//${sent.getHeader('host')}${sent.path}`)
      .href;
    emit('redirect', statusCode, 'GET', location, headers);
    // The redirect is not followed here. The result is true, as from an `emit` that had listeners.
    return sent.destroy() && true;
  };
  return sent;
}

export const net = strict('net', {
  fetch: globalThis.fetch,
  request,
  resolveHost: async (host: string) => ({ endpoints: await lookup(host, { all: true }) }),
});
