/** Reads a web page's metadata for a link preview. The page may be hostile, so every search is linear. */
import type { LinkMetadata } from '../../bridge';
import { isInternal } from './internal-address';
import { getFromWeb } from './web-get';

const LIMIT_MS = 5000;
const MAX_REDIRECTS = 10;
const SEARCHED_CHARACTERS = 50_000;
/** A character takes up to four bytes. */
const MAX_BYTES = 4 * SEARCHED_CHARACTERS;

const HEADERS = { 'User-Agent': 'Mozilla/5.0 (compatible; RiviveBot/1.0)', Accept: 'text/html' };

export async function fetchLinkMetadata(url: string): Promise<LinkMetadata> {
  const limit = new AbortController();
  const timer = setTimeout(() => limit.abort(), LIMIT_MS);
  try {
    const page = await getPage(new URL(url), limit.signal);
    return readLinkMetadata(page.toString('utf8').slice(0, SEARCHED_CHARACTERS));
  } finally {
    clearTimeout(timer);
  }
}

/** Colleagues send the links, so no link may reach into the employee's network. */
async function getPage(url: URL, signal: AbortSignal, redirects = 0): Promise<Buffer> {
  if (await isInternal(url)) throw new Error(`${url.host} is an internal address`);
  const { status, location, body } = await getFromWeb(url.href, {
    headers: HEADERS,
    signal,
    maxBytes: MAX_BYTES,
  });
  if (location && redirects < MAX_REDIRECTS) return getPage(new URL(location, url), signal, redirects + 1);
  if (status < 200 || status > 299) throw new Error(`HTTP ${status}`);
  return body;
}

export function readLinkMetadata(page: string): LinkMetadata {
  const metas = [...page.matchAll(META_ELEMENT)].flatMap(([element]) => readMeta(element));
  const first = (...names: string[]): string | null => {
    for (const name of names) {
      const named = metas.filter((meta) => meta.name === name);
      const found = named.find(({ isNamedFirst }) => isNamedFirst) ?? named[0];
      if (found) return found.content;
    }
    return null;
  };
  return {
    title: first('og:title', 'twitter:title') ?? page.match(TITLE_ELEMENT)?.[1]?.trim() ?? null,
    description: first('og:description', 'twitter:description', 'description'),
    image: first('og:image', 'twitter:image'),
    siteName: first('og:site_name'),
  };
}

/** Ends at the first `>` outside a quoted value. Always matches where it begins, so that it never backtracks. */
const META_ELEMENT = /<meta[\s/](?:=\s*(?:"[^"]*"|'[^']*')|[^>])*/gi;

const ATTRIBUTE = /(?<=[\s"'/])([^\s"'/=]+)\s*=\s*(?:"([^"]*)"|'([^']*)')/g;

const TITLE_ELEMENT = /<title\b[^<>]*>([^<]*)<\/title/i;

interface Meta {
  name: string;
  content: string;
  /** The element has its name before its content. Such elements take precedence. */
  isNamedFirst: boolean;
}

/** Returns one entry each for the element's `property` and `name`. */
function readMeta(element: string): Meta[] {
  const attributes = [...element.matchAll(ATTRIBUTE)].map(([, name = '', double, single]) => ({
    name: name.toLowerCase(),
    value: double ?? single ?? '',
  }));
  const contentAt = attributes.findIndex(({ name }) => name === 'content');
  const content = attributes[contentAt]?.value;
  if (!content) return [];
  return attributes.flatMap(({ name, value }, at) =>
    name === 'property' || name === 'name'
      ? [{ name: value.toLowerCase(), content, isNamedFirst: at < contentAt }]
      : [],
  );
}
