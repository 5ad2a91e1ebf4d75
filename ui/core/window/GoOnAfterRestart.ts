import { useEffect } from 'react';
import { SESSION, UNSENT_PREFIX } from '../storage/keys';
import { local } from '../storage/local';
import { refresh, visits } from './written';

const KEPT = 'visits';
/** An application that is ended in a hurry has no other time for it than a pause in the writing. */
const PAUSE_MS = 500;

function keep(): void {
  // After a sign-out nothing of it stays on the device.
  if (!local.get(SESSION.employee)) return;
  refresh(document.activeElement);
  const ofKept = [...visits].filter(([place]) => place.startsWith(UNSENT_PREFIX));
  local.setJson(KEPT, ofKept);
}

function begin(): () => void {
  const since = [...visits];
  visits.clear();
  for (const [place, visit] of [...(local.getJson<typeof since>(KEPT) ?? []), ...since]) {
    visits.delete(place);
    visits.set(place, visit);
  }
  const isOver = new AbortController();
  const { signal } = isOver;
  let pause: ReturnType<typeof setTimeout> | undefined;
  const keepSoon = () => {
    clearTimeout(pause);
    pause = setTimeout(keep, PAUSE_MS);
  };
  signal.addEventListener('abort', () => clearTimeout(pause));
  window.addEventListener('input', keepSoon, { signal });
  window.addEventListener('pagehide', keep, { signal });
  return () => isOver.abort();
}

/**
 * The desktop application starts with a new page, which knows nothing of the one before: whoever comes back to a text that is kept
 * goes on there as after a reload. The tabs of a browser would lead to what is written in others.
 */
export function GoOnAfterRestart(): null {
  useEffect(begin, []);
  return null;
}
