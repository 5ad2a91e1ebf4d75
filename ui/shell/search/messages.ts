import { type ChatSearchResult, searchRequests } from '../../chat';
import { liveList } from '../../core/data/live-list';

const PAGE_SIZE = 20;

/** The messages and files of all chats that hold these words. */
export const findMessages = (query: string) =>
  liveList<ChatSearchResult>(PAGE_SIZE, async (page, per_page) => {
    const { data = {} } = await searchRequests.searchAllMessages({ type: 'all', per_page, page, query });
    const { messages = [], pagination } = data;
    return { items: messages, hasMore: (pagination?.current_page ?? 1) < (pagination?.last_page ?? 1) };
  });
