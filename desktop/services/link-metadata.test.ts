/*
 * Tests the parsing of metadata on plain strings, and the fetching against local HTTP servers.
 * Electron's name lookup and `getFromWeb` are replaced, while the check for internal addresses
 * stays real. A server on this machine is therefore refused until `serveCompany` declares it the
 * company's own. The hooks of the second group set the server addresses before each test, and
 * restore timers and environment after it.
 */
import { once } from 'node:events';
import type { ServerResponse } from 'node:http';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { serve } from '../utils/test-server';
import { fetchLinkMetadata, readLinkMetadata } from './link-metadata';

// Vitest moves `vi.mock` above the imports, so `./link-metadata` already loads with these
// replacements.
vi.mock('electron', () => ({
  app: { isPackaged: false },
  net: {
    resolveHost: async (host: string) => {
      if (host === 'printer.tarnfield.com') return { endpoints: [{ address: '10.1.2.3' }] };
      throw new Error('net::ERR_NAME_NOT_RESOLVED');
    },
  },
}));
vi.mock('./web-get', () => ({
  getFromWeb: async (url: string, options: RequestInit) => {
    // With `manual`, `fetch` hands back the redirect itself. Following it is left to `getPage`,
    // which checks each new address first.
    const answer = await fetch(url, { ...options, redirect: 'manual' });
    const location = answer.headers.get('location') ?? undefined;
    return { status: answer.status, location, body: Buffer.from(await answer.arrayBuffer()) };
  },
}));

/**
 * Fields without a value must be `null`: `toEqual` would not accept `undefined` in their place.
 */
const nothing = { title: null, description: null, image: null, siteName: null };

describe('what a page says of itself', () => {
  // Each row holds a rule, a page and the title expected from it. For `content="a > b"`, the
  // quoted branch of `META_ELEMENT` takes the value whole, so the `>` inside does not end the
  // element.
  it.each([
    [
      'an attribute ends at the quote that opened it',
      `<meta property="og:title" content="Don't panic">`,
      "Don't panic",
    ],
    ['the content may come first', `<META CONTENT='The "big" plan' NAME='OG:Title'/>`, 'The "big" plan'],
    [
      'an element may go by a name and by a property',
      '<meta name="x" property="og:title" content="Both">',
      'Both',
    ],
    ['a value may hold the sign that ends an element', '<meta content="a > b" name="og:title">', 'a > b'],
    ['an apostrophe without a value opens nothing', `<meta name=x' ><meta name="og:title" content="A">`, 'A'],
    ['text in other attributes is no attribute', `<meta data-x="name='og:title' content='Lie'">`, null],
    [
      'an empty value is none',
      '<meta name="og:title" content=""><meta name="twitter:title" content="T">',
      'T',
    ],
    ['elements with the name in front are asked first', metas('A', 'B'), 'B'],
    [
      'the title element comes last',
      '<title>Page</title><meta property="og:title" content="Graph">',
      'Graph',
    ],
    ['the title is cut of white space', '<title lang="en">\n  Hours &amp; pay </title>', 'Hours &amp; pay'],
    ['an empty title is a title', '<title></title>', ''],
    ['a title with markup is none', '<title>a<b>c</b></title>', null],
  ])('%s', (_, page, title) => {
    // Spreading `nothing` makes a row fail too when its page fills a field other than the title.
    expect(readLinkMetadata(page)).toEqual({ ...nothing, title });
  });

  // `description` stands before `twitter:description` in this page and still loses: the order of
  // names passed to `first` decides, not the order in the page.
  it('fills every field from its first source that has a value', () => {
    const page = ['og:site_name', 'description', 'twitter:description', 'twitter:image']
      .map((name) => `<meta name="${name}" content="${name} of the page">`)
      .join('\n');
    expect(readLinkMetadata(page)).toEqual({
      title: null,
      description: 'twitter:description of the page',
      image: 'twitter:image of the page',
      siteName: 'og:site_name of the page',
    });
  });

  it.each([
    '<meta ',
    '<meta a="',
    `<meta a='b="`,
    'property="og:title" ',
    '<title',
    '<title>',
    'name =',
    "='",
    ' ',
  ])('is read at once from a page full of %j', (piece) => {
    // `repeat` cuts a fraction off: the six characters of `<meta ` are repeated 8,333 times, not
    // 8,333.33. The leading `<meta ` puts the pieces inside an open element.
    const page = `<meta ${piece.repeat(50_000 / piece.length)}`;
    const start = performance.now();
    // No piece brings a `content` attribute or a closed title, so nothing may be found.
    expect(readLinkMetadata(page)).toEqual(nothing);
    // An expression that starts anew at every piece takes much longer.
    expect(performance.now() - start).toBeLessThan(1000);
  });
});

