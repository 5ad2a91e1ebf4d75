import { desktop } from '../../../core/desktop';
import { request } from '../../../core/request';

/** What a page says of itself. */
export interface LinkMetadata {
  title?: string;
  description?: string;
  image?: string;
  siteName?: string;
}

/**
 * Services outside the company that know more of a page. They learn which links people send each other, so none is
 * asked unless a company has them on.
 */
export const linkPreviewSettings = {
  /** Whether the two addresses below may be asked. */
  linkPreviewPublicSources: false,
  /** Returns a page's text: `?url=` → `{contents}`. */
  pageProxyUrl: '',
  /** `?url=` → `{title, author_name, thumbnail_url, provider_name}` */
  oEmbedUrl: '',
  /** `?domain=&sz=32` → a site's icon. */
  faviconServiceUrl: '',
  /** Holds the pictures of videos below `vi/`. */
  videoThumbnailServiceUrl: '',
};

/** What is known of each address, for as long as the page lives: nothing is an answer too. */
export const linkPreviewCache = new Map<string, LinkMetadata>();

type Fields = { [field in keyof LinkMetadata]: unknown };

/** The fields that hold a text. */
const textsOf = (fields: Fields): LinkMetadata =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => typeof value === 'string' && value));

const isTelling = ({ title, image }: LinkMetadata): boolean => Boolean(title || image);

const addressIn = (pageUrl: string, address: string | undefined): string | undefined =>
  address && URL.canParse(address, pageUrl) ? new URL(address, pageUrl).href : address;

/** Reads what a page says of itself in its head. */
export function parseHtmlMeta(html: string, pageUrl: string): LinkMetadata {
  const page = new DOMParser().parseFromString(html, 'text/html');
  const meta = (...names: string[]) =>
    names
      .map((name) => page.querySelector(`meta[property="${name}" i], meta[name="${name}" i]`))
      .map((tag) => tag?.getAttribute('content')?.trim())
      .find(Boolean);
  const image = meta('og:image', 'twitter:image', 'twitter:image:src');
  return textsOf({
    title: meta('og:title', 'twitter:title') ?? page.querySelector('title')?.textContent?.trim(),
    description: meta('og:description', 'twitter:description', 'description'),
    image: addressIn(pageUrl, image),
    siteName: meta('og:site_name'),
  });
}

async function fromServer(url: string): Promise<LinkMetadata> {
  const answer = await request<{ data?: Record<string, unknown> }>('/employee/chat/link-preview', {
    query: { url },
    _silentStatuses: [404, 422],
  });
  const { title, description, image, site_name } = answer.data ?? {};
  return textsOf({ title, description, image, siteName: site_name });
}

/** The text that stands in a page's source as `Tea &amp; cake`. */
const decode = (source: string | null): string | null =>
  source && new DOMParser().parseFromString(source.replaceAll('<', '&lt;'), 'text/html').body.textContent;

/** The desktop process answers everything as it stands in the page's source. */
async function fromDesktop(url: string): Promise<LinkMetadata> {
  const answer = await desktop()?.notification.fetchOgMetadata(url);
  if (!answer?.success) return {};
  const { title, description, image, siteName } = answer.data;
  return textsOf({
    title: decode(title),
    description: decode(description),
    image: addressIn(url, decode(image) ?? undefined),
    siteName: decode(siteName),
  });
}

async function requestPublic<Answer>(service: string, url: string): Promise<Partial<Answer>> {
  if (!linkPreviewSettings.linkPreviewPublicSources || !service) return {};
  const response = await fetch(`${service}?url=${encodeURIComponent(url)}`);
  return response.ok ? response.json() : {};
}

const LONGEST_PAGE = 60_000;
const SHORTEST_PAGE = 100;

async function fromProxy(url: string): Promise<LinkMetadata> {
  const { contents = '' } = await requestPublic<{ contents: string }>(linkPreviewSettings.pageProxyUrl, url);
  return contents.length > SHORTEST_PAGE ? parseHtmlMeta(contents.slice(0, LONGEST_PAGE), url) : {};
}

async function fromOEmbed(url: string): Promise<LinkMetadata> {
  const found = await requestPublic<Record<string, unknown>>(linkPreviewSettings.oEmbedUrl, url);
  if (found.error) return {};
  const { title, author_name, thumbnail_url, provider_name } = found;
  return textsOf({ title, description: author_name, image: thumbnail_url, siteName: provider_name });
}

const SOURCES = [fromServer, fromDesktop, fromProxy, fromOEmbed];

/** Asks one after the other until somebody knows the page's title or picture. Never fails. */
export async function fetchLinkMetadata(url: string): Promise<LinkMetadata> {
  let known = linkPreviewCache.get(url);
  if (known) return known;
  known = {};
  for (const read of SOURCES) {
    const found = await read(url).catch(() => ({}));
    known = { ...known, ...found };
    if (isTelling(known)) break;
  }
  linkPreviewCache.set(url, known);
  return known;
}

/** The id in the address of a YouTube video. */
export const youTubeVideoId = (url: string): string | undefined =>
  /(?:youtube\.com\/(?:watch\?(?:[^#]*&)?v=|embed\/|shorts\/)|youtu\.be\/)([\w-]{11})(?![\w-])/i.exec(
    url,
  )?.[1];
