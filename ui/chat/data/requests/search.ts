import { chatClient } from './client';
import { CHAT_ENDPOINTS } from './endpoints';
import type { ChatSearchResult } from './search-result';

interface MessageSearchQuery {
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

export const searchRequests = {
  searchAllMessages: (query: MessageSearchQuery): Promise<MessageSearchAnswer> =>
    chatClient.get(CHAT_ENDPOINTS.SEARCH_ALL_MESSAGES, { query: { ...query } }),
};
