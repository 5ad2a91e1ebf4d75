/** Channels that change: their timelines tell of it, and the lists follow. */
import type { WindowEvents } from '../../core/events';
import { refreshContacts } from './contacts';
import type { GroupEvent } from './records/payloads';
import { isSameId } from './records/sender';
import { buildSystemMessage } from './records/system-message';
import { channelChanged, goneIn, joinedIn } from './state/channels';
import { lineArrived } from './state/messages';
import { happen, me } from './store';

declare module '../../core/events' {
  interface WindowEvents {
    /** This window has changed a channel. */
    'group-notification-local': GroupEvent;
  }
}

const KINDS = new Set([
  'member_added',
  'member_removed',
  'member_left',
  'group_updated',
  'group_name_updated',
  'group_image_updated',
  'group_deleted',
  'group_created',
]);

/** Takes over a change of a channel. It may be told of several times. */
export function changeGroup(event: GroupEvent): void {
  const groupId = Number(event.group_id);
  if (!groupId || !KINDS.has(event.type)) return;
  const joined = joinedIn(event);
  const target_member_id = joined[0]?.id ?? goneIn(event);
  happen(lineArrived({ groupId }, { ...buildSystemMessage(event), target_member_id }));
  happen(channelChanged(event, me()));
  // A channel that is new to the employee is not in the list yet.
  if (event.type === 'group_created' || joined.some(({ id }) => isSameId(me(), id))) void refreshContacts();
}

export const GROUP_HANDLERS: { [E in keyof WindowEvents]?: (detail: WindowEvents[E]) => void } = {
  'pusher:group_notification': changeGroup,
  'group-notification-local': changeGroup,
};
