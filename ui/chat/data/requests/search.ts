import type { Id } from '../../../../bridge';
import { chatClient } from './client';
import { CHAT_ENDPOINTS } from './endpoints';
import type { ChatSearchResult } from './search-result';

interface MessageSearchQuery {
  /** Only in this channel. */
  group_id?: Id;
  /** Only in the conversation with this colleague. */
  contact_id?: Id;
  /** "all" for messages and files of every kind. */
  type: string;
  query?: string;
  page: number;
  per_page: number;
}

interface MessageSearchAnswer {
  status?: boolean;
  data?: {
    messages?: ChatSearchResult[];
    total_results?: number;
    pagination?: { current_page?: number; last_page?: number };
  };
}

const search = (url: string, query: MessageSearchQuery): Promise<MessageSearchAnswer> =>
  chatClient.get(url, { query: { ...query } });

export const searchRequests = {
  searchAllMessages: (query: MessageSearchQuery) => search(CHAT_ENDPOINTS.SEARCH_ALL_MESSAGES, query),
  searchDMMessages: (query: MessageSearchQuery) => search(CHAT_ENDPOINTS.SEARCH_DM_MESSAGES, query),
  searchGroupMessages: (query: MessageSearchQuery) => search(CHAT_ENDPOINTS.SEARCH_GROUP_MESSAGES, query),
};
