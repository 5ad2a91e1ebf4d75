/** Where the employee was reading in each chat since the window was opened. */
import type { ScrollAnchor } from '../../../core/controls';
import { forgetOnWorkspaceChange } from '../../../core/data/workspace';
import type { TimelineItem } from '../../data/records/message';
import { newestOf } from '../../data/state/timeline';

interface Place {
  anchor: ScrollAnchor;
  /** The newest message then. */
  newest: number;
}

const places = new Map<string, Place>();
forgetOnWorkspaceChange(() => places.clear());

/** Without an anchor the reader is at the end, and finds it again there. */
export function keepPlace(chat: string, rows: readonly TimelineItem[], anchor?: ScrollAnchor): void {
  if (anchor) places.set(chat, { anchor, newest: newestOf(rows) });
  else places.delete(chat);
}

/** Where the chat opens. What was written meanwhile comes before the old place. */
export function placeIn(chat: string, rows: readonly TimelineItem[]): ScrollAnchor | 'end' {
  const place = places.get(chat);
  return place && newestOf(rows) <= place.newest ? place.anchor : 'end';
}
