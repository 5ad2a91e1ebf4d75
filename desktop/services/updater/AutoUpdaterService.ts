/*
 * Takes an update through check, download and installation, and tells a window of it by events.
 * The steps share one updater, loaded at first use, with its listeners attached before a caller
 * gets it. A check both returns a result and raises events. A finished download leaves a flag file
 * with its version, which the constructor reads at the next start. The installation first needs
 * the main window closed, then hands over to electron-updater, with a plain quit if that fails.
 */
import type { BrowserWindow } from 'electron';
import type { AppUpdater } from 'electron-updater';
import type { EventChannels } from '../../../bridge';
import { within } from '../../utils/within';
import { describeError } from './describe-error';
import { isVersionNewer } from './is-version-newer';
import { checkIfJustUpdated, createUpdateFlag } from './just-updated';
import type { UpdateLog } from './update-log';

const CHECK_LIMIT_MS = 30_000;
const TIMED_OUT = 'Update check timed out after 30s';
const MAX_CHECK_ATTEMPTS = 3;

type UpdateEvent = Extract<keyof EventChannels, `update-${string}`>;

export interface Dependencies {
  /** The version that runs. */
  version: string;
  flagFile: string;
  log: UpdateLog;
  loadUpdater(): Promise<AppUpdater>;
  firstWindow(): BrowserWindow | undefined;
  sendEvent<E extends UpdateEvent>(window: BrowserWindow, event: E, payload: EventChannels[E]): void;
  /**
   * False calls the installation off. It is called without its object, so an implementation cannot
   * rely on this.
   */
  closeIfAllowed(window: BrowserWindow): Promise<boolean>;
  quit(): void;
}

export interface UpdateCheckResult {
  updateAvailable: boolean;
  latestVersion: string | null;
  currentVersion: string;
  releaseNotes: string;
  /**
   * Set when the check gave no answer. updateAvailable is false then too, but does not mean that
   * the application is up to date.
   */
  error?: string;
}

/**
 * Electron throws when a destroyed window is used, and the service keeps its windows in fields
 * after they were closed.
 */
const isOpen = (window?: BrowserWindow): window is BrowserWindow => !!window && !window.isDestroyed();

/** Finds, downloads and installs new versions, and reports each step to the window in front. */
export class AutoUpdaterService {
  readonly #dependencies: Dependencies;
  #updater?: Promise<AppUpdater>;
  #loginWindow?: BrowserWindow;
  #mainWindow?: BrowserWindow;
  #updateAvailable = false;
  #isChecking = false;
  /** Since the feed's last answer. Once there were three, each check makes a single attempt. */
  #checkAttempts = 0;
  /**
   * Set before the first await, so a second request returns at once. Only a refused closing resets
   * it.
   */
  #isInstalling = false;
  #justUpdated: string | false;

