/*
 * Asks the server about colleagues: their profile, the latest messages with them, and who can be
 * or was mentioned. Only the profile is read into a form of its own, by userProfile; the other
 * requests are typed as an Answer, so their callers look for the list inside `data` and must
 * expect it to be missing.
 */
import type { Id } from '../../../../bridge';
import { UnexpectedForm } from '../../../core/request';
import type { MentionData } from '../records/message';
import type { ServerChatMessage, ServerPerson } from '../records/server';
import { chatClient } from './client';
import { CHAT_ENDPOINTS } from './endpoints';
import { dataOf } from './forms';
import type { Answer } from './messages';

/** Who a colleague is. */
export interface ChatUserProfile {
  name?: string;
  profile_image?: string;
  email?: string;
  work_email?: string;
  job_title?: string;
  /** An IANA name. */
  timezone?: string;
  primary_phone?: string;
  work_location?: string;
  department?: { name: string };
  common_groups?: { id: number; name: string; profile_img_url?: string }[];
  is_own_profile?: boolean;
}

/** Some servers put the fields into `profile`: there they hold. */
function userProfile(body: unknown): ChatUserProfile {
  const data = dataOf(body) as (ChatUserProfile & { profile?: ChatUserProfile }) | undefined;
  // A text or a missing `data` is no profile, and fails here instead of becoming one without
  // fields.
  if (typeof data !== 'object') throw new UnexpectedForm(body);
  // The later spread wins: { name: "A", profile: { name: "B" } } gives the name "B". Fields that
  // `profile` lacks keep their outer value, and without a `profile` nothing is added.
  return { ...data, ...data.profile };
}

export const peopleRequests = {
  /** The caller tells of a failure. */
  getUserProfile: (employeeId: Id): Promise<ChatUserProfile> =>
    chatClient.get(CHAT_ENDPOINTS.GET_USER_PROFILE(employeeId), { read: userProfile }),

  getUserRecentDMs: (employeeId: Id): Promise<Answer<{ recent_messages?: ServerChatMessage[] }>> =>
    chatClient.get(CHAT_ENDPOINTS.GET_USER_RECENT_DMS(employeeId), { notice: 'Failed to get recent DMs' }),

  getMentionSuggestions: (
    query: Record<string, string | number>,
  ): Promise<Answer<{ suggestions?: ServerPerson[] }>> =>
    chatClient.get(CHAT_ENDPOINTS.GET_MENTION_SUGGESTIONS, {
      query,
      notice: 'Failed to load mention suggestions',
    }),

  getMessageMentions: (messageId: Id): Promise<Answer<{ mentions?: MentionData[] }>> =>
    chatClient.get(CHAT_ENDPOINTS.GET_MESSAGE_MENTIONS(messageId), {
      notice: 'Failed to load message mentions',
    }),
};
