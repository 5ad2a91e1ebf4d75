import { useSyncExternalStore } from 'react';
import { getViewportPosition } from './config';
import { toastStore } from './store';

export function Toaster() {
  const toasts = useSyncExternalStore(toastStore.subscribe, () => toastStore.toasts);
  return (
    <ol
      className={`fixed z-toast w-85 ${getViewportPosition()}`}
      aria-label="Notifications"
      aria-live="polite"
    >
      {toasts.map((toast) => (
        <li key={toast.id} className={toast.className} style={toast.style}>
          {toast.description}
        </li>
      ))}
    </ol>
  );
}
