import { fire } from '../../core/events';

declare module '../../core/events' {
  interface WindowEvents {
    /** The employee wants to know whether there is a new version. */
    'updates:check': undefined;
  }
}

let isWaiting = false;

/** Looks for a new version, as soon as what tells of it has been loaded. */
export function requestUpdateCheck(): void {
  isWaiting = true;
  fire('updates:check');
}

/** Returns whether a check was requested and not begun. */
export function takeCheckRequest(): boolean {
  const wasWaiting = isWaiting;
  isWaiting = false;
  return wasWaiting;
}
