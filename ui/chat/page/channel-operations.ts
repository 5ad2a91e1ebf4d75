/** What an employee does to a channel. The lists and the members follow once the server has agreed. */

import { profileLookupCache } from '../../core/images';
import { attempt, creatingOnce } from '../../core/request';
import { getSessionEmployee } from '../../core/session';
import { toast } from '../../core/toast';
import { refreshContacts } from '../data/contacts';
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

/** A channel as it was sent. Should the page end before the answer, the server may have it. */
export interface SentChannel {
  fields: NewChannel;
  /** Those that there were before: none of them has come of this dialog, whatever its name. */
  before: readonly number[];
}

const isMadeOf = ({ fields, before }: SentChannel, { id, name, created_by }: GroupConversation): boolean =>
  name === fields.name && !before.includes(id) && isSameId(me(), created_by);

/** Whether a channel that was sent, and not answered, has turned up among the others. */
export const isChannelMade = (sent: SentChannel): boolean =>
  chatStore.getState().groups?.some((group) => isMadeOf(sent, group)) ?? false;

/**
 * For one dialog: makes a channel and opens it, one also where an answer was lost and the employee tries again. `left` is what
 * a former page has sent of it, `keep` is told what is sent now.
 */
export function channelCreation(left?: SentChannel, keep?: (sent: SentChannel) => void) {
  let before = left?.before;
  const loadGroups = async () => (await chatService.getContacts()).groups;
  const find = async (fields: NewChannel): Promise<GroupRow | undefined> => {
    const sent = { fields, before: before ?? [] };
    return (await loadGroups()).find((group) => isMadeOf(sent, groupConversationOf(group)));
  };
  const steps = {
    find,
    async create(fields: NewChannel) {
      before ??= (chatStore.getState().groups ?? (await loadGroups())).map(({ id }) => Number(id));
      keep?.({ fields, before });
      const { data } = await chatService.createGroup(fields.name, '', fields.members);
      const made = data?.group ? { ...data.group, image: data.group.profile_img_url } : await find(fields);
      if (!made) throw new Error('The server has not made the channel');
      return made;
    },
    async change(made: GroupRow, { name, members }: NewChannel, sent: NewChannel) {
      if (name !== sent.name) await chatService.updateGroup(made.id, name, made.image ?? '');
      const joining = members.filter((id) => !sent.members.includes(id));
      if (joining.length > 0) await chatService.addMembersToGroup(made.id, joining);
      const leaving = sent.members.filter((id) => !members.includes(id));
      for (const id of leaving) await chatService.removeMemberFromGroup(made.id, id);
      return { ...made, name };
    },
  };
  const create = creatingOnce<NewChannel, GroupRow>(steps, left?.fields);

  return async (fields: NewChannel): Promise<void> => {
    const made = await create(fields).catch((error: unknown) => {
      // It may be there all the same, and no event would tell of it.
      void refreshContacts();
      throw error;
    });
    const channel = groupConversationOf(made);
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
