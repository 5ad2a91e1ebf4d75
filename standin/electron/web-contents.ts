/*
 * Plays the object through which the application controls one page, by translating between its
 * methods and events and Chromium's protocol. The constructor prepares the page while it is still
 * paused, and methods that need it wait for `#page`. From then on `#follow` turns protocol events
 * into the application's events and keeps the address, title and loading state that the getters
 * return at once. Document requests pause in `#passDocument`, where the application may refuse
 * them, and messages from the page's scripts arrive in `#receive`.
 */
import { once } from 'node:events';
import type * as Electron from 'electron';
import type { Browser, Page } from './chromium/browser';
import { ignoreRefusal, type Protocol } from './chromium/connection';
import { onConsoleMessage } from './console-messages';
import { answerRequest, ipcMain } from './ipc-main';
import { showForPage } from './notification';
import { fromChromium, toChromium } from './page/addresses';
import type { FromPage } from './page/messages';
import { PreloadLink } from './preload-link';
import { isPermitted } from './preventable';
import {
  applyHeaderRule,
  decidePermissions,
  defaultSession,
  documentPatterns,
  setLatestPage,
} from './session';
import { type Part, strictEmitter } from './strict-emitter';
import { strict } from './strict-object';

type OpenHandler = Parameters<Electron.WebContents['setWindowOpenHandler']>[0];

/** The window around a page. */
export interface Frame {
  /** Called when somebody wants to close the window. */
  mayClose(): boolean;
  focusChanged(isFocused: boolean): void;
}

let lastId = 0;