/**
 * Both elements have the same name and differ in the order of their attributes. `metas('A', 'B')`
 * puts A first in the page, yet B is expected because its name precedes its content.
 */
function metas(contentFirst: string, nameFirst: string): string {
  return `<meta content="${contentFirst}" name="og:title"><meta name="og:title" content="${nameFirst}">`;
}

describe('a page', () => {
  /** Pages of the company, which may be on this machine. */
  async function serveCompany(answer: Parameters<typeof serve>[0]) {
    const company = await serve(answer);
    // `isCompanyHost` compares host and port with this address, so only this one server is exempt
    // from the internal check.
    vi.stubEnv('RIVIVE_API_HOST', company.url);
    return company;
  }

  beforeEach(() => {
    vi.stubEnv('RIVIVE_API_HOST', 'https://api.test');
    vi.stubEnv('RIVIVE_WEBSITE', '');
  });
  // The test of the time limit fakes timers, and `serveCompany` changes the environment. Both
  // would otherwise leak into the next test.
  afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllEnvs();
  });

  it('is asked for under the name of the preview, where it has moved to', async () => {
    const { url } = await serveCompany(({ url, headers }, answer) => {
      // The relative `/new` has to be resolved against the first address. The second answer echoes
      // the request's headers in its title, which shows that they are sent again after a redirect.
      if (url === '/') answer.writeHead(301, { location: '/new' }).end();
      else answer.end(`<title>${headers.accept} ${headers['user-agent']}</title>`);
    });
    expect(await fetchLinkMetadata(url)).toEqual({
      ...nothing,
      title: 'text/html Mozilla/5.0 (compatible; RiviveBot/1.0)',
    });
  });

  it.each([
    'http://127.0.0.1/',
    'http://[::1]:3000/',
    'http://[::ffff:10.0.0.1]/',
    'http://0/',
    'http://192.168.1.1/admin',
    'http://169.254.169.254/latest/meta-data',
    'http://[fe80::1]/',
    'http://printer.tarnfield.com/',
  ])('inside the network is not asked for: %s', async (url) => {
    await expect(fetchLinkMetadata(url)).rejects.toThrow('internal');
  });

  it('may not lead into the network by a redirect', async () => {
    // Started with `serve` alone, so it runs on this machine without being the company's: its port
    // differs from that of the stubbed address.
    const hidden = await serve((_, answer) => answer.end('<title>Secret</title>'));
    const { url } = await serveCompany((_, answer) => answer.writeHead(302, { location: hidden.url }).end());
    await expect(fetchLinkMetadata(url)).rejects.toThrow('internal');
  });

  // `padEnd` fills the page with spaces, so the late element begins at index 50,000, the first one
  // that the slice leaves out. The title proves that the page was read at all.
  it('is searched in its first 50,000 characters only', async () => {
    const late = '<meta name="description" content="Too late">';
    const { url } = await serveCompany((_, answer) =>
      answer.end('<title>Long</title>'.padEnd(50_000) + late),
    );
    expect(await fetchLinkMetadata(url)).toEqual({ ...nothing, title: 'Long' });
  });

  // Ten redirects are followed. The eleventh answer is a redirect again, but now falls through to
  // the status check and is reported as 302.
  it('that leads back to itself is given up', async () => {
    const { url } = await serveCompany((_, answer) => answer.writeHead(302, { location: '/' }).end());
    await expect(fetchLinkMetadata(url)).rejects.toThrow('302');
  });

  it('that is not there has no metadata', async () => {
    const { url } = await serveCompany((_, answer) => answer.writeHead(404).end('<title>Not found</title>'));
    await expect(fetchLinkMetadata(url)).rejects.toThrow('404');
  });

  // The second row sends headers and a piece of the body, so the limit has to cover the reading of
  // the body too.
  it.each([
    ['never begins', () => {}],
    ['never ends', (answer: ServerResponse) => answer.write('<title>')],
  ])('that %s is given up after 5 s', async (_, begin) => {
    // Only these two are faked, so that the real connection to the server keeps working.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const { server, url } = await serveCompany((_, answer) => void begin(answer));
    // Listens before the request is made, since `once` would miss an earlier event.
    const requested = once(server, 'request');
    // The expectation is attached before time moves on, so the rejection has a handler when it
    // comes.
    const metadata = expect(fetchLinkMetadata(url)).rejects.toThrow('aborted');
    await requested;
    vi.advanceTimersByTime(5000);
    await metadata;
  });
});
