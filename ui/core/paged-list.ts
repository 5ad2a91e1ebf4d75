import { useSyncExternalStore } from 'react';

export interface Page<T> {
  items: readonly T[];
  hasMore: boolean;
}

export interface PagedState<T> {
  items: readonly T[];
  /** What the server holds beyond them; on an empty list this is the first page. */
  rest: 'waiting' | 'loading' | 'failed' | 'none';
}

interface PagedListOptions<T> {
  /** Entries of a page. */
  size: number;
  /** Pages count from 1. */
  ask(page: number, size: number): Promise<Page<T>>;
}

type Update<T> = (items: readonly T[]) => readonly T[];

/**
 * A list that comes from the server page by page. Entries may be changed, join and go while it loads: an answer that
 * does not know of a change is asked for again.
 */
export class PagedList<T extends { id: number }> {
  readonly #options: PagedListOptions<T>;
  readonly #listeners = new Set<() => void>();
  readonly #underWay = new Set<Promise<unknown>>();
  #state: PagedState<T> = { items: [], rest: 'waiting' };
  #changes = 0;

  constructor(options: PagedListOptions<T>) {
    this.#options = options;
  }

  readonly getState = (): PagedState<T> => this.#state;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    return () => {
      this.#listeners.delete(listener);
      this.#shorten();
    };
  };

  /** Loads the next page, or the one that failed. */
  readonly loadMore = async (): Promise<void> => {
    const { rest } = this.#state;
    if (rest === 'loading' || rest === 'none') return;
    this.#set({ rest: 'loading' });
    const { size, ask } = this.#options;
    try {
      const next = await this.settled(() => ask(Math.floor(this.#state.items.length / size) + 1, size));
      const known = new Set(this.#state.items.map(({ id }) => id));
      const joining = next.items.filter(({ id }) => !known.has(id));
      // So much has joined above unheard that this page only holds what is here already.
      if (joining.length === 0 && next.hasMore) return this.refresh(size);
      this.#set({ items: [...this.#state.items, ...joining], rest: next.hasMore ? 'waiting' : 'none' });
    } catch {
      this.#set({ rest: 'failed' });
    }
  };

  /** Brings what is loaded up to date, with so many entries more. When that fails, it stays as it was. */
  async refresh(more = 0): Promise<void> {
    const { items, rest } = this.#state;
    if (items.length === 0 && rest !== 'none') return this.loadMore();
    const { size, ask } = this.#options;
    try {
      const now = await this.settled(() => ask(1, Math.max(size, this.#state.items.length + more)));
      this.update(() => now.items);
      this.#set({ rest: now.hasMore ? 'waiting' : 'none' });
    } catch {
      if (this.#state.rest === 'loading') this.#set({ rest: 'failed' });
    }
  }

  /** Takes over what happened at the server. */
  update(change: Update<T>): void {
    this.#changes++;
    this.#set({ items: change(this.#state.items) });
  }

  /** Takes in what has just come into being. */
  add(item: T): void {
    this.update((items) => [item, ...items]);
    this.#shorten();
  }

  /** Shows a change at once, and takes it back when the server refuses it. */
  async change(change: Update<T>, undo: Update<T>, request: Promise<unknown>): Promise<boolean> {
    this.update(change);
    this.#underWay.add(request);
    try {
      await request;
      return true;
    } catch {
      this.update(undo);
      return false;
    } finally {
      this.#underWay.delete(request);
    }
  }

  /** Asks until the answer knows of every change. */
  async settled<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
    for (;;) {
      while (this.#underWay.size > 0) await Promise.allSettled(this.#underWay);
      const asked = this.#changes;
      const answer = await ask();
      if (asked === this.#changes) return answer;
    }
  }

  /** What nobody looks at keeps its first page, or it would grow for as long as the application is open. */
  #shorten(): void {
    const { size } = this.#options;
    const { items, rest } = this.#state;
    if (this.#listeners.size > 0 || items.length <= size) return;
    this.update(() => items.slice(0, size));
    if (rest === 'none') this.#set({ rest: 'waiting' });
  }

  #set(state: Partial<PagedState<T>>): void {
    this.#state = { ...this.#state, ...state };
    for (const listener of this.#listeners) listener();
  }
}

const UNKNOWN: PagedState<never> = { items: [], rest: 'waiting' };
const neverChanges = () => () => {};

/** The state of a list, also while there is none yet. */
export const usePagedList = <T extends { id: number }>(list: PagedList<T> | null): PagedState<T> =>
  useSyncExternalStore(list?.subscribe ?? neverChanges, list?.getState ?? (() => UNKNOWN));
