import { createStore } from 'zustand/vanilla';
import { servers } from '../config';

const NETWORK_PROBE_INTERVAL_MS = 20_000;
const OFFLINE_PROBE_INTERVAL_MS = 10_000;
const NETWORK_PROBE_TIMEOUT_MS = 8000;

const isLocal = /^http:\/\/(127\.0\.0\.1|localhost)(:|$)/.test(servers.api);

/** Who answers when the internet is up. For a server on this machine, this machine is all the internet there is. */
export const INTERNET_PROBE_URLS: readonly string[] =
  servers.probes ??
  (isLocal
    ? [`${servers.api}/up`]
    : ['https://www.gstatic.com/generate_204', 'https://www.cloudflare.com/cdn-cgi/trace']);

/**
 * Knows whether there is a network. What the system says of it is only a reason to look: the backend is probed, then the
 * internet, and a backend that is down while the internet works is not "offline".
 */
export class NetworkManager {
  /** True while there is a network. */
  readonly state = createStore<boolean>(() => true);
  readonly #fetch: typeof fetch;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #probes = 0;

  constructor(request: typeof fetch = globalThis.fetch.bind(globalThis)) {
    this.#fetch = request;
    window.addEventListener('online', this.#look);
    window.addEventListener('offline', this.#look);
    void this.#probe();
  }

  get isOnline(): boolean {
    return this.state.getState();
  }

  /** Calls back at every change; answers the operation that ends it. */
  subscribe(callback: (isOnline: boolean) => void): () => void {
    return this.state.subscribe((isOnline) => {
      try {
        callback(isOnline);
      } catch (error) {
        console.error('[NetworkManager] Error in listener callback:', error);
      }
    });
  }

  /** To be called by the code that has just reached a server. */
  readonly confirm = (): void => this.#decide(true);

  destroy(): void {
    window.removeEventListener('online', this.#look);
    window.removeEventListener('offline', this.#look);
    clearTimeout(this.#timer);
    this.#probes++;
  }

  readonly #look = ({ type }: Event) => {
    console.log(`🌐 [NetworkManager] The system reports "${type}" - probing`);
    void this.#probe(type === 'online');
  };

  /** While offline, the internet alone is no reason to go online, unless the system has news of it. */
  async #probe(isNews = false): Promise<void> {
    const probe = ++this.#probes;
    const isReached =
      (await this.#reachesBackend()) ||
      ((this.isOnline || isNews) && ((await this.#reachesBackend()) || (await this.#reachesInternet())));
    // What began later knows better.
    if (probe === this.#probes) this.#decide(isReached);
  }

  #decide(isOnline: boolean): void {
    this.#probes++;
    clearTimeout(this.#timer);
    const interval = isOnline ? NETWORK_PROBE_INTERVAL_MS : OFFLINE_PROBE_INTERVAL_MS;
    this.#timer = setTimeout(() => this.#probe(), interval);
    if (isOnline === this.isOnline) return;
    console.log(`🌐 [NetworkManager] Connection ${isOnline ? 'restored' : 'lost'}`);
    this.state.setState(isOnline);
  }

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
        this.#reaches(`${address}${address.includes('?') ? '&' : '?'}_ts=${Date.now()}`, 'GET'),
      ),
    );
    return answers.includes(true);
  }
}

export const networkManager = new NetworkManager();
