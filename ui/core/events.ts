import type { MessageTarget } from '../../bridge';
import type { Workspace } from './session/types';

/**
 * The window events by which the parts of the interface speak to each other, with their details. An area adds its
 * own by declaring this interface again (`declare module '…/core/events'`).
 */
export interface WindowEvents {
  'auth:unauthorized': { url?: string; timestamp?: number } | undefined;
  'auth:token-expired': undefined;
  /** Everything kept for one employee and workspace is to be forgotten. Without a detail the session ended. */
  'workspace:changed': { companyId: number; workspace: Workspace } | undefined;
  'imageCache:storage-settings-ready': undefined;
  /** An `avatar` that is not given is as it was; the empty text is none. */
  'profile-updated': { userId: number; name: string; avatar?: string };
  /** What was remembered of the server may have broken a screen: it is to be forgotten and requested again. */
  'answers:forget': undefined;
  /** The employee has begun or ended their work or a break, here or on another device. */
  'attendance:changed': { isWorking: boolean };
  /** The employee has another picture. */
  'profile:picture-updated': undefined;
  /** Shows a toast; with `onClick` its whole card acts. */
  'show-toast': {
    type?: 'success' | 'error' | 'info';
    title: string;
    message?: string;
    duration?: number;
    onClick?(): void;
  };
  'app:navigate-to-chat': MessageTarget;
  'app:navigate-to-task': { taskId?: number };
  'chat:deep-link': MessageTarget;
  'chat:unread-count-update': { count?: number };
  'tasks:unread-count-update': { count?: number };
}

type Detail<E extends keyof WindowEvents> = undefined extends WindowEvents[E]
  ? [detail?: WindowEvents[E]]
  : [detail: WindowEvents[E]];

/** Fires an event; every listener has run when this returns. */
export function fire<E extends keyof WindowEvents>(event: E, ...[detail]: Detail<E>): void {
  window.dispatchEvent(new CustomEvent(event, { detail }));
}

/** Listens to an event and returns the operation that stops listening. */
export function listen<E extends keyof WindowEvents>(
  event: E,
  handler: (detail: WindowEvents[E]) => void,
): () => void {
  // An event without a detail carries null; the handlers know only undefined.
  const heard = (e: Event) => handler(((e as CustomEvent).detail ?? undefined) as WindowEvents[E]);
  window.addEventListener(event, heard);
  return () => window.removeEventListener(event, heard);
}
