/** How the messages of a chat stand among each other. */
import { CalendarDay } from '../../../core/time';
import { isSystemMessage, type TimelineItem } from '../../data/records/message';
import { isSameId } from '../../data/records/sender';
import { instantOf } from '../../data/records/times';

/** What one person writes within so many milliseconds of the message before stands below it, without a head. */
const TOGETHER = 60_000;

/** What is drawn: nothing empty, and a line that is told several times in a row only once. */
export const shownRows = (items: readonly TimelineItem[]): readonly TimelineItem[] =>
  items
    .filter((item) => isSystemMessage(item) || !item.__ghost)
    .filter((item, index, all) => {
      const before = all[index - 1];
      const repeats =
        before && isSystemMessage(item) && isSystemMessage(before) && item.message === before.message;
      return !repeats;
    });

/** In the display zone. What has no time was written just now. */
const dayOf = ({ created_at }: TimelineItem): CalendarDay =>
  CalendarDay.at(instantOf(created_at) || Date.now());

export const startsDay = (item: TimelineItem, before?: TimelineItem): boolean =>
  !before || dayOf(item) !== dayOf(before);

/** Whether a message continues what its sender has written just before. */
export function continues(item?: TimelineItem, before?: TimelineItem, within = TOGETHER): boolean {
  if (!item || !before || isSystemMessage(item) || isSystemMessage(before)) return false;
  const apart = instantOf(item.created_at) - instantOf(before.created_at);
  return isSameId(item.sender_id, before.sender_id) && Math.abs(apart) <= within && !startsDay(item, before);
}