export class WebContents
  extends strictEmitter('webContents')
  implements Part<Omit<Electron.WebContents, 'session'>>
{
  readonly id = ++lastId;
  readonly session = defaultSession;
  pageId: string | undefined;
  readonly #browser: Browser;
  readonly #frame: Frame;
  /** The page, once its scripts are installed. */
  readonly #page: Promise<Page>;
  #link: PreloadLink | undefined;
  #openHandler: OpenHandler = () => ({ action: 'allow' });
  /** Windows that the page is opening. */
  readonly #requested: Protocol.Page.windowOpenPayload[] = [];
  #url = '';
  #title = '';
  #isLoading = false;
  /** The application itself loads an address, which needs no permission. */
  #isLoadingUrl = false;
  /** The page navigates, so that `beforeunload` does not mean that the window closes. */
  #isLeaving = false;
  #isErrorPage = false;
  #isDestroyed = false;

  constructor(browser: Browser, opened: Promise<Page>, preferences: Electron.WebPreferences, frame: Frame) {
    super();
    this.#browser = browser;
    this.#frame = frame;
    this.#page = opened.then((page) => this.#prepare(page, preferences));
    // This handles a failure that nobody waits for. Methods that await `#page` still receive it
    // themselves.
    this.#page.catch(ignoreRefusal);
  }

  getURL(): string {
    return this.#url;
  }

  /** The title when the page had loaded. */
  getTitle(): string {
    return this.#title;
  }

  isLoading(): boolean {
    return this.#isLoading;
  }

  isDestroyed(): boolean {
    return this.#isDestroyed;
  }

  setWindowOpenHandler(handler: OpenHandler): void {
    this.#openHandler = handler;
  }

  /** The tools are reached through Chromium's debugging port. */
  openDevTools(): void {}

  send(channel: string, ...args: unknown[]): void {
    // Until `#prepare` has made the link there is nobody to post to, and the message is dropped.
    this.#link?.post({ kind: 'event', channel, args });
  }

  async loadURL(url: string): Promise<void> {
    // Has to be read before the next line sets the address. That happens before any wait, so
    // `getURL` and `isLoading` answer for the new address at once.
    const isFirst = !this.#url;
    this.#url = url;
    this.#isLoading = true;
    const { session } = await this.#page;
    // Set just for the duration of the command, so that `#passDocument` does not ask
    // `will-navigate` about a load that the application ordered.
    this.#isLoadingUrl = true;
    const { errorText, loaderId } = await session.send('Page.navigate', { url: toChromium(url) });
    this.#isLoadingUrl = false;
    // The code is the same for every failure, and the description tells them apart:
    // `net::ERR_FAILED` is reported as `ERR_FAILED`.
    if (errorText) {
      const description = errorText.replace('net::', '');
      this.emit('did-fail-load', {}, -2, description, url, true);
      throw new Error(`${description} (-2) loading '${url}'`);
    }
    // Without a loader only the fragment changed.
    if (loaderId) await this.#untilLoaded();
    else this.#stopLoading();
    // Chromium has begun the window with an empty page, to which nobody may go back.
    if (isFirst) await session.send('Page.resetNavigationHistory');
  }

  async executeJavaScript(code: string, userGesture = false): Promise<unknown> {
    const { session } = await this.#page;
    // `loadURL` sets the flag at once, so code passed right after it, without waiting for it, runs
    // in the new document and not in the one before.
    if (this.#isLoading) await once(this, 'did-stop-loading');
    const { result, exceptionDetails } = await session.send('Runtime.evaluate', {
      expression: code,
      awaitPromise: true,
      returnByValue: true,
      userGesture,
    });
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
    return result.value;
  }

  forcefullyCrashRenderer(): void {
    this.#page.then(({ session }) => session.send('Page.crash')).catch(ignoreRefusal);
  }

  /** Carries out a command of the edit menu. */
  async edit(command: string): Promise<void> {
    const { session } = await this.#page;
    await session.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', commands: [command] });
  }

  /** Asks the application about a window that the page opens, and that is paused. */
  answerPopUp(page: Page): void {
    // Requests and windows are matched by order alone: the oldest request belongs to the window
    // that is answered first.
    const { url = '', windowName = '', windowFeatures = [] } = this.#requested.shift() ?? {};
    // The features arrive as a list and are handed on as one text: `['width=400', 'height=300']`
    // becomes `width=400,height=300`.
    const { action } = this.#openHandler({
      url: fromChromium(url),
      frameName: windowName === '_blank' ? '' : windowName,
      features: windowFeatures.join(),
      disposition: 'new-window',
      referrer: { url: this.#url, policy: 'default' },
    });
    // A refused window must not load its address, but has to continue, as its opener waits for it.
    if (action === 'deny') page.session.send('Fetch.enable', {}).catch(ignoreRefusal);
    // This has to follow `Fetch.enable`, which without patterns pauses every request. A refused
    // window thus runs with its requests held until it is closed.
    page.session.send('Runtime.runIfWaitingForDebugger').catch(ignoreRefusal);
    if (action === 'deny') this.#browser.closePage(page);
  }

  async #prepare(page: Page, preferences: Electron.WebPreferences): Promise<Page> {
    const { id, session } = page;
    this.pageId = id;
    setLatestPage(session);
    this.#link = new PreloadLink(
      page,
      preferences,
      (message, context) => void this.#receive(message, context),
    );
    // The listeners come before the commands that switch the events on, so that none is missed.
    this.#follow(page);
    await Promise.all([
      session.send('Page.enable'),
      session.send('Runtime.enable'),
      session.send('Log.enable'),
      session.send('Fetch.enable', { patterns: documentPatterns() }),
      this.#link.install(),
    ]);
    // Only now may the page run. Had it started earlier, its first document could have loaded
    // without the preload link and without pausing for permissions.
    await session.send('Runtime.runIfWaitingForDebugger');
    return page;
  }

  #follow(page: Page): void {
    const { id, session } = page;
    session.on('Page.frameStartedLoading', ({ frameId }) => {
      // The main frame has the same id as the page, so this leaves out the frames embedded in it.
      // The handlers below compare for the same reason.
      if (frameId !== id) return;
      this.#isLoading = true;
      this.emit('did-start-loading');
    });
    session.on('Page.frameStoppedLoading', ({ frameId }) => {
      if (frameId === id) this.#stopLoading();
    });
    session.on('Page.frameNavigated', ({ frame }) => {
      if (frame.id !== id) return;
      this.#isLeaving = false;
      this.#url = fromChromium(frame.url + (frame.urlFragment ?? ''));
      // Chromium sets `unreachableUrl` when it shows its own error page. Such a page is announced
      // neither as navigated nor as loaded.
      this.#isErrorPage = frame.unreachableUrl !== undefined;
      // Chromium fires `beforeunload` only in pages that somebody has used.
      session.send('Runtime.evaluate', { expression: '0', userGesture: true }).catch(ignoreRefusal);
      if (!this.#isErrorPage) this.emit('did-navigate', {}, this.#url, 200, '');
    });
    session.on('Page.navigatedWithinDocument', ({ frameId, url }) => {
      if (frameId !== id) return;
      // It was announced like any other, as by Back, but leaves no document: the next question is about the window.
      this.#isLeaving = false;
      this.#url = fromChromium(url);
    });
    session.on('Page.domContentEventFired', () => this.emit('dom-ready', {}));
    session.on('Page.loadEventFired', () => void this.#finishLoading(page).catch(ignoreRefusal));
    session.on('Page.frameRequestedNavigation', ({ frameId }) => {
      if (frameId === id) this.#isLeaving = true;
    });
    session.on('Page.frameStartedNavigating', ({ frameId }) => {
      if (frameId === id) this.#isLeaving = true;
    });
    session.on('Page.javascriptDialogOpening', ({ type }) => {
      if (type === 'beforeunload') this.#answerUnload(page);
    });
    session.on('Page.windowOpen', (request) => this.#requested.push(request));
    session.on('Fetch.requestPaused', (paused) => void this.#passDocument(page, paused).catch(ignoreRefusal));
    session.on('Inspector.targetCrashed', () =>
      this.emit('render-process-gone', {}, { reason: 'crashed', exitCode: 1 }),
    );
    session.on('ended', () => {
      this.#isDestroyed = true;
      this.emit('destroyed');
    });
    onConsoleMessage(session, (message) => this.emit('console-message', message));
  }

  async #finishLoading({ session }: Page): Promise<void> {
    if (this.#isErrorPage) return;
    // The title is fetched before the events go out, so that their listeners already find it with
    // `getTitle`.
    const { result } = await session.send('Runtime.evaluate', { expression: 'document.title' });
    this.#title = result.value;
    this.emit('page-title-updated', {}, this.#title, true);
    this.emit('did-finish-load', {});
  }

  #stopLoading(): void {
    this.#isLoading = false;
    // What was announced may lead to no document, as a link to a mail address.
    this.#isLeaving = false;
    this.emit('did-stop-loading');
  }

  /**
   * Waits for whichever comes first, the loaded document or the end of the page. The controller
   * can serve as the options of `once`, which reads its `signal`. Aborting at the end removes the
   * listener that is left over, and the rejection this causes has no effect, because the race is
   * already decided.
   */
  async #untilLoaded(): Promise<void> {
    const waiting = new AbortController();
    const loaded = once(this, 'did-finish-load', waiting);
    const closed = once(this, 'destroyed', waiting).then(() => {
      throw new Error(`The window closed while it loaded '${this.#url}'`);
    });
    await Promise.race([loaded, closed]).finally(() => waiting.abort());
  }

  /**
   * While the page navigates, its `beforeunload` is accepted without asking, otherwise the frame
   * decides whether the window may close. The flag holds for one question: if the next one comes
   * without a new navigation, it is about the window.
   */
  #answerUnload({ session }: Page): void {
    const accept = this.#isLeaving || this.#frame.mayClose();
    this.#isLeaving = false;
    session.send('Page.handleJavaScriptDialog', { accept }).catch(ignoreRefusal);
  }

  /** Handles a document before its request, and again when its headers have arrived. */
  async #passDocument({ id, session }: Page, paused: Protocol.Fetch.requestPausedPayload): Promise<void> {
    const { requestId, frameId, request, redirectedRequestId, responseStatusCode } = paused;
    // A status code is present only when the response has arrived. The permissions were settled
    // when the request itself paused.
    if (responseStatusCode !== undefined) return applyHeaderRule(session, paused);
    if (frameId === id) {
      // A chain of redirects is asked about once, at its first request: those that follow carry a
      // `redirectedRequestId`.
      const needsPermission = !this.#isLoadingUrl && !redirectedRequestId;
      const url = fromChromium(request.url);
      const navigation = { url, isMainFrame: true, isSameDocument: false };
      if (needsPermission && !isPermitted(this, 'will-navigate', navigation, url)) {
        // The page stays where it is, so a later `beforeunload` is about the window again.
        this.#isLeaving = false;
        await session.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
        return;
      }
      // Gets Chromium's form of the address, as `decidePermissions` translates it itself for the
      // handlers. It has to finish before the request continues.
      await decidePermissions(this.#browser.session, this, request.url);
    }
    await session.send('Fetch.continueRequest', { requestId });
  }

  /**
   * Sorts the page's messages by kind: focus goes to the frame, notices are shown, `send` is
   * emitted without a reply, and what remains is a call that waits for an answer. Replies go to
   * the context that the message came from.
   */
  async #receive(message: FromPage, context: number): Promise<void> {
    if (message.kind === 'focus') {
      this.#frame.focusChanged(message.has);
      return;
    }
    if (message.kind === 'notice') {
      const { id, ...options } = message.notice;
      // The id stays out of the options and comes back with each event, which tells the page which
      // of its notices is meant.
      showForPage(options, (type) => this.#link?.post({ kind: 'notice', event: { id, type } }, context));
      return;
    }
    const { channel, args, url } = message;
    const senderFrame = strict('senderFrame', { url: fromChromium(url), parent: null });
    const event = { sender: this, senderFrame } as unknown as Electron.IpcMainInvokeEvent;
    if (message.kind === 'send') {
      ipcMain.emit(channel, event, ...args);
      return;
    }
    const { id } = message;
    try {
      // Posting stands inside the `try` as well, so that a value that cannot be posted is reported
      // as a failure and the caller does not wait for ever.
      this.#link?.post({ kind: 'answer', id, value: await answerRequest(channel, event, args) }, context);
    } catch (error) {
      // If the handler of `save` throws `new Error('full')`, the page reads `Error invoking remote
      // method 'save': Error: full`.
      const text = `Error invoking remote method '${channel}': ${error}`;
      this.#link?.post({ kind: 'failure', id, message: text }, context);
    }
  }
}
