import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { TOOLTIP } from './floating';
import { tips } from './Tooltip';

interface Shown {
  text: ReactNode;
  element: HTMLElement;
  /** Where the pointer is, in the window; missing for the keyboard. */
  x?: number;
}

/** How long the pointer or the focus has to rest somewhere. */
const PATIENCE = 400;
/** Pixels between a tooltip and what it names, and the least between it and the window's edge. */
const GAP = 6;
const EDGE = 8;
/** Over something wider the tooltip stands at the pointer, and not in the middle. */
const WIDE = 160;

/** A small button that shows only an icon is titled by its name. */
const SMALL = 60;
const ICON = ':is(button, a)[aria-label]';
const isIcon = (element: HTMLElement): boolean =>
  element.matches(ICON) &&
  !element.textContent &&
  Math.max(element.offsetWidth, element.offsetHeight) <= SMALL;

const titled = (target: EventTarget | null): HTMLElement | undefined =>
  (target instanceof Element && target.closest<HTMLElement>(`[title]:not(iframe), ${ICON}`)) || undefined;

/** What there is to say of an element with this title. A text that can be read where it stands is not said again. */
function tooltipOf(element: HTMLElement, title: string): string {
  const text = title || (isIcon(element) && element.getAttribute('aria-label')) || '';
  const isRead =
    element.textContent?.replace(/\s/g, '') === text.replace(/\s/g, '') &&
    [element, ...element.querySelectorAll('*')].every(
      ({ scrollWidth, clientWidth }) => scrollWidth <= clientWidth,
    );
  return isRead || element.matches('[aria-expanded=true]') ? '' : text;
}

/**
 * Takes the title of an element, so that the browser shows no tooltip of its own, until the returned function gives it back.
 * What is named by its title alone keeps the name.
 */
function takeTitle(element: HTMLElement): () => void {
  let taken: string | null = '';
  const isName = !element.hasAttribute('aria-label') && !element.textContent;
  const take = () => {
    const title = element.getAttribute('title');
    if (title === '') return;
    taken = title;
    element.title = '';
    if (isName) element.setAttribute('aria-label', title ?? '');
  };
  take();
  // It may change under the pointer, as that of a button which is pressed.
  const changes = new MutationObserver(take);
  changes.observe(element, { attributeFilter: ['title'] });
  return () => {
    changes.disconnect();
    take();
    if (taken === null) element.removeAttribute('title');
    else element.title = taken;
    if (isName) element.removeAttribute('aria-label');
  };
}

/** Tells of the title on which the pointer or the keyboard has come to rest, and of nothing when it goes on. */
function followTitles(show: (title: Shown | undefined) => void): () => void {
  let over: HTMLElement | undefined;
  let giveBack = () => {};
  let timer: number | undefined;
  const hide = () => {
    clearTimeout(timer);
    show(undefined);
  };
  /** Measures nothing before that: the pointer passes many titles on its way. */
  const showSoon = (element: HTMLElement, title: string, x?: number) => {
    hide();
    timer = window.setTimeout(() => {
      const tip = tips.get(element);
      if (tip) return show({ text: tip, element });
      const text = tooltipOf(element, title);
      if (text) show({ text, element, x });
    }, PATIENCE);
  };
  const leave = () => {
    if (!over) return;
    over = undefined;
    giveBack();
    hide();
  };
  const showFocused = (target: EventTarget | null) => {
    const element = titled(target);
    if (element === target && element?.matches(':focus-visible')) showSoon(element, element.title);
  };
  const listeners: { [K in keyof DocumentEventMap]?: (event: DocumentEventMap[K]) => void } = {
    pointerover({ target, pointerType, clientX: x }) {
      const element = pointerType === 'touch' ? undefined : titled(target);
      if (element === over) return;
      leave();
      if (!element) return;
      over = element;
      const { title } = element;
      giveBack = takeTitle(element);
      showSoon(element, title, x);
    },
    pointerout: ({ relatedTarget }) => !relatedTarget && leave(),
    focusin: ({ target }) => showFocused(target),
    focusout: hide,
    pointerdown: hide,
    keydown: hide,
    scroll: hide,
  };
  const entries = Object.entries(listeners) as [string, EventListener][];
  for (const [name, listener] of entries) document.addEventListener(name, listener, true);
  // The keyboard may have come somewhere before this was loaded.
  showFocused(document.activeElement);
  return () => {
    leave();
    hide();
    for (const [name, listener] of entries) document.removeEventListener(name, listener, true);
  };
}

/** Shows every title of the window as the house's tooltip, to the keyboard as well. */
export function Titles() {
  const [shown, setShown] = useState<Shown>();
  const tip = useRef<HTMLDivElement>(null);
  useEffect(() => followTitles(setShown), []);

  useLayoutEffect(() => {
    if (!shown || !tip.current) return;
    const { left, top, bottom, width } = shown.element.getBoundingClientRect();
    const { offsetWidth, offsetHeight, style } = tip.current;
    const middle = shown.x !== undefined && width > WIDE ? shown.x : left + width / 2;
    const most = window.innerWidth - EDGE - offsetWidth;
    const above = top - GAP - offsetHeight;
    style.left = `${Math.max(EDGE, Math.min(middle - offsetWidth / 2, most))}px`;
    style.top = `${above < EDGE ? bottom + GAP : above}px`;
  }, [shown]);

  return (
    shown && (
      // It says what the element itself says to a screen reader.
      <div
        ref={tip}
        aria-hidden
        className={`pointer-events-none fixed z-tooltip wrap-anywhere whitespace-pre-line ${TOOLTIP}`}
      >
        {shown.text}
      </div>
    )
  );
}