  constructor(dependencies: Dependencies) {
    this.#dependencies = dependencies;
    // Reading the flag also removes the file, so the answer can be had once and is kept here until
    // it is acknowledged.
    this.#justUpdated = checkIfJustUpdated(dependencies.flagFile, dependencies.version);
    if (this.#justUpdated) dependencies.log.info(`Updated to ${this.#justUpdated}`);
  }

  setLoginWindow(window: BrowserWindow): void {
    this.#loginWindow = window;
  }

  setMainWindow(window: BrowserWindow): void {
    this.#mainWindow = window;
  }

  isUpdateAvailable(): boolean {
    return this.#updateAvailable;
  }

  isInstallingUpdate(): boolean {
    return this.#isInstalling;
  }

  getJustUpdated(): string | false {
    return this.#justUpdated;
  }

  acknowledgeJustUpdated(): void {
    this.#justUpdated = false;
  }

  /** Announces the finished update, unless a page has asked for it already. */
  showUpdateSuccessDialog(): void {
    if (!this.#justUpdated) return;
    const { version: currentVersion } = this.#dependencies;
    this.#sendToActiveWindow('update-successful', { version: this.#justUpdated, currentVersion });
  }

  /**
   * The argument changes only the error text of the result. A background check sends the same
   * events to the window.
   */
  async checkForUpdates(isBackgroundCheck = false): Promise<UpdateCheckResult> {
    const { version: currentVersion, log } = this.#dependencies;
    const none = { updateAvailable: false, latestVersion: null, currentVersion, releaseNotes: '' };
    if (this.#isChecking) {
      log.warn('Check already in progress');
      return { ...none, error: 'Check already in progress' };
    }
    this.#isChecking = true;
    try {
      // A failed load, as in a trial build, ends in the catch below. A failed request does not:
      // #requestFeed reports it and returns undefined.
      const result = await this.#requestFeed(await this.#getUpdater());
      if (!result)
        return { ...none, error: isBackgroundCheck ? 'Check failed silently (background)' : 'Check failed' };
      this.#checkAttempts = 0;
      const { version: latestVersion, releaseNotes } = result.updateInfo;
      // The listeners have run by now and may have set the field. Otherwise the versions decide:
      // 1.6.10 is newer than a running 1.6.9, as 10 exceeds 9.
      this.#updateAvailable ||= isVersionNewer(latestVersion, currentVersion);
      if (!this.#updateAvailable) return { ...none, latestVersion };
      // electron-updater may also give a list of notes or null. These become false and, like an
      // empty text, lead to the default below.
      const notes = typeof releaseNotes === 'string' && releaseNotes;
      return {
        updateAvailable: true,
        latestVersion,
        currentVersion,
        releaseNotes: notes || 'No release notes available',
      };
    } catch (error) {
      log.error(`The updater cannot be used: ${error}`);
      const message = describeError(error as Error);
      this.#sendToActiveWindow('update-error', { message });
      return { ...none, error: message };
    } finally {
      this.#isChecking = false;
    }
  }

  async checkForUpdatesInBackground(): Promise<UpdateCheckResult> {
    const { log } = this.#dependencies;
    log.info('Checking in the background');
    const result = await this.checkForUpdates(true);
    log.info(result.error ?? `An update is ${result.updateAvailable ? '' : 'not '}available`);
    return result;
  }

  /** Downloads the update and returns whether that succeeded. It is installed on request, or with the next quit. */
  async downloadAndInstall(): Promise<boolean> {
    this.#report('⬇️ Starting download...');
    this.#sendToActiveWindow('update-downloading', { percent: 0, transferred: 0, total: 0 });
    try {
      // Resolves when the download is complete; meanwhile the listeners report progress and write
      // the flag. Without an earlier check that found an update, electron-updater rejects, and the
      // catch reports it.
      await (await this.#getUpdater()).downloadUpdate();
      return true;
    } catch (error) {
      const message = describeError(error as Error);
      this.#report(`❌ Download failed: ${message}`);
      this.#sendToActiveWindow('update-error', { message });
      return false;
    }
  }

  /** Restarts into the new version, unless the employee is checked in. */
  async quitAndInstallUpdate(): Promise<void> {
    if (this.#isInstalling) return;
    const { closeIfAllowed, log } = this.#dependencies;
    this.#isInstalling = true;
    try {
      if (isOpen(this.#mainWindow) && !(await closeIfAllowed(this.#mainWindow))) {
        this.#isInstalling = false;
        log.info('Not installed, as the employee is at work');
        this.#sendToActiveWindow('update-error', { message: 'Check out before you install the update' });
        return;
      }
      log.info('Installing');
      const updater = await this.#getUpdater();
      // quitAndInstall returns nothing, and a failure may come only as an error event. The
      // listener is attached this late so that a failed check or download does not quit the
      // application.
      updater.once('error', this.#quitInstead);
      updater.quitAndInstall(true, true);
    } catch (error) {
      this.#quitInstead(error as Error);
    }
  }

  /** The main window is closed by then. The quit tries the installation once more. */
  readonly #quitInstead = (error: Error): void => {
    this.#dependencies.log.error(`The update was not installed: ${error.message}`);
    this.#dependencies.quit();
  };

  #getUpdater(): Promise<AppUpdater> {
    // The promise is stored, not the updater, so calls that overlap share one load and the
    // listeners are attached once.
    this.#updater ??= this.#dependencies.loadUpdater().then((updater) => {
      this.#setupEventListeners(updater);
      return updater;
    });
    return this.#updater;
  }

  /** Repeats a check that timed out. */
  async #requestFeed(updater: AppUpdater) {
    for (;;) {
      // Three timeouts count 1, 2, 3: the first two are repeated, being below MAX_CHECK_ATTEMPTS,
      // and the third gives up. The next check then starts at 4 and is not repeated.
      this.#checkAttempts++;
      try {
        // Without the await here, the catch below would not see a failure.
        return await within(CHECK_LIMIT_MS, updater.checkForUpdates(), TIMED_OUT);
      } catch (error) {
        const { message } = error as Error;
        // The exact comparison is needed, as TIMED_OUT contains "timed out" and not "timeout". The
        // second test finds timeouts that are reported from elsewhere.
        const isTimeout = message === TIMED_OUT || message.includes('timeout');
        this.#dependencies.log.warn(`Attempt ${this.#checkAttempts}: ${message}`);
        // The updater hands a check that is still running to the next caller, so a silent feed would be asked only once.
        if (isTimeout) Object.assign(updater, { checkForUpdatesPromise: null });
        if (isTimeout && this.#checkAttempts < MAX_CHECK_ATTEMPTS) continue;
        this.#sendToActiveWindow('update-error', { message: describeError(error as Error), isTimeout });
        return undefined;
      }
    }
  }

  #setupEventListeners(updater: AppUpdater): void {
    const { version: currentVersion, flagFile, log } = this.#dependencies;
    updater.on('checking-for-update', () => this.#sendToActiveWindow('update-checking', {}));
    updater.on('update-available', ({ version: newVersion, releaseNotes }) => {
      this.#updateAvailable = true;
      this.#sendToActiveWindow('update-available', { currentVersion, newVersion, releaseNotes });
    });
    // Only here is a found update taken back; a failed check leaves isUpdateAvailable as it was.
    updater.on('update-not-available', ({ version: latestVersion }) => {
      this.#updateAvailable = false;
      this.#report(`📦 Server version: v${latestVersion}`);
      this.#report(`📦 Your version: v${currentVersion}`);
      this.#sendToActiveWindow('update-not-available', { currentVersion, latestVersion });
    });
    // The caller of a failed step reports it. An attempt that was given up fails while the next one is running.
    updater.on('error', ({ message }) => log.warn(message));
    updater.on('download-progress', ({ percent, transferred, total, bytesPerSecond }) => {
      const progress = { percent: Math.round(percent), transferred, total, bytesPerSecond };
      this.#sendToActiveWindow('update-downloading', progress);
    });
    updater.on('update-downloaded', ({ version }) => {
      // The flag only serves the announcement, so a failure to write it must not keep the window
      // from hearing that the update is ready.
      try {
        createUpdateFlag(flagFile, version);
      } catch (error) {
        log.warn(`The next start will not announce the update: ${error}`);
      }
      this.#sendToActiveWindow('update-downloaded', { version, autoRestart: false });
    });
  }

  #report(message: string): void {
    this.#dependencies.log.info(message);
    this.#sendToActiveWindow('update-log', { message });
  }

  #getActiveWindow(): BrowserWindow | undefined {
    // While both are open, the login window gets the events.
    return [this.#loginWindow, this.#mainWindow].find(isOpen) ?? this.#dependencies.firstWindow();
  }

  #sendToActiveWindow<E extends UpdateEvent>(event: E, payload: EventChannels[E]): void {
    const window = this.#getActiveWindow();
    if (window) this.#dependencies.sendEvent(window, event, payload);
    else this.#dependencies.log.warn(`No window is open for ${event}`);
  }
}
