import { useVirtualizer } from '@tanstack/react-virtual';
import { type ReactNode, type Ref, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { cn } from './cn';

export interface VirtualListHandle {
  /** The element that scrolls. */
  viewport: HTMLElement;
  scrollToIndex(index: number, align?: 'start' | 'center' | 'end'): void;
  scrollToEnd(): void;
  isAtEnd(): boolean;
}

interface VirtualListProps<T> {
  items: readonly T[];
  /** What an entry is known by, so that it keeps its place when others come or go. */
  keyOf(item: T): string | number;
  children(item: T, index: number): ReactNode;
  /** The usual height of an entry in pixels; each is measured when it shows. */
  estimatedHeight: number;
  /** Opens at the last entry and follows new ones while the reader is there. */
  stayAtEnd?: boolean;
  onScroll?(viewport: HTMLElement): void;
  className?: string;
  ref?: Ref<VirtualListHandle>;
}

/** A reader so many pixels above the end still counts as being there. */
const END = 40;

/** A list of any length that draws only what is seen. Its entries stay where they are when others join above. */
export function VirtualList<T>({
  items,
  keyOf,
  children,
  estimatedHeight,
  stayAtEnd = false,
  onScroll,
  className,
  ref,
}: VirtualListProps<T>) {
  const viewport = useRef<HTMLDivElement>(null);
  const list = useVirtualizer({
    count: items.length,
    getScrollElement: () => viewport.current,
    estimateSize: () => estimatedHeight,
    getItemKey: (index) => keyOf(items[index] as T),
    anchorTo: 'end',
    followOnAppend: stayAtEnd,
    // Other lists stay at their top also when its entries turn out higher than estimated.
    scrollEndThreshold: stayAtEnd ? END : -1,
    overscan: 6,
  });

  useLayoutEffect(() => {
    if (stayAtEnd) list.scrollToEnd();
  }, [list, stayAtEnd]);

  useImperativeHandle(
    ref,
    () => ({
      viewport: viewport.current as HTMLElement,
      scrollToIndex: (index, align) => list.scrollToIndex(index, { align }),
      scrollToEnd: () => list.scrollToEnd(),
      isAtEnd: () => list.isAtEnd(END),
    }),
    [list],
  );

  return (
    <div
      ref={viewport}
      onScroll={(event) => onScroll?.(event.currentTarget)}
      className={cn('scroll-y ring-inside min-h-0 flex-auto', className)}
    >
      <div className="relative" style={{ height: list.getTotalSize() }}>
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
    </div>
  );
}
