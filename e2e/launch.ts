import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { type Browser, chromium, type Page } from 'playwright-core';
import { type Control, controlOver } from '../standin/electron/control';
import { shellCommand } from '../standin/electron/locate';
import { closeWindowOf } from './inspector';

export interface LaunchOptions {
  /** The folder of the application's package, if it is not Rivive itself. */
  application?: string;
  /** Origin of the employee API. */
  api?: string;
  env?: NodeJS.ProcessEnv;
  /** Chromium's switches, such as those for a microphone that plays a file. */
  switches?: string[];
}

/** The local company has all its servers at one address. */
const serversAt = (api: string) => ({
  RIVIVE_API_HOST: api,
  RIVIVE_REALTIME_HOST: new URL(api).host,
  RIVIVE_ICON_SERVICE: `${api}/icons`,
});

const ROOT = fileURLToPath(new URL('..', import.meta.url));
/** A busy machine takes its time to start an application. */
const PATIENCE_MS = 60_000;
const FAREWELL_MS = 10_000;

async function eventually<T>(find: () => T | undefined, complaint: () => string): Promise<T> {
  for (const deadline = Date.now() + PATIENCE_MS; Date.now() < deadline; ) {
    const found = find();
    if (found) return found;
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
  throw new Error(complaint());
}

/** What can be asked when a test has failed. */
export const running = new Set<Run>();

/** Starts the built application, in Electron or on its stand-in, with a person's empty folder of its own. */
export async function launch(options: LaunchOptions = {}) {
  const userData = mkdtempSync(join(tmpdir(), 'rivive-e2e-'));
  let run = await Run.start(options, userData);

  return {
    /** The folder in which the application keeps everything. */
    userData,
    /** The window at an address that holds this text, such as its route, as soon as there is one. */
    window: (part: string): Promise<Page> => run.window(part),
    windowGone: (part: string): Promise<unknown> => run.windowGone(part),
    /** Presses the X of the window. Whether that closes it is the application's decision. */
    closeByPerson: (page: Page): Promise<void> => run.closeByPerson(page),
    /** Plays the person and the system around the window, where they can be played: not in Electron itself. */
    get shell(): Control | undefined {
      return run.shell;
    },
    /** Of the desktop process. */
    get pid(): number | undefined {
      return run.pid;
    },
    /** All that the desktop process has written since it was started last. */
    output: (): string => run.output,
    /** Waits until the application ends by itself. */
    ended: (): Promise<unknown> => run.exited,
    /** Ends it and starts it again as the same person on the same machine. */
    async restart(): Promise<void> {
      await run.stop();
      run = await Run.start(options, userData);
    },
    async stop(): Promise<void> {
      await run.stop();
      rmSync(userData, { recursive: true, force: true, maxRetries: 20, retryDelay: 50 });
    },
  };
}

export type Application = Awaited<ReturnType<typeof launch>>;

class Run {
  static async start(
    { application = ROOT, api, env, switches = [] }: LaunchOptions,
    userData: string,
  ): Promise<Run> {
    const { program, args, isElectron } = shellCommand(application, [
      '--remote-debugging-port=0',
      ...switches,
    ]);
    const child = spawn(program, isElectron ? [...args, '--inspect=0'] : args, {
      env: { ...process.env, RIVIVE_USER_DATA: userData, ...(api && serversAt(api)), ...env },
      stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
    });
    const run = new Run(child, isElectron);
    running.add(run);
    await run.#connect();
    return run;
  }

  readonly shell?: Control;
  readonly exited: Promise<unknown>;
  output = '';
  readonly #process: ChildProcess;
  #browser: Browser | undefined;

  private constructor(child: ChildProcess, isElectron: boolean) {
    this.#process = child;
    this.exited = once(child, 'exit');
    if (!isElectron) this.shell = controlOver(child);
    for (const stream of [child.stdout, child.stderr])
      stream?.setEncoding('utf8').on('data', (text) => {
        this.output += text;
      });
  }

  get pid(): number | undefined {
    return this.#process.pid;
  }

  async #connect(): Promise<void> {
    const address = await this.#announced(/DevTools listening on (ws:\S+)/);
    this.#browser = await chromium.connectOverCDP(address);
    // A page's question whether to leave is for the application to answer; without a listener the test would do it.
    const leaveDialogs = (page: Page) => page.on('dialog', () => {});
    const [context] = this.#browser.contexts();
    context?.on('page', leaveDialogs).pages().forEach(leaveDialogs);
  }

  /** An address that the process writes when it is ready to be reached there. */
  #announced(line: RegExp): Promise<string> {
    const hasEnded = () => this.#process.exitCode !== null;
    return eventually(
      () => {
        if (hasEnded()) throw new Error(`The application ended early:\n${this.output}`);
        return line.exec(this.output)?.[1];
      },
      () => `The application did not start:\n${this.output}`,
    );
  }

  #pages(): Page[] {
    return this.#browser?.contexts().flatMap((context) => context.pages()) ?? [];
  }

  #find(part: string): Page | undefined {
    return this.#pages().find((page) => page.url().includes(part));
  }

  window(part: string): Promise<Page> {
    return eventually(
      () => this.#find(part),
      () => `No window shows ${part}:\n${this.output}`,
    );
  }

  /** Each window as a person finds it, and the last lines that the desktop process has written. */
  async describe(): Promise<string> {
    const windows = this.#pages().map(async (page) => {
      const content = await page
        .locator('body')
        .ariaSnapshot({ timeout: 1000 })
        .catch(() => 'does not answer');
      return `${page.url()}\n${content}`;
    });
    return [...(await Promise.all(windows)), this.output.slice(-3000)].join('\n\n');
  }

  windowGone(part: string): Promise<unknown> {
    return eventually(
      () => !this.#find(part),
      () => `A window still shows ${part}`,
    );
  }

  async closeByPerson(page: Page): Promise<void> {
    if (!this.shell) {
      await closeWindowOf(page.url(), await this.#announced(/Debugger listening on (ws:\S+)/));
      return;
    }
    // Chromium asks a page before it closes only if somebody has used it.
    const session = await page.context().newCDPSession(page);
    await session.send('Runtime.evaluate', { expression: '0', userGesture: true });
    await page.close({ runBeforeUnload: true });
  }

  async stop(): Promise<void> {
    running.delete(this);
    await this.#browser?.close();
    this.#process.kill();
    // In Electron the application is asked first, and may object.
    const timer = setTimeout(() => this.#process.kill('SIGKILL'), FAREWELL_MS);
    await this.exited;
    clearTimeout(timer);
  }
}
