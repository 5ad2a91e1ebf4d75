import type { StorageSettings } from '../../../bridge';
import { inTurn } from '../data/in-turn';
import { forgetOnWorkspaceChange } from '../data/workspace';
import { fire } from '../events';
import { local } from '../storage/local';
import {
  decodeKey,
  keyInAddress,
  type ObjectStore,
  openStore,
  resolveStorageRegion,
  SIGNED_FOR,
  trimSettings,
} from '../uploads/store';

declare module '../events' {
  interface WindowEvents {
    'imageCache:cache-cleared': undefined;
    /** The address held for this picture, named by its key or any of its addresses, is of no more use. */
    'imageCache:url-invalidated': { url: string };
  }
}

export interface ImageCacheEntry {
  /** Key of the object. */
  url: string;
  presignedUrl: string;
  expiresAt: number;
  /** A preview of what is being sent. It is given to nobody and kept nowhere. */
  isSeed?: boolean;
}

const STORAGE_KEY = 'image_cache';
/** Nobody is given an address that ends while the picture loads. */
const EXPIRY_BUFFER = 300_000;
const SEED_LIFE = 60_000;
const MAX_CONCURRENT = 8;
/** One write for a whole list of pictures. */
const SAVE_DELAY = 250;

/** An address that already holds the picture itself. */
export const isLocalMediaUrl = (source: string): boolean => /^(blob|data):/.test(source);

/** The key that a source names, or null for an address outside the store. */
function keyOf(source: string, store?: ObjectStore): string | null {
  const [, inStorage] = /\/storage\/(.*)/s.exec(source) ?? [];
  const given = inStorage === undefined ? keyInAddress(source, store) : decodeKey(inStorage);
  const key = given ?? (source.startsWith('http') ? null : source);
  // Some servers write more slashes than the store has.
  return key === null ? null : key.replace(/^\/+/, '').replace(/\/{2,}/g, '/');
}

/** Whether two texts, each a key or an address that holds one, may name one picture. */
export function isSamePicture(one: string, other: string): boolean {
  const [a, b] = [keyOf(one) ?? one, keyOf(other) ?? other];
  return a.includes(b) || b.includes(a);
}

/**
 * The addresses under which pictures of the object store can be shown. The store is private: each address is signed
 * here, and opens its picture for a week.
 */
export class ImageCache {
  readonly #now: () => number;
  readonly #entries = new Map<string, ImageCacheEntry>();
  readonly #inFlight = new Map<string, Promise<string>>();
  readonly #inTurn = inTurn(MAX_CONCURRENT);
  #store?: ObjectStore;
  #saving?: ReturnType<typeof setTimeout>;

  constructor(now = () => Date.now()) {
    this.#now = now;
    this.#restore();
    forgetOnWorkspaceChange(() => {
      this.#store = undefined;
      this.clearAll();
      this.#save();
      fire('imageCache:cache-cleared');
    });
  }

