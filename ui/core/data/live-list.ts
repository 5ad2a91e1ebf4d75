import { useEffect } from 'react';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { coalesce } from './coalesce';
import { optimisticChanges } from './optimistic-changes';

type Id = number | string;

export interface Page<T> {
  items: readonly T[];
  hasMore: boolean;
}

/** What the server holds beyond what is there; on an empty list this is the first page. */
export type Rest = 'waiting' | 'loading' | 'failed' | 'none';

/** What an event, or a change of one's own, does to the entries. It may be done again to an answer that knows of it. */
export type Update<T> = (items: readonly T[]) => readonly T[];

/** Entries that are requested at once. */
const LARGEST = 100;
/** For so long after a page has come, something may still turn out to be gone that the page was counted without. */
const JOINT_MS = 10_000;

function idsOfChanged<T extends { id: Id }>(before: readonly T[], after: readonly T[]): Id[] {
  const gone = new Set(before);
  const joined = after.filter((entry) => !gone.delete(entry));
  return [...joined, ...gone].map(({ id }) => id);
}

function withoutRepeats<T extends { id: Id }>(items: readonly T[]): readonly T[] {
  const seen = new Set<Id>();
  return items.filter(({ id }) => !seen.has(id) && seen.add(id));
}

/**
 * A list that comes from the server page by page, counted from 1, while its entries join, change and go. What happens
 * while an answer is under way is done to the answer as well: however much happens, nothing is requested twice for it.
 */
export function liveList<T extends { id: Id }>(
  size: number,
  load: (page: number, size: number) => Promise<Page<T>>,
) {
  const store = createStore(() => ({ items: [] as readonly T[], rest: 'waiting' as Rest }));
  /** The entries as the server has them. */
  let known: readonly T[] = [];
  /** What has happened since the request under way. */
  let updates: Update<T>[] | undefined;
  let turn: Promise<unknown> = Promise.resolve();
  let pageCameAt = Number.NEGATIVE_INFINITY;
  let viewers = 0;

  const own = optimisticChanges<readonly T[]>({ accept: update, show: () => show() });
  const show = (rest = store.getState().rest) => store.setState({ items: own.over(known), rest });

  /** What nobody looks at keeps its first page, or it would grow for as long as the application is open. */
  function shorten(): void {
    if (viewers > 0 || updates || known.length <= size) return;
    known = known.slice(0, size);
    show('waiting');
  }

  /** Takes over what happened at the server. */
  function update(change: Update<T>): void {
    const { length } = known;
    known = change(known);
    updates?.push(change);
    show();
    // Pages are counted from the top, so that one which came meanwhile may leave out as many entries as went.
    if (known.length < length && Date.now() - pageCameAt < JOINT_MS) void refresh();
    shorten();
  }

  /** Sends one request at a time, and hands over the answer as it is by now. */
  function request(question: () => [page: number, size: number], take: (answer: Page<T>) => void) {
    const request = turn.then(async () => {
      updates = [];
      try {
        const { items, hasMore } = await load(...question());
        take({ items: withoutRepeats(updates.reduce((now, change) => change(now), items)), hasMore });
      } finally {
        updates = undefined;
        shorten();
      }
    });
    turn = request.catch(() => {});
    return request;
  }

  /** Loads what is there anew, and `more` entries. Of a long list only the beginning changes unheard. */
  async function reload(more: number): Promise<void> {
    const count = () => Math.min(Math.max(size, known.length + more), LARGEST);
    await request(
      () => [1, count()],
      ({ items, hasMore }) => {
        const end = known.findIndex(({ id }) => id === items.at(-1)?.id);
        const further = count() === LARGEST && end >= 0 ? known.slice(end + 1) : [];
        known = withoutRepeats([...items, ...further]);
        const isAwaited = more === 0 && store.getState().rest === 'loading';
        show(isAwaited ? 'loading' : hasMore ? 'waiting' : 'none');
      },
    );
  }

  /** Adds the next page, and returns whether it could: it begins where the known entries end. */
  async function addPage(): Promise<boolean> {
    let fits = false;
    await request(
      () => [Math.floor(known.length / size) + 1, size],
      ({ items, hasMore }) => {
        const ids = new Set(known.map(({ id }) => id));
        const joining = items.filter(({ id }) => !ids.has(id));
        fits = joining.length > 0 ? joining[0] === items.at(-joining.length) : !hasMore;
        if (!fits) return;
        known = [...known, ...joining];
        show(hasMore ? 'waiting' : 'none');
      },
    );
    return fits;
  }

  /** Loads the next page, or the one that failed. */
  async function loadMore(): Promise<void> {
    const { rest } = store.getState();
    if (rest === 'loading' || rest === 'none') return;
    show('loading');
    pageCameAt = Number.POSITIVE_INFINITY;
    try {
      const last = known.at(-1)?.id;
      // Where much has joined above, the page holds what is here already, or what belongs before it.
      if (!(await addPage())) for (let more = size; known.at(-1)?.id === last; more *= 2) await reload(more);
    } catch {
      show('failed');
    }
    pageCameAt = Date.now();
  }

  const reloadOnce = coalesce(() => reload(0));

  /** Brings what is loaded up to date, once for all calls that come together. Where that fails, it stays. */
  function refresh(): Promise<void> {
    const { rest } = store.getState();
    const isUnseen = known.length === 0 && (rest === 'waiting' || rest === 'failed');
    return isUnseen ? loadMore() : reloadOnce();
  }

  return {
    store,
    update,
    loadMore,
    refresh,

    /**
     * An optimistic change: it shows at once, is sent after earlier changes of the same entries, and is rolled back when
     * the server refuses it. `send` may return the change that the server has really made. `about` is `'all'` for a
     * change that also concerns entries that are not loaded.
     */
    change(apply: Update<T>, send: () => Promise<Update<T> | unknown>, about?: 'all'): Promise<boolean> {
      const { items } = store.getState();
      return own.change(about ?? idsOfChanged(items, apply(items)), apply, send);
    },

    settled: own.settled,

    /** To be called by the code that shows the list; returns the operation that ends it. */
    open(): () => void {
      viewers++;
      return () => {
        viewers--;
        shorten();
      };
    },
  };
}

export type LiveList<T extends { id: Id }> = ReturnType<typeof liveList<T>>;

const NONE = liveList<never>(1, async () => ({ items: [], hasMore: false }));

/** The entries of a list and what more there is, also while there is no list yet. */
export function useLiveList<T extends { id: Id }>(list: LiveList<T> | null) {
  useEffect(() => list?.open(), [list]);
  return useStore((list ?? NONE).store);
}
