import { type ChatSearchResult, searchRequests } from '../../chat';
import { liveList } from '../../core/data/live-list';

const PAGE_SIZE = 20;

/** The messages and files of all chats that hold these words. */
export const findMessages = (query: string) =>
  liveList<ChatSearchResult>(PAGE_SIZE, (page, per_page) =>
    searchRequests.searchAllMessages({ type: 'all', per_page, page, query }),
  );
