/*
 * Draws one toast of the stack as a list item at the place worked out for it, and reports the
 * height of its content back, from which the next layout is computed. Expiry, swipe, the close
 * button and the card inside all end in the same close function, which hands the id to the owner.
 * The item itself holds no open state: it stays mounted while leaving and goes when the record
 * leaves the list.
 */
import { X } from 'lucide-react';
import { useLayoutEffect, useMemo, useRef } from 'react';
import { useExpiry } from '../controls/use-expiry';
import { TOAST_CONFIG } from './config';
import type { ToastPlace } from './geometry';
import type { ToastRecord } from './store';
import { ToastContext } from './ToastCard';
import { useSwipe } from './use-swipe';

const ROOT = [
  'pointer-events-auto absolute inset-x-0 top-0 flex origin-bottom touch-pan-y flex-col rounded-lg select-none',
  // On its way it lies for a moment over what somebody is about to press, and lets the press through.
  'starting:pointer-events-none starting:[transform:translateY(20px)] starting:opacity-0',
  '[transition:all_var(--duration-slow)_ease-in-out,pointer-events_0s_var(--duration-slow)_allow-discrete]',
  // Past the window's edge, however far the stack stands from it.
  'data-leaving:[transform:translateX(calc(100%+2.5rem))] data-leaving:opacity-50 data-leaving:duration-base',
].join(' ');

interface ToastRootProps {
  toast: ToastRecord;
  place: ToastPlace;
  /** The stack is expanded: somebody is reading it. */
  paused: boolean;
  /**
   * Should keep its identity between renders, as the context below is rebuilt whenever it changes.
   */
  onDismiss(id: string): void;
  /** Tells the height of the content, and undefined when the toast is gone. */
  onMeasure(id: string, height: number | undefined): void;
}

export function ToastRoot({ toast, place, paused, onDismiss, onMeasure }: ToastRootProps) {
  const { id, open, action, title, description } = toast;
  const content = useRef<HTMLDivElement>(null);
  // Memoized so that a mere re-render, as when the stack expands, does not give the context's
  // readers a new value or the hooks below a new close function.
  const context = useMemo(() => ({ close: () => onDismiss(id), action }), [id, action, onDismiss]);
  // While the hook gives a distance, an inline transform replaces the one from the classes and the
  // transition is off, so the toast follows the finger without lag.
  const swipe = useSwipe(context.close);
  // The fallback applies only to a missing duration; a 0 is passed on as it is. A dismissed toast
  // counts as paused too, since it is already leaving.
  useExpiry(toast.duration ?? TOAST_CONFIG.duration, paused || !open, context.close);

  // A layout effect runs before the browser paints, so a new toast is not first shown at the
  // default height of 54 pixels.
  useLayoutEffect(() => {
    const element = content.current;
    if (!element) return;
    // Measures the content and not the list item, whose height is set from these very numbers.
    // offsetHeight also ignores the scale of the cards further back.
    const measure = () => onMeasure(id, element.offsetHeight);
    measure();
    // The height changes after mounting as well: expanding the stack lifts the line clamps of a
    // card, so its text can grow.
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => {
      observer.disconnect();
      onMeasure(id, undefined);
    };
  }, [id, onMeasure]);

  // Plain text gets a frame here, with the action beside it. Any other description is drawn as it
  // is and must fetch the action from the context, as ToastCard does. A title forces the frame
  // even around an element.
  const isText = title !== undefined || typeof description === 'string' || typeof description === 'number';
  return (
    <li
      className={`${ROOT} ${toast.className ?? ''}`}
      data-leaving={open ? undefined : ''}
      inert={place.hidden}
      style={{
        ...toast.style,
        ...(place.behind && { background: 'var(--color-surface)', boxShadow: 'var(--shadow-md)' }),
        zIndex: 1000 - place.depth,
        height: place.height,
        translate: `0 ${place.offset}px`,
        scale: place.scale,
        ...(place.behind && { overflow: 'hidden', pointerEvents: 'none' }),
        ...(place.hidden && { opacity: 0 }),
        ...(swipe.distance !== null && { transform: `translateX(${swipe.distance}px)`, transition: 'none' }),
      }}
      {...swipe.handlers}
    >
      <div
        ref={content}
        className="transition-opacity duration-slow ease-[ease-in-out]"
        style={{ opacity: place.behind ? 0 : 1 }}
      >
        <ToastContext value={context}>
          {isText ? (
            <div className="flex items-center gap-2 rounded-lg bg-surface px-3 py-2.5 shadow-md">
              <div className="min-w-0 flex-1 wrap-anywhere">
                {title && <p className="text-xs leading-4.5 font-medium">{title}</p>}
                {description && <div className="text-2xs text-quiet">{description}</div>}
              </div>
              {action}
            </div>
          ) : (
            description
          )}
        </ToastContext>
      </div>
      <button
        type="button"
        data-toast-close
        className="absolute top-2 right-2 grid size-5 place-items-center rounded-sm text-faint hover:text-ink"
        aria-label="Close notification"
        onClick={context.close}
      >
        <X className="size-3.5" />
      </button>
    </li>
  );
}
