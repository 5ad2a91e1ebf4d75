/*
 * Fetches the company's announcements, as a list or one by its id. Both requests hand on the
 * server's answer in its envelope, without a reader to unpack it.
 */
import type { Id } from '../../../../bridge';
import { chatClient } from './client';
import { CHAT_ENDPOINTS } from './endpoints';
import type { Answer } from './messages';

export interface Announcement {
  id: number;
  title: string;
  /** HTML. */
  description: string;
  /** UTC where it carries no zone. */
  created_at: string;
  time_ago: string;
  created_by_name?: string;
  is_read?: boolean;
}

export const announcementRequests = {
  // Asks for a number of entries but no page, so a caller that wants more has to raise `per_page`.
  getAnnouncements: (per_page = 15): Promise<Answer<{ data?: Announcement[] }>> =>
    chatClient.get(CHAT_ENDPOINTS.GET_ANNOUNCEMENTS, {
      query: { per_page },
      notice: 'Failed to load announcements',
    }),

  getAnnouncement: (id: Id): Promise<Answer<Announcement>> =>
    chatClient.get(CHAT_ENDPOINTS.GET_ANNOUNCEMENT(id), { notice: 'Failed to load announcement' }),
};