  setStorageSettings(given: StorageSettings): void {
    const settings = trimSettings(given);
    const isOnAws = !['digitalocean', 'do', 's3'].includes(settings.type);
    const region = resolveStorageRegion(settings) ?? '';
    const store = openStore({ ...settings, region }, { isOnAws });
    this.#store = store;
    if (this.#entries.size === 0) this.#restore();
    const foreign = [...this.#entries].filter(
      ([, entry]) => !entry.isSeed && !store.hasSigned(entry.presignedUrl),
    );
    if (foreign.length > 0) {
      console.log('[IMAGE CACHE] Clearing cache — storage settings changed');
      for (const [key] of foreign) this.#entries.delete(key);
      this.#save();
    }
    fire('imageCache:storage-settings-ready');
  }

  /** One text for all that name a file: its key, or the address itself of a file outside the store. */
  normalizeKey(source: string): string {
    return keyOf(source, this.#store) ?? source;
  }

  /** The address to show a picture by; the empty text when none can be had. Never fails. */
  async getImageUrl(source: string | null | undefined, force = false): Promise<string> {
    if (!source?.trim()) return '';
    if (isLocalMediaUrl(source)) return source;
    if (!this.#store) return '';
    const key = keyOf(source, this.#store);
    if (key === null) return source;
    return (!force && this.#valid(key)) || this.#lookUp(key, force);
  }

  /** The same without waiting; null when it would have to be signed first. */
  getCachedUrl(source: string | null | undefined): string | null {
    if (!source?.trim()) return null;
    if (isLocalMediaUrl(source)) return source;
    const key = keyOf(source, this.#store);
    return key === null ? source : this.#valid(key);
  }

  async refreshUrl(source: string | null | undefined): Promise<string> {
    if (!source) return '';
    if (this.#entries.delete(keyOf(source, this.#store) ?? source)) this.#save();
    return this.getImageUrl(source, true);
  }

  /** Forgets every address whose key the text names, holds or is part of. */
  clearUrl(text: string): void {
    if (!text) return;
    for (const key of this.#entries.keys()) if (isSamePicture(key, text)) this.#entries.delete(key);
    this.#save();
  }

  clearAll(): void {
    this.#entries.clear();
  }

  clearExpired(): void {
    const before = this.#entries.size;
    for (const [key, { expiresAt }] of this.#entries) if (this.#now() >= expiresAt) this.#entries.delete(key);
    const count = before - this.#entries.size;
    if (count > 0) console.log(`[IMAGE CACHE] Cleared ${count} expired entries`);
  }

  async preloadImages(sources: (string | null | undefined)[]): Promise<void> {
    await Promise.all(sources.map((source) => this.getImageUrl(source)));
  }

  seedBlobUrl(key: string, previewUrl: string): void {
    if (!key || !previewUrl) return;
    const expiresAt = this.#now() + SEED_LIFE;
    this.#entries.set(key, { url: key, presignedUrl: previewUrl, expiresAt, isSeed: true });
  }

  #isValid({ expiresAt, isSeed }: ImageCacheEntry): boolean {
    return !isSeed && this.#now() < expiresAt - EXPIRY_BUFFER;
  }

  #valid(key: string): string | null {
    const entry = this.#entries.get(key);
    return entry && this.#isValid(entry) ? entry.presignedUrl : null;
  }

  /** Callers that come together for one picture share one signing. */
  #lookUp(key: string, force: boolean): Promise<string> {
    const id = `${key}:${force}`;
    const underWay = this.#inFlight.get(id);
    if (underWay) return underWay;
    const lookup = this.#inTurn(() => this.#sign(key, force))
      .catch((error) => {
        console.error('[imageCache] Failed to sign:', error);
        return key;
      })
      .finally(() => this.#inFlight.delete(id));
    this.#inFlight.set(id, lookup);
    return lookup;
  }

  async #sign(key: string, force: boolean): Promise<string> {
    const store = this.#store;
    const kept = force ? null : this.#valid(key);
    if (kept || !store) return kept ?? '';
    const now = this.#now();
    const presignedUrl = await store.sign(key, now);
    // Another company's store took its place meanwhile: the address would open a file of the former one.
    if (store !== this.#store) return this.#sign(key, force);
    this.#entries.set(key, { url: key, presignedUrl, expiresAt: now + SIGNED_FOR * 1000 });
    this.#save();
    return presignedUrl;
  }

  #restore(): void {
    const kept = local.getJson<Record<string, ImageCacheEntry | null> | null>(STORAGE_KEY);
    for (const [key, entry] of Object.entries(kept ?? {}))
      if (entry && /^http/.test(entry.presignedUrl) && this.#isValid(entry)) this.#entries.set(key, entry);
  }

  #save(): void {
    this.#saving ??= setTimeout(() => {
      this.#saving = undefined;
      const kept = [...this.#entries].filter(([, entry]) => this.#isValid(entry));
      if (kept.length > 0) local.setJson(STORAGE_KEY, Object.fromEntries(kept));
      else local.remove(STORAGE_KEY);
    }, SAVE_DELAY);
  }
}

export const imageCache = new ImageCache();

setInterval(() => imageCache.clearExpired(), 600_000);
