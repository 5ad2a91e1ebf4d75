import type { CSSProperties, ReactElement, ReactNode } from 'react';
import { workspaceStore } from '../data/workspace';
import { TOAST_CONFIG } from './config';

export interface ToastOptions {
  /** What the toast shows: a `ToastCard`, also inside a clickable element. */
  description?: ReactNode;
  /** Milliseconds until it closes by itself; `TOAST_CONFIG.duration` when left out. */
  duration?: number;
  className?: string;
  style?: CSSProperties;
  /** A control that the card shows beside its text. */
  action?: ReactElement;
  title?: string;
}

export interface ToastRecord extends ToastOptions {
  id: string;
  /** False once dismissed: the toast is then leaving. */
  open: boolean;
}

export interface ToastHandle {
  dismiss(): void;
}

/** The toasts of this page, newest first. What they tell of ends with the session, and with the stay in a workspace. */
export const toastStore = workspaceStore<readonly ToastRecord[]>(() => []);

const change = (update: (toasts: readonly ToastRecord[]) => readonly ToastRecord[]): void =>
  toastStore.setState(update, true);

export function dismissToast(id: string): void {
  if (!toastStore.getState().some((toast) => toast.id === id && toast.open)) return;
  change((toasts) => toasts.map((toast) => (toast.id === id ? { ...toast, open: false } : toast)));
  setTimeout(() => change((toasts) => toasts.filter((toast) => toast.id !== id)), TOAST_CONFIG.removedelay);
}

let raised = 0;

/** Shows a toast of one's own making and answers how to close it early. Safe from any callback. */
export function raiseToast(options: ToastOptions): ToastHandle {
  const id = `toast-${++raised}`;
  change((toasts) => [{ ...options, id, open: true }, ...toasts].slice(0, TOAST_CONFIG.limit));
  return { dismiss: () => dismissToast(id) };
}
