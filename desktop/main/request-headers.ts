/** What the session changes in the headers of its pages' requests and their answers. */
import type { Session } from 'electron';
import { ORIGIN } from '../pages/addresses';

/** The origin that the company's servers know and allow: that of pages from files. */
const KNOWN_ORIGIN = 'file://';

const ISOLATION_HEADERS = ['cross-origin-embedder-policy', 'cross-origin-opener-policy'];
const LOCAL_SERVER = /^http:\/\/(localhost|127\.0\.0\.1)[:/]/;

/**
 * The player of linked videos refuses pages that do not say where it is shown, and pages with a scheme of their own never
 * do. Applications name themselves by their id.
 */
const VIDEO_PLAYER = 'https://www.youtube-nocookie.com/embed/';
const APPLICATION = 'https://com.rivive.app/';

const urls = ['http', 'https', 'ws', 'wss'].map((scheme) => `${scheme}://*/*`);

export function setupRequestHeaders({ webRequest }: Session): void {
  webRequest.onBeforeSendHeaders({ urls }, ({ url, requestHeaders }, answer) => {
    if (requestHeaders.Origin === ORIGIN)
      answer({ requestHeaders: { ...requestHeaders, Origin: KNOWN_ORIGIN } });
    else if (url.startsWith(VIDEO_PLAYER) && !requestHeaders.Referer)
      answer({ requestHeaders: { ...requestHeaders, Referer: APPLICATION } });
    else answer({});
  });
  webRequest.onHeadersReceived({ urls }, ({ url, responseHeaders = {} }, answer) => {
    // With isolation headers the development server would block pictures of other servers.
    const isDropped = (name: string) => LOCAL_SERVER.test(url) && ISOLATION_HEADERS.includes(name);
    const changed = Object.entries(responseHeaders).flatMap(([name, values]) => {
      const key = name.toLowerCase();
      if (isDropped(key)) return [];
      const isForUs = key === 'access-control-allow-origin' && String(values) === KNOWN_ORIGIN;
      return [[name, isForUs ? [ORIGIN] : values]];
    });
    answer({ responseHeaders: Object.fromEntries(changed) });
  });
}
