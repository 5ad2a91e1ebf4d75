/*
 * Links the event bus to the toasts for as long as it is mounted, and draws nothing in its own
 * place.
 */
import { useEffect } from 'react';
import { listen } from '../core/events';
import { DEFAULT_TOAST_OPTIONS, raiseToast, ToastCard } from '../core/toast';

const DURATION = 5000;

/** Turns every `show-toast` into a toast. */
export function ShowToastListener(): null {
  useEffect(
    () =>
      listen('show-toast', ({ type = 'info', title, message, duration = DURATION, onClick }) => {
        const description = <ToastCard type={type} title={title} description={message} onClick={onClick} />;
        // The later keys win over the defaults, so the duration from the event, or else 5000,
        // applies.
        raiseToast({ ...DEFAULT_TOAST_OPTIONS, duration, description });
      }),
    [],
  );
  return null;
}
