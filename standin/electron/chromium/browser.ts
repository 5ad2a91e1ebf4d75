import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync } from 'node:fs';
import type { Readable, Writable } from 'node:stream';
import { Connection, ignoreRefusal, type Session } from './connection';
import { findChromium, isHeadless } from './find';
import { browserSwitches, profileSwitches } from './switches';

export interface Page {
  /** The id of its target and of its main frame. */
  id: string;
  session: Session;
}

/** A window before its first page. */
export interface EmptyWindow {
  width: number;
  height: number;
  title: string;
  backgroundColor: string;
}

export interface BrowserEvents {
  /** A page has opened another one, which is paused. */
  onPopUp(page: Page, openerId: string): void;
  onEnd(complaint: string): void;
}

const GRACE_MS = 2000;

/** On a display a window starts with a placeholder page, which the application must not notice. */
async function pastFirstPage(page: Page): Promise<Page> {
  const { session } = page;
  // On a busy machine it has loaded before the command is answered.
  const isOver = Promise.race([once(session, 'Page.frameStoppedLoading'), once(session, 'ended')]);
  await session.send('Page.enable');
  await session.send('Runtime.runIfWaitingForDebugger');
  await isOver;
  return page;
}

/** The running Chromium and the windows that open in it. */
export class Browser {
  readonly session: Session;
  readonly #program: string;
  readonly #profile: string;
  /** Keeps crash reports and library caches in the profile. */
  readonly #environment: NodeJS.ProcessEnv;
  readonly #process: ChildProcess;
  /** Receives the next page that was not opened by another page. */
  #expecting: ((page: Page) => void) | undefined;
  /** Windows open one after the other. */
  #last: Promise<unknown>;

  constructor(profile: string, events: BrowserEvents) {
    const program = findChromium();
    if (!program)
      throw new Error(
        'Chromium is missing. Install it, or name the path of its program in the setting CHROMIUM.',
      );
    mkdirSync(profile, { recursive: true });
    this.#program = program;
    this.#profile = profile;
    this.#environment = { ...process.env, XDG_CACHE_HOME: profile, BREAKPAD_DUMP_LOCATION: profile };
    // Chromium exits when these pipes close.
    const stdio = ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'] as const;
    this.#process = spawn(program, browserSwitches(profile), { stdio: [...stdio], env: this.#environment });

    let complaint = '';
    this.#process.stderr?.on('data', (text) => {
      complaint = String(text);
      if (complaint.includes('DevTools listening')) process.stderr.write(complaint);
    });
    this.#process.on('error', (error) => events.onEnd(error.message));
    this.#process.on('exit', () => events.onEnd(complaint));

    const connection = new Connection(
      this.#process.stdio[3] as Writable,
      this.#process.stdio[4] as unknown as Readable,
    );
    this.session = connection.browser;
    this.session.on('Target.attachedToTarget', ({ sessionId, targetInfo }) => {
      const page = { id: targetInfo.targetId, session: connection.session(sessionId) };
      if (targetInfo.openerId) events.onPopUp(page, targetInfo.openerId);
      else this.#expecting?.(page);
    });
    this.session.on('Target.detachedFromTarget', ({ sessionId }) => connection.end(sessionId));
    const attach = { autoAttach: true, waitForDebuggerOnStart: true, flatten: true };
    this.#last = this.session.send('Target.setAutoAttach', { ...attach, filter: [{ type: 'page' }] });
    this.#last.catch(ignoreRefusal);
  }

  /** Opens a window with a paused, empty page. */
  openWindow(window: EmptyWindow): Promise<Page> {
    const opened = this.#last.then(() => this.#open(window));
    this.#last = opened;
    return opened;
  }

  #open({ width, height, title, backgroundColor }: EmptyWindow): Promise<Page> {
    return new Promise((resolve, reject) => {
      this.#expecting = isHeadless ? resolve : (page) => resolve(pastFirstPage(page));
      if (isHeadless) {
        const target = { url: 'about:blank', newWindow: true, width, height };
        this.session.send('Target.createTarget', target).catch(reject);
      } else {
        // A second start with the same profile opens a window in the running browser, without tabs and address bar.
        const text = title.replaceAll('<', '&lt;');
        const page = encodeURIComponent(`<title>${text}</title><body bgcolor="${backgroundColor}">`);
        const args = [...profileSwitches(this.#profile), `--app=data:text/html,${page}`];
        spawn(this.#program, args, { stdio: 'ignore', env: this.#environment });
      }
    });
  }

  closePage({ id }: Page): void {
    this.session.send('Target.closeTarget', { targetId: id }).catch(ignoreRefusal);
  }

  /** Lets Chromium save its data, and waits until it has exited. */
  async end(): Promise<void> {
    if (this.#process.exitCode !== null || this.#process.signalCode !== null) return;
    const ended = once(this.#process, 'exit');
    this.session.send('Browser.close').catch(ignoreRefusal);
    const timer = setTimeout(() => this.#process.kill('SIGKILL'), GRACE_MS);
    await ended;
    clearTimeout(timer);
  }
}
