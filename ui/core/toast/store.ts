import type { CSSProperties, ReactElement, ReactNode } from 'react';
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

/** The toasts of this page, newest first. Every change makes a new list. */
export class ToastStore {
  toasts: readonly ToastRecord[] = [];
  readonly #subscribers = new Set<() => void>();
  #raised = 0;

  readonly raise = (options: ToastOptions): ToastHandle => {
    const id = `toast-${++this.#raised}`;
    this.#change([{ ...options, id, open: true }, ...this.toasts].slice(0, TOAST_CONFIG.limit));
    return { dismiss: () => this.dismiss(id) };
  };

  readonly dismiss = (id: string): void => {
    if (!this.toasts.some((toast) => toast.id === id && toast.open)) return;
    this.#change(this.toasts.map((toast) => (toast.id === id ? { ...toast, open: false } : toast)));
    setTimeout(() => this.#change(this.toasts.filter((toast) => toast.id !== id)), TOAST_CONFIG.removedelay);
  };

  readonly subscribe = (changed: () => void): (() => void) => {
    this.#subscribers.add(changed);
    return () => this.#subscribers.delete(changed);
  };

  #change(toasts: readonly ToastRecord[]): void {
    this.toasts = toasts;
    for (const changed of this.#subscribers) changed();
  }
}

export const toastStore = new ToastStore();

/** Shows a toast of one's own making and answers how to close it early. Safe from any callback. */
export const raiseToast = toastStore.raise;
