import { type RefObject, useEffect, useState } from 'react';

/** Pixels that are drawn beyond what is in sight, and how few may be left of them. */
const MARGIN = 800;
const LEAST = 200;

export interface Part {
  from: number;
  to: number;
}

/** The element that scrolls another one. */
export function scrollerOf(element: HTMLElement): HTMLElement {
  const { parentElement } = element;
  if (!parentElement || /auto|scroll/.test(getComputedStyle(element).overflowY)) return element;
  return scrollerOf(parentElement);
}

function sightOf(list: HTMLElement, scroller: HTMLElement): Part {
  const from = scroller.getBoundingClientRect().top - list.getBoundingClientRect().top;
  return { from, to: from + scroller.clientHeight };
}

/** The part of a long list that is to be drawn, in pixels from its top: at first only what the window can show. */
export function useVisiblePart(ref: RefObject<HTMLElement | null>): Part {
  const [part, setPart] = useState<Part>({ from: 0, to: window.innerHeight });
  useEffect(() => {
    const list = ref.current;
    if (!list) return;
    const scroller = scrollerOf(list);
    const look = (least: number) => {
      const { from, to } = sightOf(list, scroller);
      setPart((now) =>
        Math.max(0, from - least) >= now.from && to + least <= now.to
          ? now
          : { from: Math.max(0, from - MARGIN), to: to + MARGIN },
      );
    };
    const scrolled = () => look(LEAST);
    const resized = () => look(0);
    const observer = new ResizeObserver(resized);
    observer.observe(scroller);
    scroller.addEventListener('scroll', scrolled, { passive: true });
    return () => {
      observer.disconnect();
      scroller.removeEventListener('scroll', scrolled);
    };
  }, [ref]);
  return part;
}
