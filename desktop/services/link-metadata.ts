/** Reads a web page's metadata for a link preview. The page may be hostile, so every search is linear. */
import type { LinkMetadata } from '../../bridge';

const PATIENCE_MS = 5000;
const SEARCHED_CHARACTERS = 50_000;

const HEADERS = { 'User-Agent': 'Mozilla/5.0 (compatible; RiviveBot/1.0)', Accept: 'text/html' };

export async function fetchLinkMetadata(url: string): Promise<LinkMetadata> {
  const patience = new AbortController();
  const timer = setTimeout(() => patience.abort(), PATIENCE_MS);
  const response = await fetch(url, { headers: HEADERS, signal: patience.signal }).finally(() =>
    clearTimeout(timer),
  );
  if (response.ok) return readLinkMetadata(await readStart(response));
  await response.body?.cancel();
  throw new Error(`HTTP ${response.status}`);
}

/** Reads only the part of a page that is searched. */
async function readStart({ body }: Response): Promise<string> {
  const reader = body?.pipeThrough(new TextDecoderStream()).getReader();
  let start = '';
  while (reader && start.length < SEARCHED_CHARACTERS) {
    const { done, value } = await reader.read();
    if (done) return start;
    start += value;
  }
  await reader?.cancel();
  return start.slice(0, SEARCHED_CHARACTERS);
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
