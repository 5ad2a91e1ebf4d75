import { listen } from './events';
import { forgetOnWorkspaceChange, inThisWorkspace } from './workspace';

/**
 * What a module remembers of the server for the current workspace. It empties itself on `workspace:changed`, asks
 * once for callers that come together, and never keeps an answer that was asked for before the change.
 */
export class ModuleCache<K, V> {
  readonly #kept = new Map<K, { value: V; at: number }>();
  readonly #asked = new Map<K, Promise<V>>();
  readonly #maxAge: number;
  readonly #now: () => number;

  /** `maxAge` in milliseconds; entries live until the workspace changes when it is left out. */
  constructor({
    maxAge = Number.POSITIVE_INFINITY,
    now = Date.now,
  }: { maxAge?: number; now?: () => number } = {}) {
    this.#maxAge = maxAge;
    this.#now = now;
    forgetOnWorkspaceChange(() => this.clear());
    listen('answers:forget', () => this.clear());
  }

  get(key: K): V | undefined {
    const entry = this.#kept.get(key);
    return entry && this.#now() - entry.at < this.#maxAge ? entry.value : undefined;
  }

  /** What was known last, however old it is: good enough to be shown until there is a new answer. */
  last(key: K): V | undefined {
    return this.#kept.get(key)?.value;
  }

  set(key: K, value: V): void {
    this.#kept.set(key, { value, at: this.#now() });
  }

  /** Has the next load ask again, since the value has changed at the server. */
  outdate(key: K): void {
    const entry = this.#kept.get(key);
    if (entry) entry.at = Number.NEGATIVE_INFINITY;
    this.#asked.delete(key);
  }

  delete(key: K): void {
    this.#kept.delete(key);
    this.#asked.delete(key);
  }

  clear(): void {
    this.#kept.clear();
    this.#asked.clear();
  }

  /** The kept value, else the answer of `ask`, which is then kept. A failure and no value at all are kept by nobody. */
  async load(key: K, ask: () => Promise<V>): Promise<V> {
    const kept = this.get(key);
    if (kept !== undefined) return kept;
    const underWay = this.#asked.get(key);
    if (underWay) return underWay;
    const asking = inThisWorkspace(ask()).then((value) => {
      // A key that was deleted or outdated was changed meanwhile: its answer is the caller's, not the cache's.
      if (value !== undefined && this.#asked.get(key) === asking) this.set(key, value);
      return value;
    });
    this.#asked.set(key, asking);
    try {
      return await asking;
    } finally {
      if (this.#asked.get(key) === asking) this.#asked.delete(key);
    }
  }
}
