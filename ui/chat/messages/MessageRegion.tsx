import type { ComponentProps, FocusEvent, KeyboardEvent } from 'react';
import { cn } from '../../core/controls';
import { isTypingIn } from '../../core/window/layers';

const ROWS = 'article[data-message-id]';
const STOPS = 'button:not(:disabled, [tabindex="-1"]), a[href], input, [tabindex="0"]';

const rowAround = (target: EventTarget | null): HTMLElement | null =>
  target instanceof Element ? target.closest<HTMLElement>(ROWS) : null;

const rowsIn = (region: Element): HTMLElement[] => [...region.querySelectorAll<HTMLElement>(ROWS)];

function rowsInSight(region: Element): HTMLElement[] {
  const { top, bottom } = region.getBoundingClientRect();
  return rowsIn(region).filter((row) => {
    const place = row.getBoundingClientRect();
    return place.bottom >= top && place.top <= bottom;
  });
}

/** From wherever the keyboard comes, it goes on at the last message in sight. */
function enter({ target, relatedTarget, currentTarget: region }: FocusEvent<HTMLElement>): void {
  const isEdge = target === region || target === region.lastElementChild;
  if (!isEdge || region.contains(rowAround(relatedTarget))) return;
  rowsInSight(region).at(-1)?.focus({ preventScroll: true });
}

/**
 * The arrow keys lead from message to message. Tab goes through the tools of one and then on behind the list, or with Shift
 * to what stands before it: else somebody would pass the tools of every message on the way to their own field.
 */
function lead(event: KeyboardEvent<HTMLElement>): void {
  const { key, altKey, shiftKey, currentTarget: region } = event;
  const target = event.target as Element;
  const row = rowAround(target);
  if (!row) return;
  if (/^Arrow(Up|Down)$/.test(key) && !altKey && !isTypingIn(target)) {
    const [rows, seen] = [rowsIn(region), rowsInSight(region)];
    // Anyone who has scrolled away from it goes on where they are.
    const next = seen.includes(row) ? rows[rows.indexOf(row) + (key === 'ArrowUp' ? -1 : 1)] : seen.at(-1);
    if (next) event.preventDefault();
    next?.focus();
  }
  if (key !== 'Tab') return;
  const ahead = shiftKey ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING;
  // The day above a message is reached from it.
  const stops = [...(row.closest('[data-index]') ?? row).querySelectorAll(STOPS)];
  if (stops.some((stop) => target.compareDocumentPosition(stop) & ahead && stop.checkVisibility())) return;
  // The browser goes on from whatever has the focus when the key has been heard.
  const edge = shiftKey ? region : region.lastElementChild;
  (edge as HTMLElement).focus({ preventScroll: true });
}

/**
 * The messages of a chat or a thread: one stop for the keyboard. It is no live region, which would read out every row that
 * comes into sight; `Arrivals` says what is new.
 */
export const MessageRegion = ({ children, className, ...rest }: ComponentProps<'section'>) => (
  <section
    aria-label="Messages"
    // biome-ignore lint/a11y/noNoninteractiveTabindex: it is where the keyboard enters
    tabIndex={0}
    onFocus={enter}
    onKeyDown={lead}
    {...rest}
    data-messages
    className={cn('ring-inside flex min-h-0 flex-1 flex-col', className)}
  >
    {children}
    {/* biome-ignore lint/a11y/noNoninteractiveTabindex: and here, with Shift */}
    <span tabIndex={0} className="outline-none" />
  </section>
);
