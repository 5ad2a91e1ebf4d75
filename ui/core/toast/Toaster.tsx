import { useCallback, useEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { useStill } from '../window/use-still';
import { getViewportPosition } from './config';
import { layOutStack } from './geometry';
import { dismissToast, toastStore } from './store';
import { ToastRoot } from './ToastRoot';

/** A pointer on its way to what lies below a toast has left it by then. */
const REST_MS = 250;

/** Draws the toasts of this page as a small deck that opens while somebody points at it. */
export function Toaster({ className = '' }: { className?: string }) {
  const [toasts, aim] = useStill(useStore(toastStore));
  const [heights, setHeights] = useState<ReadonlyMap<string, number>>(new Map());
  const [expanded, setExpanded] = useState(false);
  const region = useRef<HTMLElement>(null);
  const cameFrom = useRef<HTMLElement | null>(null);

  // A toast raised later must not find the stack open because the last one closed under the pointer.
  if (expanded && !toasts.some((toast) => toast.open)) setExpanded(false);

  const measure = useCallback((id: string, height: number | undefined) => {
    setHeights((known) => {
      if (known.get(id) === height) return known;
      const next = new Map(known);
      if (height === undefined) next.delete(id);
      else next.set(id, height);
      return next;
    });
  }, []);

  const dismiss = useCallback((id: string) => {
    // The focus would be lost with the toast's own controls.
    if (region.current?.contains(document.activeElement)) {
      const isLast = !toastStore.getState().some((toast) => toast.open && toast.id !== id);
      (isLast ? cameFrom : region).current?.focus();
    }
    dismissToast(id);
  }, []);

  useEffect(() => {
    const stack = region.current;
    if (!stack) return;
    const ended = new AbortController();
    const { signal } = ended;
    const isMouse = (event: PointerEvent) => event.pointerType === 'mouse';
    let rest: ReturnType<typeof setTimeout> | undefined;
    const enter = (event: PointerEvent) => {
      if (isMouse(event)) rest = setTimeout(setExpanded, REST_MS, true);
    };
    const leave = (event: PointerEvent) => {
      clearTimeout(rest);
      if (isMouse(event)) setExpanded(false);
    };
    // React derives its own enter and leave events and misses the leave when the toast under the pointer goes.
    stack.addEventListener('pointerenter', enter, { signal });
    stack.addEventListener('pointerleave', leave, { signal });
    document.addEventListener('pointerdown', (event) => !isMouse(event) && setExpanded(false), { signal });
    document.addEventListener('keydown', (event) => event.key === 'F8' && stack.focus(), { signal });
    return () => ended.abort();
  }, []);

  const { height, places } = layOutStack(toasts, heights, expanded);
  return (
    <section
      {...aim}
      ref={region}
      tabIndex={-1}
      aria-label="Notifications (F8)"
      aria-live="polite"
      data-collapsed={expanded ? undefined : ''}
      // Collapsed, only the front card takes a press: the edges behind it may lie over a control.
      className={`fixed z-toast w-85 max-w-[calc(100vw-2rem)] outline-none data-collapsed:pointer-events-none ${getViewportPosition()} ${className}`}
      style={{ height }}
      // A dialog or menu would take the press for one beside it, and close.
      onPointerDown={(event) => {
        event.stopPropagation();
        if (event.pointerType !== 'mouse') setExpanded(true);
      }}
      // A press here must not take the focus from where somebody is writing.
      onMouseDown={(event) => event.preventDefault()}
      onFocus={({ currentTarget, relatedTarget }) => {
        if (currentTarget.contains(relatedTarget)) return;
        cameFrom.current = relatedTarget as HTMLElement | null;
        setExpanded(true);
      }}
      onBlur={({ currentTarget, relatedTarget }) => {
        if (!currentTarget.contains(relatedTarget)) setExpanded(false);
      }}
    >
      <ol>
        {toasts.map((toast, index) => {
          const place = places[index];
          return (
            place && (
              <ToastRoot
                key={toast.id}
                toast={toast}
                place={place}
                paused={expanded}
                onDismiss={dismiss}
                onMeasure={measure}
              />
            )
          );
        })}
      </ol>
    </section>
  );
}
