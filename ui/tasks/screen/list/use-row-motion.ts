import { type RefObject, useLayoutEffect, useRef } from 'react';
import { type Move, slide } from '../../pieces/slide';
import { findRow, type PlacedGroup } from './layout';
import { scrollerOf } from './use-visible-part';

interface Drawn {
  element: HTMLElement;
  top: number;
}

const LEAVING_MS = 140;
/** Pixels above its place from which a new row comes. */
const DROP = 4;

const drawnIn = (list: HTMLElement): Map<string, Drawn> =>
  new Map(
    [...list.querySelectorAll<HTMLElement>(':scope > [data-key]')].map((element) => [
      element.dataset.key ?? '',
      { element, top: Number.parseFloat(element.style.top) },
    ]),
  );

const holds = (groups: readonly PlacedGroup[], key: string): boolean =>
  groups.some((group) => group.key === key) || findRow(groups, Number(key)) !== undefined;

/** By how much most of what was drawn before has moved together: because something above it came or went. */
function commonShift(before: Map<string, Drawn>, now: Map<string, Drawn>): number {
  const shifts = [...now].flatMap(([key, { top }]) => {
    const former = before.get(key);
    return former ? top - former.top : [];
  });
  const [middle = 0] = shifts.toSorted((one, other) => one - other).slice(shifts.length / 2);
  return shifts.filter((shift) => shift === middle).length > shifts.length / 2 ? middle : 0;
}

/** Leaves a row that has gone in its place until it has faded. */
function fadeOut({ element }: Drawn, ground: HTMLElement): void {
  element.inert = true;
  element.removeAttribute('data-key');
  element.classList.add('row-out');
  ground.append(element);
  setTimeout(() => element.remove(), LEAVING_MS);
}

/**
 * Rows that change places glide there, new ones fade in and old ones out. Anyone who reads further down goes on seeing the same
 * rows. While further rows are loaded (`isQuiet`) nothing moves.
 */
export function useRowMotion(
  list: RefObject<HTMLElement | null>,
  ground: RefObject<HTMLElement | null>,
  groups: readonly PlacedGroup[],
  isQuiet: boolean,
): void {
  const last = useRef<{ groups: readonly PlacedGroup[]; drawn: Map<string, Drawn>; isQuiet: boolean }>(
    undefined,
  );
  useLayoutEffect(() => {
    if (!list.current || !ground.current) return;
    const before = last.current;
    const drawn = drawnIn(list.current);
    last.current = { groups, drawn, isQuiet };
    if (!before || before.groups === groups) return;

    const scroller = scrollerOf(list.current);
    const { scrollTop } = scroller;
    if (scrollTop > 0) scroller.scrollTop += commonShift(before.drawn, drawn);
    // They come with the answer that ends the loading.
    if (isQuiet || before.isQuiet) return;
    const scrolled = scroller.scrollTop - scrollTop;
    const moves: Move[] = [];
    for (const [key, { element, top }] of drawn) {
      const former = before.drawn.get(key);
      const y = former ? former.top - top + scrolled : -DROP;
      if (former ? y !== 0 && Math.abs(y) < window.innerHeight : !holds(before.groups, key))
        moves.push({ element, y, isNew: !former });
    }
    slide(moves);
    for (const [key, row] of before.drawn)
      if (!drawn.has(key) && !holds(groups, key)) fadeOut(row, ground.current);
  });
}
