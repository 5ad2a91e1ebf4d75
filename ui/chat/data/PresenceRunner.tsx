import { usePresenceOfWindow } from './use-presence';

/** The employee is here while a window of theirs is open, whichever screen it shows. */
export function PresenceRunner(): null {
  usePresenceOfWindow();
  return null;
}
