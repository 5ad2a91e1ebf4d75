import type { Id } from '../../../../bridge';
import type { RequestOptions } from '../../../core/request';
import { chatClient } from './client';
import { CHAT_ENDPOINTS } from './endpoints';
import { type FoundPage, foundPage } from './forms';
import type { ChatSearchResult } from './search-result';

interface MessageSearchQuery {
  /** Only in this channel. */
  group_id?: Id;
  /** Only in the conversation with this colleague. */
  contact_id?: Id;
  /** "all" for messages and files of every kind. */
  type: string;
  /** "dm", "group" or, as without it, "all". */
  chat_type?: string;
  query?: string;
  page: number;
  per_page: number;
}

const search = (
  url: string,
  query: MessageSearchQuery,
  options?: RequestOptions,
): Promise<FoundPage<ChatSearchResult>> =>
  chatClient.get(url, { query: { ...query }, read: foundPage<ChatSearchResult>, ...options });

export const searchRequests = {
  searchAllMessages: (query: MessageSearchQuery, options?: RequestOptions) =>
    search(CHAT_ENDPOINTS.SEARCH_ALL_MESSAGES, query, options),
  searchDMMessages: (query: MessageSearchQuery) => search(CHAT_ENDPOINTS.SEARCH_DM_MESSAGES, query),
  searchGroupMessages: (query: MessageSearchQuery) => search(CHAT_ENDPOINTS.SEARCH_GROUP_MESSAGES, query),
};
