import type { CSSProperties } from 'react';

export type ToastPosition =
  'top-left' | 'top-right' | 'bottom-left' | 'bottom-right' | 'top-center' | 'bottom-center';

interface ToastConfig {
  /** Milliseconds that a toast stays when its caller names no time. */
  duration: number;
  position: ToastPosition;
  /** The most toasts kept at one time. */
  limit: number;
  /** Milliseconds that a dismissed toast is still drawn, so that it can leave. */
  removedelay: number;
  maxWidth: string;
  styling: { fontFamily: string };
}

export const TOAST_CONFIG: ToastConfig = {
  duration: 5000,
  position: 'top-right',
  limit: 6,
  removedelay: 300,
  maxWidth: '340px',
  styling: { fontFamily: 'var(--font-sans)' },
};

/** Classes of a toast that shows nothing but its card: the card brings its own close button. */
export function getToastClassName(): string {
  return 'm-0 border-0 bg-transparent p-0 shadow-none [&>[data-toast-close]]:hidden';
}

export function getToastStyle(): CSSProperties {
  return {
    maxWidth: TOAST_CONFIG.maxWidth,
    fontFamily: TOAST_CONFIG.styling.fontFamily,
    boxShadow: 'none',
    background: 'transparent',
    border: 0,
    padding: 0,
  };
}

const PLACES: Record<ToastPosition, string> = {
  'top-left': 'top-4 left-4',
  'top-right': 'top-4 right-4',
  'bottom-left': 'bottom-4 left-4',
  'bottom-right': 'right-4 bottom-4 sm:right-10 sm:bottom-6',
  'top-center': 'top-4 left-1/2 -translate-x-1/2',
  'bottom-center': 'bottom-4 left-1/2 -translate-x-1/2',
};

/** Classes that place the stack in the window. */
export function getViewportPosition(position: string = TOAST_CONFIG.position): string {
  return PLACES[position as ToastPosition] ?? PLACES['bottom-right'];
}
