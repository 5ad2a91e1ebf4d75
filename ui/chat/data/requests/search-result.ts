interface Person {
  id?: number;
  name?: string;
  profile_image?: string;
}

/** A message that was found. */
export interface ChatSearchResult {
  id: number;
  /** "image", "file", "video" or "audio"; anything else is a text. */
  type?: string;
  message?: string;
  /** What matched, as it stands in the message. */
  search_highlight?: string | { snippet?: string };
  mentions_data?: { type?: string; employee?: Person }[];
  created_at?: string;
  is_deleted?: boolean;
  file_name?: string;
  sender_info?: Person;
  employee_sender?: Person;
  company_sender?: Person;
  /** The channel that it was written to; else it has a receiver, or says by itself where it stands. */
  group?: Person;
  receiver?: Person;
  chat_context?: ChatOfOrigin;
}

interface ChatOfOrigin extends Person {
  type?: string;
}

/** The chat in which a message was found: a channel, of the type "group", or the other person of a conversation. */
export function originOf({ group, receiver, chat_context }: ChatSearchResult): ChatOfOrigin | undefined {
  if (group) return { ...group, type: 'group' };
  return receiver ? { ...receiver, type: 'dm' } : (chat_context ?? undefined);
}
