import { ChevronLeft, ChevronRight } from 'lucide-react';
import { Dialog as Kit } from 'radix-ui';
import type { ComponentProps, KeyboardEvent, ReactNode, SyntheticEvent } from 'react';
import { cn, focusPanel, IconButton } from '../../../../core/controls';
import { useLayer } from '../../../../core/window/layers';
import { writeOnBelow } from '../../../../core/window/use-write-on';

const stop = (event: SyntheticEvent) => event.stopPropagation();

interface ViewerFrameProps {
  label: string;
  onClose(): void;
  /** Answers to the arrow keys. */
  onTurn?(step: 1 | -1): void;
  className?: string;
  children: ReactNode;
}

/** Takes the whole window for pictures or videos. Nothing that happens in it reaches the message it was opened from. */
export function ViewerFrame({ label, onClose, onTurn, className, children }: ViewerFrameProps) {
  useLayer(true, onClose, undefined, 'gives way');
  function press(event: KeyboardEvent): void {
    event.stopPropagation();
    // A slider and the controls of a video have these keys for themselves.
    if (event.target instanceof HTMLInputElement || event.target instanceof HTMLVideoElement) return;
    if (event.key === 'ArrowLeft') onTurn?.(-1);
    if (event.key === 'ArrowRight') onTurn?.(1);
    writeOnBelow(event, onClose);
  }
  return (
    <Kit.Root open onOpenChange={onClose}>
      <Kit.Portal>
        <Kit.Content
          aria-describedby={undefined}
          onOpenAutoFocus={focusPanel}
          onClick={stop}
          onContextMenu={stop}
          onKeyDown={press}
          onPointerEnter={stop}
          className={cn('fixed inset-0 z-dialog flex flex-col text-white outline-none', className)}
        >
          <Kit.Title className="sr-only">{label}</Kit.Title>
          {children}
        </Kit.Content>
      </Kit.Portal>
    </Kit.Root>
  );
}

/** A button on the dark ground of a viewer. */
export const ViewerButton = ({ className, ...rest }: ComponentProps<typeof IconButton>) => (
  <IconButton
    {...rest}
    className={cn(
      'size-9 text-white/80 hover:bg-white/12 hover:text-white focus-visible:outline-white disabled:text-white/30',
      className,
    )}
  />
);

interface TurnButtonsProps {
  what: string;
  /** Then there is nothing to turn to on that side. */
  isFirst?: boolean;
  isLast?: boolean;
  onTurn(step: 1 | -1): void;
}

/** The buttons at both sides that lead to the one before and the next. */
export function TurnButtons({ what, isFirst, isLast, onTurn }: TurnButtonsProps) {
  const classes =
    'absolute top-1/2 z-sticky grid size-11 -translate-y-1/2 place-items-center rounded-full bg-black/50 text-white ring-1 ring-white/15 transition-colors hover:bg-black/70 focus-visible:outline-white disabled:invisible';
  return (
    <>
      <button
        type="button"
        aria-label={`Previous ${what}`}
        title={`Previous ${what}`}
        disabled={isFirst}
        className={`${classes} left-6`}
        onClick={() => onTurn(-1)}
      >
        <ChevronLeft className="size-5" />
      </button>
      <button
        type="button"
        aria-label={`Next ${what}`}
        title={`Next ${what}`}
        disabled={isLast}
        className={`${classes} right-6`}
        onClick={() => onTurn(1)}
      >
        <ChevronRight className="size-5" />
      </button>
    </>
  );
}

interface ThumbnailProps {
  isActive: boolean;
  onClick(): void;
  children: ReactNode;
}

export function Thumbnail({ isActive, onClick, children }: ThumbnailProps) {
  return (
    <button
      type="button"
      aria-current={isActive}
      onClick={onClick}
      className="relative grid size-16 shrink-0 place-items-center overflow-hidden rounded-md border-2 border-transparent bg-linear-to-br from-quiet to-late bg-clip-padding opacity-60 transition-opacity hover:opacity-100 focus-visible:outline-white aria-[current=true]:border-white aria-[current=true]:opacity-100"
    >
      {children}
    </button>
  );
}
