/** Channels that change: their timelines tell of it, and the lists follow. */
import type { Id } from '../../../bridge';
import { RecentKeys } from '../../core/data/recent-keys';
import { fire, type WindowEvents } from '../../core/events';
import { getSessionEmployee } from '../../core/session';
import { nowIso } from '../../core/time';
import { toast } from '../../core/toast';
import { afterTyping } from '../../core/window/after-typing';
import { refreshContacts } from './contacts';
import type { GroupConversation } from './records/conversation';
import type { GroupEvent } from './records/payloads';
import { isSameId } from './records/sender';
import { buildSystemMessage } from './records/system-message';
import { channelChanged, channelJoined, goneIn, joinedIn } from './state/channels';
import { lineArrived } from './state/messages';
import { applyChange, chatStore, me } from './store';

declare module '../../core/events' {
  interface WindowEvents {
    /** This window has changed a channel. */
    'group-notification-local': GroupEvent;
  }
}

const KINDS = [
  'member_added',
  'member_removed',
  'member_left',
  'group_updated',
  'group_name_updated',
  'group_image_updated',
  'group_deleted',
  'group_created',
];

/** A change is told of on several channels. */
const told = new RecentKeys(5000);

function show(kind: 'success' | 'error' | 'info', group: Id, title: string, text: string): void {
  if (!told.isRepeat(`${group} ${title} ${text}`)) toast[kind](title, text);
}

export const tellRemoval = (group: Id, name = 'a channel'): void =>
  show('error', group, 'Removed from Channel', `You were removed from "${name}"`);

/** Tells the employee of what somebody else has done to one of their channels. */
function tell(event: GroupEvent, listed: GroupConversation | undefined): void {
  const { type, added_by, removed_by, updated_by, deleted_by, actor_id, actor } = event;
  const isMe = (id?: Id) => isSameId(me(), id);
  if (isMe(added_by ?? removed_by ?? updated_by ?? deleted_by ?? actor_id ?? actor?.id)) return;
  const name = event.new_name || event.group_name || listed?.name;
  const group = event.group_id;
  if (joinedIn(event).some(({ id }) => isMe(id)))
    show('success', group, 'Added to Channel', `You were added to "${name ?? 'a channel'}"`);
  else if (type === 'member_removed' && isMe(goneIn(event))) tellRemoval(group, name);
  else if (type === 'group_deleted')
    show('info', group, 'Channel Deleted', `"${name ?? 'A group'}" has been deleted`);
  else if (['group_updated', 'group_name_updated', 'group_image_updated'].includes(type))
    show('info', group, 'Group Updated', `"${name ?? 'Channel'}" has been updated`);
}

/** Takes over a change of a channel. It may be told of several times. */
export function changeGroup(event: GroupEvent): void {
  const groupId = Number(event.group_id);
  if (!groupId || !KINDS.includes(event.type)) return;
  const joined = joinedIn(event);
  const gone = goneIn(event);
  const listed = chatStore.getState().groups?.find(({ id }) => id === groupId);
  tell(event, listed);
  const target_member_id = joined[0]?.id ?? gone;
  applyChange(lineArrived({ groupId }, { ...buildSystemMessage(event), target_member_id }));
  const change = () => applyChange(channelChanged(event, me()));
  // Another chat takes the place of one that ends, and would get the rest of the sentence.
  if (event.type === 'group_deleted' || isSameId(me(), gone)) afterTyping(change);
  else change();
  // A channel that is new to the employee is not in the list yet, nor is a colleague who is new to the company.
  const isNew = event.type === 'group_created' || joined.some(({ id }) => isSameId(me(), id));
  if (isNew) applyChange(channelJoined(groupId));
  if (isNew || (listed?.is_general && (joined.length > 0 || gone))) void refreshContacts();
}

/** What the channel of a group tells of the group under names that no window event stands for. */
export const groupChanges = (group_id: number): Record<string, (event: GroupEvent) => void> =>
  Object.fromEntries(
    KINDS.flatMap((type) => [
      [type, (event) => changeGroup({ ...event, type, group_id })],
      // From a colleague's window, before the server tells of it. Any member could say so: the server is asked.
      [`client-${type}`, () => afterTyping(() => void refreshContacts())],
    ]),
  );

/**
 * Shows what the employee has done to a channel, here and in the windows of its members, without waiting for the event of
 * the server. The line in the channel comes with that, which has the server's time.
 */
export function announceGroupChange(event: GroupEvent): void {
  const { id, name } = getSessionEmployee() ?? {};
  const actor = id ? { id, name } : undefined;
  const created_at = nowIso();
  fire('group-notification-local', {
    actor_id: id,
    actor_name: name,
    actor,
    created_at,
    timestamp: created_at,
    ...event,
  });
}

export const GROUP_HANDLERS: { [E in keyof WindowEvents]?: (detail: WindowEvents[E]) => void } = {
  'pusher:group_notification': changeGroup,
  'group-notification-local': (event) => applyChange(channelChanged(event, me())),
};
