/**
 * What the employee sees, whichever window shows it: an entry elsewhere that tells of it is read by that. An element that
 * shows such a thing names it in `data-subject`, as "task_118", and has `watchSight` as its ref.
 */
import { fire } from '../events';
import { isMainWindow } from './kind';
import { isLookedAt, onLooking } from './looking';

declare module '../events' {
  interface WindowEvents {
    /** The employee has these on the screen, and has had the time to see them. */
    'subjects:seen': readonly string[];
  }
}

const SEEING_MS = 1000;
/** Of something high, so many pixels are enough. */
const ENOUGH_HEIGHT = 120;

const inSight = new Set<HTMLElement>();
let timer: ReturnType<typeof setTimeout>;
let observer: IntersectionObserver | undefined;
/** The main window alone keeps what was read of the notices. */
let mainWindow: BroadcastChannel | undefined;

function tell(): void {
  // The browser tells of elements also while others lie over them.
  const seen = [...inSight].filter((element) => !element.closest('[data-covered]'));
  const subjects = seen.map(({ dataset }) => dataset.subject ?? '');
  if (subjects.length === 0 || !isLookedAt()) return;
  if (isMainWindow) fire('subjects:seen', subjects);
  else mainWindow?.postMessage(subjects);
}

/** Something has come that may be about what is in sight already. */
export function lookAgain(): void {
  observer ??= start();
  clearTimeout(timer);
  timer = setTimeout(tell, SEEING_MS);
}

function start(): IntersectionObserver {
  mainWindow = new BroadcastChannel('subjects in sight');
  if (isMainWindow) mainWindow.onmessage = ({ data }) => fire('subjects:seen', data);
  onLooking(lookAgain);
  return new IntersectionObserver(
    (changes) => {
      for (const { target, intersectionRatio, intersectionRect } of changes) {
        const isSeen = intersectionRatio >= 0.5 || intersectionRect.height >= ENOUGH_HEIGHT;
        if (isSeen) inSight.add(target as HTMLElement);
        else inSight.delete(target as HTMLElement);
      }
      lookAgain();
    },
    { threshold: [0.1, 0.5] },
  );
}

export function watchSight(element: HTMLElement | null): (() => void) | undefined {
  if (!element) return;
  observer ??= start();
  observer.observe(element);
  return () => {
    observer?.unobserve(element);
    inSight.delete(element);
  };
}
