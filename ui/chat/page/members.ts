/** Who takes part in a channel, and who may change it. */
import type { CallRosterEntry } from '../../calendar';
import { profileLookupCache } from '../../core/images';
import { type GroupConversation, isFormer } from '../data/records/conversation';
import { isSameId, nameOf, pictureOf } from '../data/records/sender';
import type { GroupMember } from '../messages/text/people';

/** The server marks an admin in one of these ways. */
export interface ChannelMember extends GroupMember {
  is_admin?: boolean | number;
  admin?: boolean | number;
  role?: string;
  pivot?: { is_admin?: boolean | number; role?: string };
}

export const isAgent = ({ user_type, is_agent, id }: GroupMember): boolean =>
  user_type === 'agent' || is_agent === true || String(id).startsWith('agent:');

/** In the channel of the whole company nobody is. */
export function isAdmin(
  member: ChannelMember,
  { is_general, created_by, admin_id }: GroupConversation,
): boolean {
  const { pivot = {} } = member;
  const marks = [member.is_admin, member.admin, pivot.is_admin].map(Boolean);
  const roles = [member.role, pivot.role];
  return (
    !is_general &&
    (marks.includes(true) ||
      roles.includes('admin') ||
      [created_by, admin_id].some((id) => isSameId(id, member.id)))
  );
}

/** Nobody manages a channel that has ended or that they have left. */
export function canManage(
  channel: GroupConversation,
  members: readonly ChannelMember[],
  me: number,
): boolean {
  if (isFormer(channel)) return false;
  const self = members.find(({ id }) => isSameId(id, me));
  return self ? isAdmin(self, channel) : !channel.is_general && isSameId(channel.created_by, me);
}

export const canRemove = (
  member: ChannelMember,
  channel: GroupConversation,
  members: readonly ChannelMember[],
  me: number,
): boolean =>
  canManage(channel, members, me) &&
  !isAdmin(member, channel) &&
  !isSameId(member.id, me) &&
  !isAgent(member);

/** Whom a call in the channel rings: every colleague once. */
export function toCallParticipants(members: readonly ChannelMember[], me: number): CallRosterEntry[] {
  const called = new Map<number, CallRosterEntry>();
  for (const member of members) {
    const id = Number(member.id);
    if (!me || isAgent(member) || !(id > 0) || id === me || called.has(id)) continue;
    const known = profileLookupCache.get(id);
    const name = known?.name || nameOf(member);
    called.set(id, { employeeId: id, name, image: known?.avatar || pictureOf(member), status: 'ringing' });
  }
  return [...called.values()];
}
