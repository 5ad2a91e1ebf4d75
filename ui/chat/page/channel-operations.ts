/** What an employee does to a channel. The lists and the members follow once the server has agreed. */

import { attempt } from '../../core/request';
import { toast } from '../../core/toast';
import { announceGroupChange } from '../data/group-events';
import { type GroupConversation, groupConversationOf } from '../data/records/conversation';
import type { GroupEvent } from '../data/records/payloads';
import { chatService } from '../data/requests/service';
import { applyChange, chatStore, me } from '../data/store';
import { afterLeaving, listsIn } from './selection';
import { openChat, viewNow } from './view';

const changed = (group_id: number, event: Omit<GroupEvent, 'group_id'>): void =>
  announceGroupChange({ ...event, group_id });

/** Makes a channel and opens it. */
export async function createChannel(name: string, memberIds: readonly number[]): Promise<void> {
  const { data } = await chatService.createGroup(name, '', memberIds);
  if (!data?.group) return;
  const { id, profile_img_url: image, created_by } = data.group;
  const channel = groupConversationOf({ id, name: data.group.name, image, created_by });
  applyChange(({ groups = [], ...state }) => ({
    ...state,
    groups: [...groups.filter((group) => group.id !== id), channel],
  }));
  openChat({ groupId: id });
  toast.success('Success', 'Channel created successfully');
}

export async function renameChannel(
  { id, avatar, name: old_name }: GroupConversation,
  name: string,
): Promise<void> {
  await chatService.updateGroup(id, name, avatar);
  changed(id, {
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
  changed(id, { type: 'group_deleted', deleted_by: me() });
  toast.success('Channel Deleted', `"${name || 'Group'}" has been deleted successfully`);
}

/** Leaves a channel, and goes on with the latest conversation. */
export async function leaveChannel({ id, name }: GroupConversation): Promise<void> {
  await chatService.leaveGroup(id);
  if (viewNow().open.groupId === id) openChat(afterLeaving(id, listsIn(chatStore.getState()), me()));
  changed(id, { type: 'member_left', member_id: me() });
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
  changed(groupId, { type: 'member_added', added_members, member_id: id, member_name: name });
}

export const addMember = (groupId: number, member: Member): Promise<boolean> =>
  attempt('Error', add(groupId, member), 'Failed to add member');

async function remove(groupId: number, employeeId: number): Promise<void> {
  await chatService.removeMemberFromGroup(groupId, employeeId);
  changed(groupId, {
    type: 'member_removed',
    removed_member_id: employeeId,
    member_id: employeeId,
  });
}

export const removeMember = (groupId: number, employeeId: number): Promise<boolean> =>
  attempt('Error', remove(groupId, employeeId), 'Failed to remove member');
