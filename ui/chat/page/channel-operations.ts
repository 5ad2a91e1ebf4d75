/** What an employee does to a channel. The lists and the members follow once the server has agreed. */

import { profileLookupCache } from '../../core/images';
import { attempt, creatingOnce } from '../../core/request';
import { getSessionEmployee } from '../../core/session';
import { toast } from '../../core/toast';
import { announceGroupChange } from '../data/group-events';
import { type GroupConversation, type GroupRow, groupConversationOf } from '../data/records/conversation';
import type { GroupEvent } from '../data/records/payloads';
import { isSameId } from '../data/records/sender';
import { chatService } from '../data/requests/service';
import { channelJoined } from '../data/state/channels';
import { applyChange, chatStore, me } from '../data/store';
import { afterLeaving, listsIn } from './selection';
import { openChat, viewNow } from './view';

/** Tells the members. Their applications look for who did it under the name of the action: "added_by", "added_by_name". */
function changed(
  group_id: number,
  action: 'added' | 'removed' | 'updated' | 'deleted',
  event: Omit<GroupEvent, 'group_id'>,
): void {
  const by = { [`${action}_by`]: me(), [`${action}_by_name`]: getSessionEmployee()?.name };
  announceGroupChange({ ...by, ...event, group_id });
}

interface NewChannel {
  name: string;
  members: readonly number[];
}

/** For one dialog: makes a channel and opens it, one also where an answer was lost and the employee tries again. */
export function channelCreation(): (name: string, members: readonly number[]) => Promise<void> {
  const known = new Set(chatStore.getState().groups?.map(({ id }) => id));
  const find = async ({ name }: NewChannel): Promise<GroupRow | undefined> => {
    const { groups } = await chatService.getContacts();
    const isNew = (group: GroupRow) => group.name === name && !known.has(Number(group.id));
    return groups.find((group) => isNew(group) && isSameId(me(), groupConversationOf(group).created_by));
  };
  const create = creatingOnce<NewChannel, GroupRow>({
    find,
    async create(channel) {
      const { data } = await chatService.createGroup(channel.name, '', channel.members);
      const made = data?.group ? { ...data.group, image: data.group.profile_img_url } : await find(channel);
      if (!made) throw new Error('The server has not made the channel');
      return made;
    },
    async change(made, { name, members }, sent) {
      if (name !== sent.name) await chatService.updateGroup(made.id, name, made.image ?? '');
      const joining = members.filter((id) => !sent.members.includes(id));
      if (joining.length > 0) await chatService.addMembersToGroup(made.id, joining);
      const leaving = sent.members.filter((id) => !members.includes(id));
      for (const id of leaving) await chatService.removeMemberFromGroup(made.id, id);
      return { ...made, name };
    },
  });

  return async (name, members) => {
    const channel = groupConversationOf(await create({ name, members }));
    applyChange(({ groups = [], ...state }) => ({
      ...state,
      groups: [...groups.filter(({ id }) => id !== channel.id), channel],
    }));
    applyChange(channelJoined(channel.id));
    openChat({ groupId: channel.id });
    toast.success('Success', 'Channel created successfully');
  };
}

export async function renameChannel(
  { id, avatar, name: old_name }: GroupConversation,
  name: string,
): Promise<void> {
  await chatService.updateGroup(id, name, avatar);
  changed(id, 'updated', {
    type: 'group_updated',
    updated_fields: ['name'],
    old_name,
    new_name: name,
    group_name: name,
  });
  toast.info('Group Updated', `"${name}" has been updated`);
}

export async function deleteChannel({ id, name }: GroupConversation): Promise<void> {
  await chatService.deleteGroup(id);
  changed(id, 'deleted', { type: 'group_deleted' });
  toast.success('Channel Deleted', `"${name || 'Group'}" has been deleted successfully`);
}

/** Leaves a channel, and goes on with the latest conversation. */
export async function leaveChannel({ id, name }: GroupConversation): Promise<void> {
  await chatService.leaveGroup(id);
  if (viewNow().open.groupId === id) openChat(afterLeaving(id, listsIn(chatStore.getState()), me()));
  const member_name = getSessionEmployee()?.name;
  announceGroupChange({
    type: 'member_left',
    group_id: id,
    member_id: me(),
    member_name,
    left_member_name: member_name,
  });
  toast.success('Left Group', `You have left "${name || 'Group'}" successfully`);
}

interface Member {
  id: number;
  name: string;
  /** Key or address of the picture. */
  image: string;
}

async function add(groupId: number, { id, name, image }: Member): Promise<void> {
  await chatService.addMembersToGroup(groupId, [id]);
  const added_members = [{ id, name, profile_image: image }];
  changed(groupId, 'added', { type: 'member_added', added_members, member_id: id, member_name: name });
}

export const addMember = (groupId: number, member: Member): Promise<boolean> =>
  attempt('Error', add(groupId, member), 'Failed to add member');

async function remove(groupId: number, employeeId: number): Promise<void> {
  await chatService.removeMemberFromGroup(groupId, employeeId);
  const member_name = profileLookupCache.get(employeeId)?.name;
  changed(groupId, 'removed', {
    type: 'member_removed',
    removed_member_id: employeeId,
    removed_member_name: member_name,
    member_id: employeeId,
    member_name,
  });
}

export const removeMember = (groupId: number, employeeId: number): Promise<boolean> =>
  attempt('Error', remove(groupId, employeeId), 'Failed to remove member');
