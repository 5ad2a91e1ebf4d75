import {
  defaultRangeExtractor,
  measureElement,
  useVirtualizer,
  type Virtualizer,
} from '@tanstack/react-virtual';
import {
  type ReactNode,
  type Ref,
  useCallback,
  useDeferredValue,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { glide } from '../theme/motion';
import { leftField } from '../window/layers';
import { cn } from './cn';

/** Where a reader is: an entry, and the pixels from the top edge of the list down to it. */
export interface ScrollAnchor {
  anchorId: string;
  anchorOffset: number;
}

interface ScrollOptions {
  /** Glides there, unless it is too far to see anything on the way. */
  smooth?: boolean;
}

export interface VirtualListHandle {
  /** The element that scrolls. */
  viewport: HTMLElement;
  /** The first entry in sight, by which a list can open again at the same place; nothing in an empty list. */
  computeScrollAnchor(): ScrollAnchor | undefined;
  /**
   * Shows an entry so many pixels below the top edge, in the middle, or with as little scrolling as it takes. Answers
   * whether the list has it.
   */
  scrollToKey(id: string | number, offset?: number | 'center' | 'nearest', options?: ScrollOptions): boolean;
  scrollToEnd(options?: ScrollOptions): void;
  isAtEnd(): boolean;
}

export interface VirtualListProps<T> {
  items: readonly T[];
  /** What an entry is known by, so that it keeps its place when others come or go. */
  keyOf(item: T): string | number;
  children(item: T, index: number): ReactNode;
  /** The usual height of an entry in pixels; each is measured when it shows. */
  estimatedHeight: number;
  /**
   * Opens at the last entry, or where the reader was before. Such a list follows new entries while the reader is at its
   * end. Others open at the first entry and follow none.
   */
  startAt?: 'end' | ScrollAnchor;
  /** Told at every scrolling and every change of the entries while the reader is less than a screenful from the start. */
  onNearStart?(): void;
  /** The same for the end. Leave it out when nothing can follow: with it the last entry is not the end. */
  onNearEnd?(): void;
  /** Scrolls with the entries, above the first and below the last one. */
  before?: ReactNode;
  after?: ReactNode;
  onScroll?(viewport: HTMLElement): void;
  className?: string;
  ref?: Ref<VirtualListHandle>;
}

/** A reader so many pixels above the end still counts as being there. */
const END = 80;

/** Anyone who is brought to an entry stays there for so many milliseconds, whatever joins the list. */
const SETTLING = 1000;

/** How many screenfuls a list glides past; over a longer way nobody could read anything. */
const GLIDE = 3;

/** How many pixels of a list are drawn before it has told its height, in which most lists show the rest. */
const FIRST = 300;

/** How many entries are drawn beyond either edge, once what is seen stands there. */
const BEYOND = 6;

/** How high entries were when they were last drawn: a list that opens again has them in place at once. */
const heights = new WeakMap<object, number>();

/**
 * An entry that has the focus, holds the text that is being written or plays something stays drawn wherever the reader
 * scrolls: without it the keys would lead nowhere, the next words elsewhere, and the sound would end.
 */
const isInUse = (row: Element): boolean =>
  row.contains(document.activeElement) ||
  row.contains(leftField() ?? null) ||
  [...row.querySelectorAll('audio')].some(({ paused }) => !paused);

const distanceFromEnd = ({ scrollHeight, clientHeight, scrollTop }: HTMLElement) =>
  scrollHeight - clientHeight - scrollTop;

/** A list of any length that draws only what is seen. Nothing moves under the reader when entries join, leave or grow. */
export function VirtualList<T>({
  items,
  keyOf,
  children,
  estimatedHeight,
  startAt,
  onNearStart,
  onNearEnd,
  before,
  after,
  onScroll,
  className,
  ref,
}: VirtualListProps<T>) {
  const viewport = useRef<HTMLDivElement>(null);
  const above = useRef<HTMLDivElement>(null);
  const below = useRef<HTMLDivElement>(null);
  const [heightAbove, setHeightAbove] = useState(0);
  /** Pixels between the top edge and the entry that is being shown there. */
  const landing = useRef(0);
  /** The entry to which the reader was brought last, until they move or it has settled. */
  const goal = useRef<{
    id: string | number;
    offset: number | 'center' | 'nearest';
    until: number;
    isGliding?: boolean;
  }>(undefined);
  /** Pixels between the reader and the end when they last moved or the entries last changed. */
  const fromEnd = useRef(Number.POSITIVE_INFINITY);
  /** How far down they were then. */
  const top = useRef(0);
  /** It is read upwards, and older entries join above. */
  const isLog = startAt !== undefined;
  const follows = isLog && !onNearEnd;
  const indexOf = (id: string | number) => items.findIndex((item) => String(keyOf(item)) === String(id));

  // A new function has every entry placed anew, which a long list would notice at each scrolling.
  // biome-ignore lint/correctness/useExhaustiveDependencies: an entry is known by the same key for good
  const getItemKey = useCallback((index: number) => keyOf(items[index] as T), [items]);

  const expectedHeight = (item: T) => (item instanceof Object && heights.get(item)) || estimatedHeight;

  const list: Virtualizer<HTMLDivElement, Element> = useVirtualizer({
    count: items.length,
    getScrollElement: () => viewport.current,
    estimateSize: (index) => expectedHeight(items[index] as T),
    measureElement(row, resized, instance) {
      const height = measureElement(row, resized, instance);
      const item = items[instance.indexFromElement(row)];
      if (item instanceof Object) heights.set(item, height);
      return height;
    },
    getItemKey,
    initialRect: { width: 0, height: FIRST },
    // Rows of the right place are there before the first picture; their true heights then bring them to the pixel.
    initialOffset: () => {
      const index = typeof startAt === 'object' ? indexOf(startAt.anchorId) : -1;
      const before = startAt ? items.slice(0, index < 0 ? items.length : index) : [];
      return before.reduce((sum, item) => sum + expectedHeight(item), 0);
    },
    paddingStart: heightAbove,
    scrollPaddingStart: landing.current,
    anchorTo: 'end',
    followOnAppend: follows,
    // Other lists stay at their top also when its entries turn out higher than estimated.
    scrollEndThreshold: follows ? END : -1,
    overscan: useDeferredValue(BEYOND, 1),
    rangeExtractor(range) {
      const inUse = [...list.elementsCache]
        .filter(([, row]) => isInUse(row))
        .map(([key]) => indexOf(String(key)));
      const drawn = new Set([...defaultRangeExtractor(range), ...inUse.filter((index) => index >= 0)]);
      return [...drawn].sort((a, b) => a - b);
    },
  });

  /** The middle of what was seen last by a reader who scrolls up, or above whom others joined. Nothing moves it for a while. */
  const middle = useRef<{ id: string | number; until: number }>(undefined);
  function keepMiddle(): void {
    const { scrollTop = 0, clientHeight = 0 } = viewport.current ?? {};
    const entry = list.getVirtualItemForOffset(scrollTop + clientHeight / 2);
    if (isLog && entry) middle.current = { id: String(entry.key), until: performance.now() + SETTLING };
  }
  // An entry that reaches above the top edge grows upwards, unless it fills most of the view: its text may go on at its end.
  list.shouldAdjustScrollPositionOnItemSizeChange = (entry, _, { scrollOffset, scrollRect }) => {
    const top = scrollOffset ?? 0;
    if (entry.start < top && entry.end - top < (scrollRect?.height ?? 0) / 2) return true;
    const { id = '', until = 0 } = middle.current ?? {};
    return performance.now() < until && entry.index <= indexOf(id);
  };

  const glideOver = (pixels: number) =>
    Math.abs(pixels) <= GLIDE * (viewport.current?.clientHeight ?? 0) ? glide() : 'auto';

  const handle: Omit<VirtualListHandle, 'viewport'> = {
    computeScrollAnchor() {
      const top = viewport.current?.scrollTop ?? 0;
      const entry = list.getVirtualItemForOffset(top);
      return entry && { anchorId: String(entry.key), anchorOffset: entry.start - top };
    },
    scrollToKey(id, offset = 0, { smooth } = {}) {
      const index = indexOf(id);
      if (index < 0) return false;
      const align = typeof offset === 'number' ? 'start' : offset === 'center' ? offset : 'auto';
      landing.current = typeof offset === 'number' ? offset : 0;
      list.options.scrollPaddingStart = landing.current;
      const [target = 0] = list.getOffsetForIndex(index, align) ?? [];
      list.scrollToIndex(index, {
        align,
        behavior: smooth ? glideOver(target - (list.scrollOffset ?? 0)) : 'auto',
      });
      const aimed = { id, offset, until: performance.now() + SETTLING, isGliding: smooth };
      goal.current = aimed;
      if (smooth) setTimeout(() => goal.current === aimed && endGlide(), SETTLING);
      fromEnd.current = Number.POSITIVE_INFINITY;
      return true;
    },
    scrollToEnd({ smooth } = {}) {
      goal.current = undefined;
      list.scrollToEnd({ behavior: smooth ? glideOver(list.getDistanceFromEnd()) : 'auto' });
    },
    // The element itself knows it first, and is asked while it scrolls.
    isAtEnd: () => !viewport.current || distanceFromEnd(viewport.current) <= END,
  };
  /** An entry above that turns out higher than estimated stops the browser's glide on its way. */
  const endGlide = useEffectEvent(() => {
    if (goal.current) handle.scrollToKey(goal.current.id, goal.current.offset);
  });
  useImperativeHandle(ref, () => ({ ...handle, viewport: viewport.current as HTMLElement }));

  const openAtStart = useEffectEvent(() => {
    if (!startAt) return list.scrollToOffset(0);
    const isFound = startAt !== 'end' && handle.scrollToKey(startAt.anchorId, startAt.anchorOffset);
    if (!isFound) handle.scrollToEnd();
  });

  /** The entries have `lost` pixels less to be seen in. Anyone who reads the last ones goes on seeing them. */
  const loseRoom = useEffectEvent((lost: number) => {
    const element = viewport.current;
    if (element && follows && distanceFromEnd(element) - lost <= END) list.scrollToEnd();
  });

  useLayoutEffect(() => {
    const edges = [viewport.current, above.current, below.current];
    const [element, first, last] = edges as HTMLElement[];
    if (!element || !first || !last) return;
    const measureRoom = () => element.clientHeight - last.offsetHeight;
    let room = measureRoom();
    setHeightAbove(first.offsetHeight);
    const observer = new ResizeObserver(() => {
      // Drawn before the browser shows it, or the entries would move for a moment.
      flushSync(() => setHeightAbove(first.offsetHeight));
      const lost = room - measureRoom();
      room -= lost;
      if (lost) loseRoom(lost);
    });
    for (const edge of [element, first, last]) observer.observe(edge);
    openAtStart();
    return () => observer.disconnect();
  }, []);

  // What stood above the first entry, such as its day, now stands above another one.
  const first = items[0] && keyOf(items[0]);
  const keepMiddleNow = useEffectEvent(keepMiddle);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is about the new first entry
  useLayoutEffect(() => void keepMiddleNow(), [first]);

  const stayAtGoal = useEffectEvent(() => {
    const settling = goal.current;
    if (!settling || performance.now() > settling.until) return;
    handle.scrollToKey(settling.id, settling.offset);
    goal.current = settling;
  });
  /** Entries also join between others, such as above a message that waits to be sent. The last one stays in sight. */
  const stayAtEnd = useEffectEvent(() => {
    const element = viewport.current;
    if (!element) return;
    const before = fromEnd.current;
    fromEnd.current = distanceFromEnd(element);
    top.current = element.scrollTop;
    if (follows && before <= END && fromEnd.current > before) handle.scrollToEnd();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the entry has another number among these
  useLayoutEffect(() => {
    stayAtGoal();
    stayAtEnd();
  }, [items]);
  // The entries below may turn out higher than estimated: then there is room to show it where it was meant to be.
  const height = list.getTotalSize();
  const takeRoom = useEffectEvent(() => {
    if (!goal.current?.isGliding) stayAtGoal();
    // The browser tells of a scrolling only with the next picture: anyone who is further up by then has left the end. A list that
    // has become shorter leaves them there.
    const element = viewport.current;
    if (element && (element.scrollTop >= top.current || distanceFromEnd(element) < 1)) stayAtEnd();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is about the new height
  useLayoutEffect(() => void takeRoom(), [height]);
  const leaveGoal = () => {
    goal.current = undefined;
  };
  // What somebody unfolds grows downwards.
  const act = () => {
    leaveGoal();
    middle.current = undefined;
  };

  function tellWhatIsNear(element: HTMLElement): void {
    if (element.scrollTop < element.clientHeight) onNearStart?.();
    if (distanceFromEnd(element) < element.clientHeight) onNearEnd?.();
  }
  const lookAgain = useEffectEvent(() => viewport.current && tellWhatIsNear(viewport.current));
  // biome-ignore lint/correctness/useExhaustiveDependencies: a short page leaves the reader as near as before
  useEffect(() => void lookAgain(), [items, !onNearStart, !onNearEnd]);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears that the reader moves
    <div
      ref={viewport}
      onWheel={leaveGoal}
      onPointerDown={act}
      onKeyDown={act}
      onScroll={(event) => {
        const before = fromEnd.current;
        fromEnd.current = distanceFromEnd(event.currentTarget);
        top.current = event.currentTarget.scrollTop;
        if (fromEnd.current > before) keepMiddle();
        tellWhatIsNear(event.currentTarget);
        onScroll?.(event.currentTarget);
      }}
      className={cn('scroll-y ring-inside min-h-0 flex-auto [overflow-anchor:none]', className)}
    >
      <div className="relative" style={{ height }}>
        <div ref={above} className="absolute inset-x-0 top-0">
          {before}
        </div>
        {list.getVirtualItems().map(({ key, index, start }) => (
          <div
            key={key}
            ref={list.measureElement}
            data-index={index}
            className="absolute inset-x-0"
            style={{ top: start }}
          >
            {children(items[index] as T, index)}
          </div>
        ))}
      </div>
      <div ref={below}>{after}</div>
    </div>
  );
}
