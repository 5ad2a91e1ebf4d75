import { once } from 'node:events';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { serve } from '../utils/test-server';
import { fetchLinkMetadata, readLinkMetadata } from './link-metadata';

const nothing = { title: null, description: null, image: null, siteName: null };

describe('what a page says of itself', () => {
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
    expect(readLinkMetadata(page)).toEqual({ ...nothing, title });
  });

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
    const page = `<meta ${piece.repeat(50_000 / piece.length)}`;
    const start = performance.now();
    expect(readLinkMetadata(page)).toEqual(nothing);
    // An expression that starts anew at every piece takes much longer.
    expect(performance.now() - start).toBeLessThan(1000);
  });
});

function metas(contentFirst: string, nameFirst: string): string {
  return `<meta content="${contentFirst}" name="og:title"><meta name="og:title" content="${nameFirst}">`;
}

describe('a page', () => {
  afterEach(() => {
    vi.useRealTimers();
  });

  it('is asked for under the name of the preview, where it has moved to', async () => {
    const { url } = await serve(({ url, headers }, answer) => {
      if (url === '/') answer.writeHead(301, { location: '/new' }).end();
      else answer.end(`<title>${headers.accept} ${headers['user-agent']}</title>`);
    });
    expect(await fetchLinkMetadata(url)).toEqual({
      ...nothing,
      title: 'text/html Mozilla/5.0 (compatible; RiviveBot/1.0)',
    });
  });

  it('without an end is left after its first 50,000 characters', async () => {
    const { server, url } = await serve((_, answer) => {
      answer.write('<title>Endless</title>'.padEnd(50_000));
      answer.write('<meta name="description" content="Too late">');
    });
    const left = once(server, 'request').then(([, answer]) => once(answer, 'close'));
    expect(await fetchLinkMetadata(url)).toEqual({ ...nothing, title: 'Endless' });
    await left;
  });

  it('that is not there has no metadata', async () => {
    const { url } = await serve((_, answer) => answer.writeHead(404).end('<title>Not found</title>'));
    await expect(fetchLinkMetadata(url)).rejects.toThrow('404');
  });

  it('gets 5 s to begin', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const { server, url } = await serve(() => {});
    const asked = once(server, 'request');
    const metadata = expect(fetchLinkMetadata(url)).rejects.toThrow('aborted');
    await asked;
    vi.advanceTimersByTime(5000);
    await metadata;
  });
});
