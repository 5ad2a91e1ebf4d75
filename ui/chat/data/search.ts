import { CHAT_ENDPOINTS, chatClient, logged } from './client';

interface Person {
  id?: number;
  name?: string;
  profile_image?: string | null;
}

/** A message that was found. */
export interface ChatSearchResult {
  id: number;
  /** "image", "file", "video" or "audio"; anything else is a text. */
  type?: string;
  message?: string | null;
  /** What matched, as it stands in the message. */
  search_highlight?: string | { snippet?: string } | null;
  mentions_data?: { type?: string; employee?: Person }[] | null;
  created_at?: string;
  is_deleted?: boolean;
  file_name?: string | null;
  sender_info?: Person | null;
  employee_sender?: Person | null;
  company_sender?: Person | null;
  /** The channel that it was written to; else it has a receiver. */
  group?: { id: number; name?: string } | null;
  receiver?: Person | null;
}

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
    logged(chatClient.get(CHAT_ENDPOINTS.SEARCH_ALL_MESSAGES, { params: query })),
};

/** The text of a message that was found, with the names of those it mentions. */
export function readableText({ message, mentions_data }: ChatSearchResult): string {
  const names = new Map(mentions_data?.map(({ employee }) => [String(employee?.id), employee?.name]));
  return (message ?? '').replace(/@(\d+)\b/g, (_, id) => `@${names.get(id) || 'mention'}`);
}
