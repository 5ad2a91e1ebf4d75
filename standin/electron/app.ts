/*
 * Provides Electron's `app` object in an ordinary Node process that starts Chromium itself.
 * Creating the object schedules the start for after the current script, and `ready` follows once
 * the browser has been started. Quitting runs from `before-quit` through the closing of the
 * windows to `will-quit` and `exit`, which waits for Chromium to end. The windows share
 * `openWindows` with it and report back when one refuses to close or the last one has gone. Some
 * calls that would reach the desktop are merely recorded.
 */
import { existsSync, readFileSync, readlinkSync } from 'node:fs';
import { homedir, tmpdir } from 'node:os';
import { dirname, join, resolve } from 'node:path';
import type * as Electron from 'electron';
import { getBrowser, startBrowser } from './chromium/running';
import { switches } from './chromium/switches';
import { openWindows } from './open-windows';
import { isPermitted } from './preventable';
import { record } from './records';
import { type Part, strictEmitter } from './strict-emitter';
import { strict } from './strict-object';

/** The nearest folder above the running script that holds a package. */
function findPackage(folder: string): string {
  return existsSync(join(folder, 'package.json')) ? folder : findPackage(dirname(folder));
}

const appPath = findPackage(dirname(resolve(process.argv[1] ?? '')));
const manifest = JSON.parse(readFileSync(join(appPath, 'package.json'), 'utf8'));

class App extends strictEmitter('app') implements Part<Omit<Electron.App, 'commandLine'>> {
  name: string = manifest.productName ?? manifest.name;
  readonly isPackaged = false;
  /** macOS only, where Electron itself runs. */
  readonly dock = undefined;
  readonly commandLine = strict('commandLine', {
    appendSwitch: switches.append,
    hasSwitch: switches.has,
    getSwitchValue: switches.value,
  });
  /**
   * Holds just the paths that were set. Defaults are worked out at each request, so a later
   * `setName` or switch still changes them.
   */
  readonly #paths: Partial<Record<string, string>> = {};
  #loginItem: Electron.Settings = { openAtLogin: false };
  #isReady = false;
  /**
   * A refusing window or a prevented `will-quit` takes this back, while `#isExiting` is final.
   */
  #isQuitting = false;
  #isExiting = false;
  /** After the application's script, which sets names, paths and switches. */
  readonly #ready = new Promise<void>((resolve) => setImmediate(resolve)).then(() => this.#start());

  getName(): string {
    return this.name;
  }

  setName(name: string): void {
    this.name = name;
  }

  getVersion(): string {
    return manifest.version;
  }

  getAppPath(): string {
    return appPath;
  }

  setPath(name: string, path: string): void {
    this.#paths[name] = path;
  }

  getPath(name: string): string {
    const path = this.#paths[name] ?? this.#defaultPath(name);
    if (!path) throw new Error(`The stand-in shell has no path '${name}'`);
    return path;
  }

  #defaultPath(name: string): string | undefined {
    switch (name) {
      case 'home':
        return homedir();
      case 'temp':
        return tmpdir();
      case 'downloads':
        return join(homedir(), 'Downloads');
      case 'appData':
        // An empty variable counts as unset here, hence `||` rather than `??`.
        return process.env.XDG_CONFIG_HOME || join(homedir(), '.config');
      case 'userData':
        return switches.value('user-data-dir') || join(this.getPath('appData'), this.name);
    }
  }

  isReady(): boolean {
    return this.#isReady;
  }

  whenReady(): Promise<void> {
    return this.#ready;
  }

  getLoginItemSettings(): Electron.LoginItemSettings {
    const { openAtLogin = false } = this.#loginItem;
    return { openAtLogin, executableWillLaunchAtLogin: openAtLogin } as Electron.LoginItemSettings;
  }

  setLoginItemSettings(settings: Electron.Settings): void {
    this.#loginItem = settings;
    record('app.setLoginItemSettings', settings);
  }

  setBadgeCount(count = 0): boolean {
    record('app.setBadgeCount', count);
    return true;
  }

  relaunch(): void {
    record('app.relaunch');
  }

  /** A link in Chromium's profile names the process that uses it. */
  requestSingleInstanceLock(): boolean {
    try {
      const owner = readlinkSync(join(this.#profile, 'SingletonLock'));
      // The link's target ends in the process id: `my-host-4242` gives 4242, taken from the end
      // because the host name may contain hyphens. Signal 0 only tests whether the process exists.
      // A missing link or process throws, which means the lock is free.
      process.kill(Number(owner.split('-').pop()), 0);
    } catch {
      return true;
    }
    console.error(`${this.name} is running already.`);
    return false;
  }

  /** Quits unless a listener or a window prevents it. */
  quit(): void {
    if (this.#isQuitting || !isPermitted(this, 'before-quit')) return;
    // Set before the windows close, so that the last one to go finishes the quit instead of
    // raising `window-all-closed`.
    this.#isQuitting = true;
    // Without windows nothing would call `lastWindowClosed`, so the quit is finished here.
    if (openWindows.size === 0) this.#finishQuitting();
    for (const window of [...openWindows]) window.close();
  }

  /** Exits without asking. */
  exit(code = 0): void {
    if (!this.#isReady) process.exit(code);
    if (this.#isExiting) return;
    this.#isQuitting = true;
    // Must precede the destroying of windows and the end of Chromium: `lastWindowClosed` and
    // `onEnd` then return early instead of quitting again or exiting with code 1.
    this.#isExiting = true;
    for (const window of [...openWindows]) window.destroy();
    this.emit('quit', {}, code);
    void getBrowser()
      .end()
      .finally(() => process.exit(code));
  }

  /** A window has refused to close. */
  stopQuitting(): void {
    this.#isQuitting = false;
  }

  lastWindowClosed(): void {
    if (this.#isExiting) return;
    // `emit` reports whether anybody listened; without a listener for `window-all-closed` the
    // application quits.
    if (this.#isQuitting) this.#finishQuitting();
    else if (!this.emit('window-all-closed')) this.quit();
  }

  /** As in Electron, another quit is ignored until the promises of this turn have settled. */
  #finishQuitting(): void {
    setImmediate(() => {
      // If `will-quit` was prevented, this becomes false and a later quit can succeed; if `exit`
      // has begun, it stays true.
      this.#isQuitting = this.#isExiting;
    });
    if (isPermitted(this, 'will-quit')) this.exit();
  }

  get #profile(): string {
    return join(this.getPath('userData'), 'chromium');
  }

  #start(): void {
    try {
      this.#startBrowser();
    } catch (error) {
      console.error((error as Error).message);
      process.exit(1);
    }
    // Set before the event, so that listeners of `ready` already see `isReady()` as true.
    this.#isReady = true;
    this.emit('ready', {}, {});
  }

  #startBrowser(): void {
    startBrowser(this.#profile, {
      onPopUp: (page, openerId) => {
        // Hands the new page to the window whose own page opened it.
        for (const { webContents } of openWindows)
          if (webContents.pageId === openerId) webContents.answerPopUp(page);
      },
      onEnd: (complaint) => {
        if (this.#isExiting) return;
        console.error('Chromium ended unexpectedly.', complaint);
        process.exit(1);
      },
    });
  }
}

export const app = new App();
