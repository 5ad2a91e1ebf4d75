/** Serves an application's own scheme to Chromium from a local server. */
import { readFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join, normalize } from 'node:path';
import type * as Electron from 'electron';
import { getMimeType } from 'hono/utils/mime';
import { switches } from './chromium/switches';
import { fromChromium } from './page/addresses';
import { strict } from './strict-object';

const folders = new Map<string, Electron.Source>();

const server = createServer(async ({ url, headers }, response) => {
  try {
    const { protocol, pathname } = new URL(fromChromium(`http://${headers.host}${url}`));
    const folder = folders.get(protocol);
    if (!folder) throw new Error(`Nothing serves ${protocol}`);
    const content = await readFile(join(folder.root, normalize(decodeURIComponent(pathname))));
    const type = getMimeType(pathname);
    response.writeHead(200, { ...folder.headers, ...(type && { 'content-type': type }) }).end(content);
  } catch {
    // As in Electron, the request fails instead of getting a 404.
    response.destroy();
  }
});

export const protocol = strict('protocol', {
  /** The rule hides the port, which changes at every start: a page's storage belongs to its origin. */
  registerSchemesAsPrivileged(schemes: Electron.CustomScheme[]): void {
    server.listen(0, '127.0.0.1', () => {
      const { port } = server.address() as AddressInfo;
      const rules = schemes.map(({ scheme }) => `MAP *.${scheme}.localhost 127.0.0.1:${port}`);
      switches.append('host-resolver-rules', rules.join());
    });
    server.unref();
  },

  registerSource(scheme: string, { routes: [route, ...others] }: Electron.ProtocolSource): void {
    if (!route || route.match || others.length > 0)
      throw new Error('The stand-in shell serves a scheme from one folder only');
    folders.set(`${scheme}:`, route.source);
  },
});
