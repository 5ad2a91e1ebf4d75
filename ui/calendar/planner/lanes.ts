/** Side by side what would lie on top of each other in a day's column. */

interface Extent<T> {
  item: T;
  /** Minutes since midnight. */
  start: number;
  end: number;
}

export interface Placed<T> extends Extent<T> {
  lane: number;
  /** Into how many lanes the column is divided there. */
  lanes: number;
}

/** Items of one hour for which there is no room. */
export interface Hidden<T> {
  start: number;
  items: T[];
}

/** In a column that has room for so many lanes. */
export function placeSideBySide<T>(extents: readonly Extent<T>[], mostLanes: number) {
  const placed: Placed<T>[] = [];
  const hidden: Hidden<T>[] = [];
  /** All that touch each other, directly or through others, and where each lane ends. */
  let group: Omit<Placed<T>, 'lanes'>[] = [];
  let ends: number[] = [];

  function endGroup(): void {
    const lanes = Math.min(ends.length, mostLanes);
    // The last lane tells of those that have none.
    const used = ends.length > mostLanes ? mostLanes - 1 : mostLanes;
    placed.push(...group.filter(({ lane }) => lane < used).map((one) => ({ ...one, lanes })));
    for (const { lane, start, item } of group) {
      if (lane < used) continue;
      const last = hidden.at(-1);
      if (last && Math.floor(last.start / 60) === Math.floor(start / 60)) last.items.push(item);
      else hidden.push({ start, items: [item] });
    }
    group = [];
    ends = [];
  }

  for (const extent of extents.toSorted((a, b) => a.start - b.start || b.end - a.end)) {
    if (extent.start >= Math.max(0, ...ends)) endGroup();
    const free = ends.findIndex((end) => end <= extent.start);
    const lane = free < 0 ? ends.length : free;
    ends[lane] = extent.end;
    group.push({ ...extent, lane });
  }
  endGroup();
  return { placed, hidden };
}
