/** Gives the built interface to a plain browser, where its routes are paths. */
import { readFile } from 'node:fs/promises';
import { extname, join, posix } from 'node:path';

const TYPES: Record<string, string> = {
  '.css': 'text/css',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.mp3': 'audio/mpeg',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.wasm': 'application/wasm',
  '.wav': 'audio/wav',
  '.woff2': 'font/woff2',
};

const fileResponse = (content: string | Uint8Array<ArrayBuffer>, name: string) =>
  new Response(content, { headers: { 'content-type': TYPES[extname(name)] ?? 'application/octet-stream' } });

/** The page of every route: its files lie at the root, and its head says where the servers are. */
export function pageWithServers(html: string, servers: object): string {
  const content = JSON.stringify(servers).replaceAll('"', '&quot;');
  return html
    .replace('<head>', '<head><base href="/">')
    .replace(/<meta name="rivive:servers"[^>]*>/, `<meta name="rivive:servers" content="${content}">`);
}

export async function interfaceFile(folder: string, path: string, url: string): Promise<Response> {
  const name = posix.normalize(decodeURIComponent(path));
  if (extname(name) && name !== '/index.html')
    try {
      return fileResponse(await readFile(join(folder, name)), name);
    } catch {
      // Any other address is a route of the interface.
    }
  const html = await readFile(join(folder, 'index.html'), 'utf8');
  return fileResponse(
    pageWithServers(html, { api: url, realtime: new URL(url).host, icons: `${url}/icons` }),
    'index.html',
  );
}
