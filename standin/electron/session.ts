/*
 * Plays the session that all pages share, and applies what the application decides through its
 * handlers. The handlers and the header rule are kept in module variables, where the setters put
 * them and the functions below read them. Before a page's document is requested,
 * `decidePermissions` asks both handlers about each permission and tells Chromium the results.
 * When the headers of a matching document arrive, `applyHeaderRule` shows them to the listener and
 * passes its answer on.
 */
import type * as Electron from 'electron';
import type { Protocol, Session } from './chromium/connection';
import { fromChromium } from './page/addresses';
import { type Part, strictEmitter } from './strict-emitter';
import { strict } from './strict-object';

type CheckHandler = Parameters<Electron.Session['setPermissionCheckHandler']>[0];
type RequestHandler = Parameters<Electron.Session['setPermissionRequestHandler']>[0];
type Permission = Parameters<NonNullable<CheckHandler>>[1];
type HeadersListener = (
  details: Electron.OnHeadersReceivedListenerDetails,
  callback: (response: Electron.HeadersReceivedResponse) => void,
) => void;

/** The permissions, by Electron's names and by Chromium's. */
const PERMISSIONS: {
  permission: Permission;
  mediaType?: 'audio' | 'video';
  name: string;
  sysex?: boolean;
}[] = [
  { permission: 'media', mediaType: 'audio', name: 'microphone' },
  { permission: 'media', mediaType: 'video', name: 'camera' },
  { permission: 'notifications', name: 'notifications' },
  { permission: 'clipboard-read', name: 'clipboard-read' },
  { permission: 'clipboard-sanitized-write', name: 'clipboard-write' },
  { permission: 'display-capture', name: 'display-capture' },
  { permission: 'geolocation', name: 'geolocation' },
  { permission: 'midiSysex', name: 'midi', sysex: true },
];

let checkHandler: CheckHandler = null;
let requestHandler: RequestHandler = null;
let headerRule: { urls: string[]; listener: HeadersListener } | undefined;

/** All pages share one cache, which only a page can clear. */
let latestPage: Session | undefined;
export function setLatestPage(page: Session): void {
  latestPage = page;
}

class WebSession extends strictEmitter('session') implements Part<Omit<Electron.Session, 'webRequest'>> {
  readonly webRequest = strict('webRequest', {
    /** Not applied: every request would have to wait for the shell. */
    onBeforeSendHeaders: () => {},
    // There is one rule at a time: a second call replaces the first. The listener is looked up for
    // each response, but the addresses go into the patterns when a page is prepared, so a page
    // keeps the patterns it started with.
    onHeadersReceived: ({ urls }: Electron.WebRequestFilter, listener: HeadersListener) => {
      headerRule = { urls, listener };
    },
  });

  /** Chromium cannot be told to. */
  flushStorageData(): void {}

  async clearCache(): Promise<void> {
    await latestPage?.send('Network.clearBrowserCache');
  }

  setPermissionCheckHandler(handler: CheckHandler): void {
    checkHandler = handler;
  }

  setPermissionRequestHandler(handler: RequestHandler): void {
    requestHandler = handler;
  }
}

export const defaultSession = new WebSession();

export const session = strict('session', {
  defaultSession,
  // The updater only passes it on to `net.request`.
  fromPartition: (name: string) => strict(`session(${name})`, {}),
});

async function isGranted(
  page: Electron.WebContents,
  permission: Permission,
  mediaType: 'audio' | 'video' | undefined,
  url: string,
): Promise<boolean> {
  const details = { requestingUrl: url, isMainFrame: true, securityOrigin: url };
  // A refusal here is final, while a yes still has to pass the request handler. Without any
  // handler everything is granted.
  if (checkHandler && !checkHandler(page, permission, url, { ...details, mediaType })) return false;
  // The constant keeps its narrowed type inside the callback below, which a module variable would
  // lose.
  const request = requestHandler;
  if (!request) return true;
  const mediaTypes = mediaType && [mediaType];
  // The handler answers by calling `resolve`, so the document stays paused until it does.
  return new Promise((resolve) => request(page, permission, resolve, { ...details, mediaTypes }));
}

/** Sets the permissions of an origin before its document loads, because Chromium does not report a page's request. */
export async function decidePermissions(browser: Session, page: unknown, url: string): Promise<void> {
  const { protocol, origin } = new URL(url);
  if (!['file:', 'http:', 'https:'].includes(protocol)) return;
  await Promise.all(
    PERMISSIONS.map(async ({ permission, mediaType, ...descriptor }) => {
      const granted = await isGranted(page as Electron.WebContents, permission, mediaType, fromChromium(url));
      await browser.send('Browser.setPermission', {
        permission: descriptor,
        setting: granted ? 'granted' : 'denied',
        origin: protocol === 'file:' ? 'file://' : origin,
      });
    }),
  );
}

/** Only requests for documents wait for the shell, as each wait takes time. */
export const documentPatterns = (): Protocol.Fetch.RequestPattern[] => [
  { urlPattern: '*', resourceType: 'Document', requestStage: 'Request' },
  ...(headerRule?.urls ?? []).map(
    (urlPattern) => ({ urlPattern, resourceType: 'Document', requestStage: 'Response' }) as const,
  ),
];

/** Lets a document load with the headers that the application's rule returns. */
export async function applyHeaderRule(
  page: Session,
  paused: Protocol.Fetch.requestPausedPayload,
): Promise<void> {
  const { requestId, request, responseHeaders = [], responseStatusCode: responseCode = 200 } = paused;
  const headers: Record<string, string[]> = {};
  // A header may occur repeatedly: two `set-cookie` entries `a` and `b` become `{ 'set-cookie':
  // ['a', 'b'] }`.
  for (const { name, value } of responseHeaders) headers[name] = [...(headers[name] ?? []), value];
  // Taken before the listener runs, since it receives this same object and may change it in place.
  // A later comparison would then find no difference.
  const before = JSON.stringify(headers);
  const kept = await new Promise<Record<string, string | string[]>>((resolve) => {
    const details = {
      url: fromChromium(request.url),
      method: request.method,
      responseHeaders: headers,
      statusCode: responseCode,
    };
    headerRule?.listener(details as Electron.OnHeadersReceivedListenerDetails, (answer) =>
      resolve(answer.responseHeaders ?? headers),
    );
  });
  // The order of the names counts too: the same headers in another order are sent as a new answer,
  // with the same result.
  if (JSON.stringify(kept) === before) {
    await page.send('Fetch.continueRequest', { requestId });
    return;
  }
  // Changed headers take effect only in a new answer.
  const { body, base64Encoded } = await page.send('Fetch.getResponseBody', { requestId });
  // The body has to be in base64, so plain text is encoded first. Values may be single or lists:
  // `{ a: 'x', b: ['y', 'z'] }` becomes three entries.
  await page.send('Fetch.fulfillRequest', {
    requestId,
    responseCode,
    responseHeaders: Object.entries(kept).flatMap(([name, values]) =>
      [values].flat().map((value) => ({ name, value })),
    ),
    body: base64Encoded ? body : Buffer.from(body).toString('base64'),
  });
}
