/** Leads a reader to what was written in a chat on a day, or next after it. */
import { CalendarDay, getActiveTimezone, zonedWallTimeToUtc } from '../../core/time';
import { toast } from '../../core/toast';
import type { ServerChatMessage } from '../data/records/server';
import { instantOf, inUtc } from '../data/records/times';
import { chatService } from '../data/requests/service';
import { partnerIn } from '../data/state/contacts';
import { me } from '../data/store';
import { headFor, viewNow } from './view';

export type JumpTarget = 'today' | 'yesterday' | 'week' | 'month' | 'beginning' | { date: CalendarDay };

/** Before all that was ever written. */
const BEGINNING = '2000-01-01 00:00:00';
const MINUTE = 60_000;

export function dayOf(target: Exclude<JumpTarget, 'beginning'>, today: CalendarDay): CalendarDay {
  if (typeof target === 'object') return target.date;
  if (target === 'month') return CalendarDay.addMonths(today, -1);
  return CalendarDay.addDays(today, { today: 0, yesterday: -1, week: -7 }[target]);
}

/** When the day begins for the employee, as the server writes it. */
export function startOf(target: JumpTarget): string {
  if (target === 'beginning') return BEGINNING;
  const zone = getActiveTimezone();
  const [year = 0, month = 0, date = 0] = dayOf(target, CalendarDay.today(zone)).split('-').map(Number);
  return inUtc(zonedWallTimeToUtc(year, month, date, 0, 0, zone));
}

const earliest = (messages: readonly ServerChatMessage[]): ServerChatMessage | undefined =>
  messages
    .filter(({ id, is_deleted }) => id && !is_deleted)
    .sort(
      (one, other) =>
        instantOf(one.created_at) - instantOf(other.created_at) || Number(one.id) - Number(other.id),
    )[0];

/** Leads there in the open chat. The request tells of a failure. */
export async function jumpToDate(target: JumpTarget): Promise<void> {
  const { open } = viewNow();
  const { groupId, conversationId = '' } = open;
  const place = groupId ? { group_id: groupId } : { receiver_id: partnerIn(conversationId, me()) };
  const end_date = inUtc(Date.now() + MINUTE);
  const messages = await chatService
    .getMessagesBetweenDates({ ...place, start_date: startOf(target), end_date })
    .catch(() => undefined);
  // Another chat may be open by now.
  if (!messages || viewNow().open !== open) return;
  const first = earliest(messages);
  if (first) headFor({ id: String(first.id) });
  else toast.info('No messages found', 'There are no messages on or after that date.');
}
