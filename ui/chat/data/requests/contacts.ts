/*
 * Loads the chat list and changes how a single chat stands in it: pinned, muted or unread. The
 * changes name their chat in the body, not in the address, so one method serves colleagues and
 * channels alike.
 */
import type { Id } from '../../../../bridge';
import type { RequestOptions } from '../../../core/request';
import { chatClient } from './client';
import { CHAT_ENDPOINTS } from './endpoints';
import { type Contacts, contactLists } from './forms';
import type { Answer } from './messages';

/** A chat by the colleague or by the channel: one of the two. */
interface Who {
  contact_id?: Id;
  group_id?: Id;
}

export const contactRequests = {
  // The caller's options are spread last and can replace the notice, and even the reader that
  // shapes the result.
  getContacts: (options?: RequestOptions): Promise<Contacts> =>
    chatClient.get(CHAT_ENDPOINTS.GET_CONTACTS, {
      notice: 'Failed to load contacts',
      read: contactLists,
      ...options,
    }),

  // The callers tell of what fails below.
  pinContact: (who: Who): Promise<unknown> => chatClient.post(CHAT_ENDPOINTS.PIN_CONTACT, who),

  unpinContact: (who: Who): Promise<unknown> => chatClient.delete(CHAT_ENDPOINTS.UNPIN_CONTACT, who),

  // Without a duration the chat is muted with the value "forever".
  muteChat: (who: Who, duration = 'forever'): Promise<unknown> =>
    chatClient.post(CHAT_ENDPOINTS.MUTE_CHAT, { mute_duration: duration, ...who }),

  unmuteChat: (who: Who): Promise<unknown> => chatClient.delete(CHAT_ENDPOINTS.UNMUTE_CHAT, who),

  markChatAsUnread: (who: Who): Promise<Answer<{ last_unread_message_id?: Id }>> =>
    chatClient.post(CHAT_ENDPOINTS.MARK_CHAT_UNREAD, who),
};
