/*
 * Offers the ready-made notices that callers raise by kind of outcome. Each call wraps its texts
 * in a card and hands that to the store as the toast's description, with frame styles that leave
 * only the card visible. The undo notice adds a button, which travels as the toast's action and is
 * drawn by the card.
 */
import { useContext } from 'react';
import { getToastClassName, getToastStyle, TOAST_CONFIG } from './config';
import { raiseToast, type ToastOptions } from './store';
import { ToastCard, ToastContext, type ToastType } from './ToastCard';

export const DEFAULT_TOAST_OPTIONS = {
  duration: TOAST_CONFIG.duration,
  className: getToastClassName(),
  style: getToastStyle(),
} satisfies ToastOptions;

const UNDO_DURATION = 8000;

/**
 * The order of the spreads matters: options override the defaults, and the card comes last so that
 * nothing replaces it.
 */
function raiseCard(type: ToastType, title: string, description?: string, options?: ToastOptions): void {
  raiseToast({
    ...DEFAULT_TOAST_OPTIONS,
    ...options,
    description: <ToastCard type={type} title={title} description={description} />,
  });
}

function UndoButton({ onUndo }: { onUndo(): void }) {
  // The element is created outside any toast but rendered inside the card, so the context found
  // here is that of its own toast.
  const toast = useContext(ToastContext);
  return (
    <button
      type="button"
      className="relative mt-0.5 h-7 shrink-0 self-center rounded-full border border-brand-line px-3 text-sm font-medium text-brand transition-colors hover:bg-brand-tint"
      onClick={() => {
        // The deed is taken back first: if that throws, the toast stays open.
        onUndo();
        toast?.close();
      }}
    >
      Undo
    </button>
  );
}

/**
 * Lets callers change how long a notice stays, but not its frame or action.
 */
type Lasting = Pick<ToastOptions, 'duration'>;

/** Short notices of outcomes. Each closes by itself. */
export const toast = {
  success: (title: string, description?: string) => raiseCard('success', title, description),
  error: (title: string, description?: string, options?: Lasting) =>
    raiseCard('error', title, description, options),
  warning: (title: string, description?: string, options?: Lasting) =>
    raiseCard('warning', title, description, options),
  info: (title: string, description?: string) => raiseCard('info', title, description),
  loading: (title: string) => raiseCard('info', title),
  /** Offers to take a deed back for eight seconds. */
  undo: (title: string, description: string, onUndo: () => void) =>
    raiseCard('info', title, description, {
      duration: UNDO_DURATION,
      action: <UndoButton onUndo={onUndo} />,
    }),
};
