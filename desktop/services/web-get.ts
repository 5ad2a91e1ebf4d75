/*
 * Wraps Electron's event-based request in a promise that settles once, with whatever comes first:
 * a redirect, the end of the answer, the size limit, a failure or an abort.
 */
import { STATUS_CODES } from 'node:http';
import { net } from 'electron';

interface Options {
  headers?: Record<string, string>;
  signal?: AbortSignal;
  /** The rest of a longer answer is not loaded. */
  maxBytes?: number;
}

interface WebAnswer {
  status: number;
  statusText: string | undefined;
  /** Of a redirect. */
  location?: string;
  body: Buffer;
}

/** GETs an address through the system's proxy, without cookies. A redirect is returned instead of followed. */
export const getFromWeb = (
  url: string,
  { headers, signal, maxBytes = Number.POSITIVE_INFINITY }: Options = {},
): Promise<WebAnswer> =>
  new Promise((resolve, reject) => {
    // A signal that was aborted earlier fires no event, so it is tested here; the throw rejects
    // the promise.
    signal?.throwIfAborted();
    const request = net.request({ url, headers, redirect: 'manual' });
    request.on('error', reject);
    request.on('redirect', (status, _method, location) =>
      resolve({ status, statusText: STATUS_CODES[status], location, body: Buffer.alloc(0) }),
    );
    request.on('response', (response) => {
      const { statusCode: status, statusMessage: statusText } = response;
      const chunks: Buffer[] = [];
      let size = 0;
      const finish = () => resolve({ status, statusText, body: Buffer.concat(chunks) });
      response.on('error', reject);
      response.on('aborted', () => reject(new Error('The answer was cut off')));
      response.on('end', finish);
      response.on('data', (chunk) => {
        chunks.push(chunk);
        size += chunk.length;
        // Whole chunks are kept: with a limit of 10 and chunks of 6 bytes, the body has 12. The
        // promise is settled before the abort, whose events then change nothing.
        if (size < maxBytes) return;
        finish();
        request.abort();
      });
    });
    signal?.addEventListener('abort', () => {
      reject(signal.reason);
      request.abort();
    });
    request.end();
  });
