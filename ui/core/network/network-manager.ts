import { servers } from '../config';

const NETWORK_PROBE_INTERVAL_MS = 20_000;
const NETWORK_PROBE_TIMEOUT_MS = 8000;
/** Failed backend probes in a row before the internet is asked. */
const NETWORK_PROBE_FAILURE_LIMIT = 2;
const OFFLINE_RECHECK_MS = 10_000;

const isLocal = /^http:\/\/(127\.0\.0\.1|localhost)(:|$)/.test(servers.api);

/** Who answers when the internet is up. For a server on this machine, this machine is all the internet there is. */
export const INTERNET_PROBE_URLS: readonly string[] =
  servers.probes ??
  (isLocal
    ? [`${servers.api}/up`]
    : ['https://www.gstatic.com/generate_204', 'https://www.cloudflare.com/cdn-cgi/trace']);

type Listener = (online: boolean) => void;

interface Surroundings {
  fetch?: typeof fetch;
  now?: () => number;
}

/**
 * Knows whether the employee API can be reached. The system's word alone does not count: "offline" is verified at the
 * backend, then on the internet, and a backend that is down while the internet works is not "offline".
 */
export class NetworkManager {
  static #instance: NetworkManager | undefined;

  /** The one of this page. */
  static getInstance(): NetworkManager {
    NetworkManager.#instance ??= new NetworkManager();
    return NetworkManager.#instance;
  }

  readonly #fetch: typeof fetch;
  readonly #now: () => number;
  readonly #listeners = new Set<Listener>();
  readonly #heartbeat: ReturnType<typeof setInterval>;
  #verifyTimer: ReturnType<typeof setTimeout> | undefined;
  #online = true;
  #probing = false;
  #failures = 0;
  /** The system said "offline" since the last answer "online", so that requests were refused whatever the verdict. */
  #refusing = !navigator.onLine;

  constructor({ fetch = globalThis.fetch.bind(globalThis), now = Date.now }: Surroundings = {}) {
    this.#fetch = fetch;
    this.#now = now;
    window.addEventListener('online', this.#onSystemOnline);
    window.addEventListener('offline', this.#onSystemOffline);
    this.#heartbeat = setInterval(() => this.#beat(), NETWORK_PROBE_INTERVAL_MS);
    if (navigator.onLine) this.#beat();
    else this.#checkOffline();
  }

  get isOnline(): boolean {
    return navigator.onLine && this.#online;
  }

  /** Calls back at every change of the verdict; answers the operation that ends it. */
  subscribe(callback: Listener): () => void {
    this.#listeners.add(callback);
    return () => {
      this.#listeners.delete(callback);
    };
  }

  checkConnection(): boolean {
    return this.isOnline;
  }

  getStatus(): boolean {
    return this.isOnline;
  }

  destroy(): void {
    window.removeEventListener('online', this.#onSystemOnline);
    window.removeEventListener('offline', this.#onSystemOffline);
    clearTimeout(this.#verifyTimer);
    clearInterval(this.#heartbeat);
    this.#listeners.clear();
    console.log('🧹 [NetworkManager] Event listeners cleaned up');
  }

  readonly #onSystemOnline = () => {
    console.log('🌐 [NetworkManager] Browser reports ONLINE');
    const refused = this.#refusing && this.#online;
    this.#refusing = false;
    this.#goOnline();
    // The verdict never changed, yet requests were refused: what waits for the network must hear that it is back.
    if (refused) this.#tell(true);
  };

  readonly #onSystemOffline = () => {
    console.log('📴 [NetworkManager] Browser reports OFFLINE - checking');
    this.#refusing = true;
    this.#checkOffline();
  };

  /** Any answer counts, whatever its status; nobody reads it. */
  async #reaches(address: string, method: 'HEAD' | 'GET'): Promise<boolean> {
    const limit = new AbortController();
    const timer = setTimeout(() => limit.abort(), NETWORK_PROBE_TIMEOUT_MS);
    try {
      await this.#fetch(address, { method, mode: 'no-cors', cache: 'no-store', signal: limit.signal });
      return true;
    } catch {
      return false;
    } finally {
      clearTimeout(timer);
    }
  }

  #reachesBackend(): Promise<boolean> {
    return this.#reaches(`${servers.api}/up`, 'HEAD');
  }

  async #reachesInternet(): Promise<boolean> {
    const answers = await Promise.all(
      INTERNET_PROBE_URLS.map((address) =>
        this.#reaches(`${address}${address.includes('?') ? '&' : '?'}_ts=${this.#now()}`, 'GET'),
      ),
    );
    return answers.includes(true);
  }

  async #checkOffline(): Promise<void> {
    if (await this.#reachesBackend()) {
      console.log('✅ [NetworkManager] Probe succeeded - the system was wrong');
      this.#goOnline();
      return;
    }
    if (this.#online && (await this.#reachesInternet())) {
      console.warn('🌐 [NetworkManager] Internet is UP, only the backend is unreachable - no offline banner');
      return;
    }
    console.error('❌ [NetworkManager] Probe failed — confirmed offline');
    this.#goOffline();
  }

  /** Two backend probes at most, then the internet decides. */
  async #beat(): Promise<void> {
    if (this.#probing || !this.#online) return;
    this.#probing = true;
    try {
      do {
        if (await this.#reachesBackend()) {
          this.#failures = 0;
          return;
        }
        this.#failures++;
        console.warn(
          `💔 [NetworkManager] Backend probe failed (${this.#failures}/${NETWORK_PROBE_FAILURE_LIMIT})`,
        );
      } while (this.#failures < NETWORK_PROBE_FAILURE_LIMIT);
      if (!this.#online) return;
      if (await this.#reachesInternet()) {
        console.warn(
          '🌐 [NetworkManager] Backend unreachable but internet is UP — treating as a backend outage, NOT showing offline banner.',
        );
        return;
      }
      console.error('❌ [NetworkManager] Confirmed offline — internet unreachable');
      this.#goOffline();
    } finally {
      this.#probing = false;
    }
  }

  #goOnline(): void {
    clearTimeout(this.#verifyTimer);
    this.#failures = 0;
    if (this.#online) return;
    this.#online = true;
    console.log('✅ [NetworkManager] Connection restored');
    this.#tell(true);
  }

  #goOffline(): void {
    clearTimeout(this.#verifyTimer);
    this.#verifyTimer = setTimeout(() => this.#checkOffline(), OFFLINE_RECHECK_MS);
    if (!this.#online) return;
    this.#online = false;
    console.error('❌ [NetworkManager] Connection lost');
    this.#tell(false);
  }

  #tell(online: boolean): void {
    for (const listener of this.#listeners) {
      try {
        listener(online);
      } catch (error) {
        console.error('[NetworkManager] Error in listener callback:', error);
      }
    }
  }
}

export const networkManager = NetworkManager.getInstance();
