/** What came lately, by its key, so that what is told several times counts once. */
export class RecentKeys {
  readonly #windowMs: number;
  /** When each key came. Oldest first. */
  readonly #cameAt = new Map<string, number>();

  constructor(windowMs: number) {
    this.#windowMs = windowMs;
  }

  /** Whether the key came within the window. */
  has(key: string, now = Date.now()): boolean {
    const at = this.#cameAt.get(key);
    return at !== undefined && now - at < this.#windowMs;
  }

  /** Whether the key came within the window; else it counts as come now. */
  isRepeat(key: string, now = Date.now()): boolean {
    for (const [old, at] of this.#cameAt) {
      if (now - at < this.#windowMs) break;
      this.#cameAt.delete(old);
    }
    if (this.#cameAt.has(key)) return true;
    this.#cameAt.set(key, now);
    return false;
  }
}
