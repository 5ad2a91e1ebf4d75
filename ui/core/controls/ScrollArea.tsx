import type { ComponentProps, Ref } from 'react';
import { cn } from './cn';

/** A column with a thin bar. It is itself the element that scrolls, and takes the focus if nothing in it does. */
export function ScrollArea({ className, ...rest }: ComponentProps<'div'>) {
  return <div {...rest} className={cn('scroll-y ring-inside min-h-0 flex-auto', className)} />;
}

interface ThemedScrollAreaProps extends ComponentProps<'div'> {
  /** The element that scrolls; `ref` is the box around it. */
  viewportRef?: Ref<HTMLDivElement>;
  contentClassName?: string;
  /** Pixels kept free at the right edge. No bar is drawn there. */
  scrollbarWidth?: number;
  /** Does not clip what is placed over the box, an open menu for one. */
  allowOverflow?: boolean;
}

/** Scrolls without a bar, by wheel, touch and keyboard. */
export function ThemedScrollArea({
  viewportRef,
  className,
  contentClassName,
  scrollbarWidth = 4,
  allowOverflow = false,
  onScroll,
  onDragOver,
  onDragLeave,
  onDrop,
  children,
  ...rest
}: ThemedScrollAreaProps) {
  return (
    <div
      {...rest}
      className={cn(
        'relative flex flex-col',
        allowOverflow ? 'overflow-visible' : 'overflow-hidden',
        className,
      )}
    >
      {/* Not positioned: else it would clip what allowOverflow lets out. */}
      <div
        ref={viewportRef}
        className="scroll-bare min-h-0 w-full flex-auto rounded-[inherit]"
        style={{ paddingRight: scrollbarWidth }}
        {...{ onScroll, onDragOver, onDragLeave, onDrop }}
      >
        <div className={cn('w-full', contentClassName)}>{children}</div>
      </div>
    </div>
  );
}

export function StyledScrollArea(props: ThemedScrollAreaProps) {
  return <ThemedScrollArea scrollbarWidth={6} {...props} />;
}
