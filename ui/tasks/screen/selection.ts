/** The tasks that are ticked to be changed together. */
export interface Selection {
  ids: ReadonlySet<number>;
  /** The one whose box was pressed last. */
  anchor?: number;
}

export const NOTHING_SELECTED: Selection = { ids: new Set() };

/**
 * A press on the box of a task ticks it or takes the tick away. With the `order` of the list, as for a press with Shift, it
 * ticks all from the last one to this one.
 */
export function selectionAfter(
  { ids, anchor }: Selection,
  id: number,
  order: readonly number[] = [],
): Selection {
  const next = new Set(ids);
  const [from, to] = [order.indexOf(anchor ?? 0), order.indexOf(id)];
  if (from >= 0 && to >= 0)
    for (const one of order.slice(Math.min(from, to), Math.max(from, to) + 1)) next.add(one);
  else if (!next.delete(id)) next.add(id);
  return { ids: next, anchor: id };
}
