/*
 * Creates, changes and deletes channels and manages who belongs to them. Each method is a single
 * request that keeps no state, so callers have to bring their own lists up to date afterwards.
 */
import type { Id } from '../../../../bridge';
import type { ServerPerson } from '../records/server';
import { chatClient } from './client';
import { CHAT_ENDPOINTS } from './endpoints';
import { members } from './forms';
import { type Answer, ONCE } from './messages';

export interface CreatedGroup {
  id: number;
  name: string;
  profile_img_url?: string | null;
  created_by?: Id;
}

/** The callers tell of what fails, but for the members, which nobody has asked for. */
export const channelRequests = {
  // Of the requests here, this is the one that passes `ONCE`, as the sending of files does.
  createGroup: (
    name: string,
    image_url: string | null,
    newMemberIds: readonly Id[],
  ): Promise<Answer<{ group: CreatedGroup }>> =>
    chatClient.post(CHAT_ENDPOINTS.CREATE_GROUP, { name, image_url, newMemberIds }, ONCE),

  updateGroup: (groupId: Id, name: string, image_url: string | null): Promise<Answer<unknown>> =>
    chatClient.put(CHAT_ENDPOINTS.UPDATE_GROUP(groupId), { name, image_url }),

  // The reader unpacks the answer into a plain list of people, and throws on a form that it does
  // not know instead of giving an empty list.
  getGroupMembers: (groupId: Id): Promise<ServerPerson[]> =>
    chatClient.get(CHAT_ENDPOINTS.GET_GROUP_MEMBERS(groupId), {
      notice: 'Failed to load channel members',
      read: members,
    }),

  addMembersToGroup: (
    groupId: Id,
    employee_ids: readonly Id[],
  ): Promise<Answer<{ added_employee_ids?: Id[] }>> =>
    chatClient.post(CHAT_ENDPOINTS.ADD_MEMBERS(groupId), { employee_ids }),

  // Takes one employee at a time, whereas adding takes a list.
  removeMemberFromGroup: (groupId: Id, employee_id: Id): Promise<unknown> =>
    chatClient.post(CHAT_ENDPOINTS.REMOVE_MEMBER(groupId), { employee_id }),

  leaveGroup: (groupId: Id): Promise<unknown> => chatClient.post(CHAT_ENDPOINTS.LEAVE_GROUP(groupId)),

  deleteGroup: (groupId: Id): Promise<unknown> => chatClient.delete(CHAT_ENDPOINTS.DELETE_GROUP(groupId)),
};
