/** What happens to a channel: who takes part, what it is called, and its end. */
import type { Id } from '../../../../bridge';
import type { GroupConversation } from '../records/conversation';
import type { GroupEvent } from '../records/payloads';
import { isSameId } from '../records/sender';
import type { ServerPerson } from '../records/server';
import { type Change, type Chat, chatIn, chatKey, inChat } from './chats';
import { inEntry } from './contacts';

/** Who joined, in whichever field the event names them. */
export const joinedIn = ({ type, added_members, member_id, member_name }: GroupEvent): ServerPerson[] => {
  if (type !== 'member_added') return [];
  return added_members ?? (member_id ? [{ id: member_id, name: member_name }] : []);
};

/** Who is no member any longer. */
export const goneIn = ({ type, removed_member_id, member_id, left_member_id }: GroupEvent): Id | undefined =>
  type === 'member_removed' || type === 'member_left'
    ? (removed_member_id ?? member_id ?? left_member_id)
    : undefined;

const activeOf = (members: readonly ServerPerson[] = []) => members.filter(({ is_removed }) => !is_removed);

/** Who takes part by a page of messages. It may leave some out: then the list that was known holds. */
export function membersAfter(
  known: readonly ServerPerson[] | undefined,
  told: readonly ServerPerson[] | undefined,
): readonly ServerPerson[] | undefined {
  const active = activeOf(told);
  return known && active.length < known.length ? known : told && active;
}

/** The server's whole list of them. */
export const membersLoaded = (chat: Chat, members: readonly ServerPerson[] | undefined): Chat =>
  members?.length ? { ...chat, members: activeOf(members) } : chat;

const ENDED = { can_send_message: false, unreadCount: undefined };

/** What the event makes of the employee's own entry for the channel. */
function entryAfter(event: GroupEvent, me: number): Partial<GroupConversation> | undefined {
  const status_changed_at = event.timestamp ?? event.created_at ?? null;
  switch (event.type) {
    case 'group_deleted':
      return { ...ENDED, membership_status: 'deleted', is_deleted: true, status_changed_at };
    case 'member_removed':
    case 'member_left': {
      const membership_status = event.type === 'member_left' ? 'left' : 'removed';
      return isSameId(me, goneIn(event)) ? { ...ENDED, membership_status, status_changed_at } : undefined;
    }
    case 'group_updated':
    case 'group_name_updated':
    case 'group_image_updated': {
      const name = event.new_name || event.group_name;
      const avatar = event.profile_img_url;
      return { ...(name && { name }), ...(avatar && { avatar }) };
    }
    default:
      return undefined;
  }
}

/** The employee has made a channel, or was added to one. */
export const channelJoined =
  (groupId: number): Change =>
  (state) => ({ ...state, joined: [...(state.joined ?? []), groupId] });

export const channelChanged =
  (event: GroupEvent, me: number): Change =>
  (state) => {
    const channel = { groupId: Number(event.group_id) };
    const fields = entryAfter(event, me);
    const next = fields ? inEntry(state, channel, me, () => fields as object) : state;
    const members = chatIn(state, chatKey(channel)).members;
    if (!members) return next;
    const gone = goneIn(event);
    const come = joinedIn(event).filter(({ id }) => !members.some((member) => isSameId(id, member.id)));
    const left = gone === undefined ? members : members.filter(({ id }) => !isSameId(gone, id));
    if (come.length === 0 && left.length === members.length) return next;
    return inChat(next, channel, (chat) => ({ ...chat, members: [...left, ...come] }));
  };
