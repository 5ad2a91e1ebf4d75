import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { isAnythingOpen, isTypingIn } from '../../../core/window/layers';
import { openRows, type PlacedGroup } from './layout';

const STEPS = new Map([
  ['j', 1],
  ['ArrowDown', 1],
  ['k', -1],
  ['ArrowUp', -1],
]);

const rowButton = (list: HTMLElement | null, id: number | undefined) =>
  list?.querySelector<HTMLElement>(`:scope > [data-key="${id}"] .row-title`);

/**
 * Has j, k and the arrows lead from row to row. Returns the one that had the focus last, which is to be drawn also when it
 * is scrolled away.
 */
export function useRowKeys(list: RefObject<HTMLElement | null>, groups: readonly PlacedGroup[]) {
  const [focused, setFocused] = useState<number>();
  const place = useRef(-1);

  function focus(id: number | undefined): void {
    // A row that is out of sight is drawn before it takes the focus.
    flushSync(() => setFocused(id));
    const row = rowButton(list.current, id);
    row?.focus({ preventScroll: true });
    row?.scrollIntoView({ block: 'nearest' });
  }

  const press = useEffectEvent((event: KeyboardEvent) => {
    const step = STEPS.get(event.key);
    if (!step || event.metaKey || event.ctrlKey || event.altKey) return;
    // An open task covers the list.
    if (isTypingIn(event.target) || isAnythingOpen() || list.current?.closest('[inert]')) return;
    const rows = openRows(groups);
    if (rows.length === 0) return;
    event.preventDefault();
    const hasFocus = list.current?.contains(document.activeElement);
    const at = hasFocus ? rows.findIndex(({ id }) => id === focused) : -1;
    focus(rows[at < 0 ? 0 : Math.min(Math.max(at + step, 0), rows.length - 1)]?.id);
  });
  useEffect(() => {
    window.addEventListener('keydown', press);
    return () => window.removeEventListener('keydown', press);
  }, []);

  // Where the row with the focus has gone, the keyboard goes on with the one in its place.
  const stay = useEffectEvent(() => {
    const rows = openRows(groups);
    const at = rows.findIndex(({ id }) => id === focused);
    if (at < 0 && place.current >= 0 && document.activeElement === document.body)
      queueMicrotask(() => focus(rows[Math.min(place.current, rows.length - 1)]?.id));
    else place.current = at;
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: rows have gone
  useLayoutEffect(() => stay(), [groups, focused]);

  useEffect(() => {
    const learn = ({ target }: FocusEvent) => {
      const row = (target as Element).closest<HTMLElement>('[data-key]');
      setFocused(Number(row?.dataset.key) || undefined);
    };
    const element = list.current;
    element?.addEventListener('focusin', learn);
    return () => element?.removeEventListener('focusin', learn);
  }, [list]);

  return focused;
}
