import { shorten } from '../../../core/text';
import { withNames } from '../records/line';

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

/** Characters that stand before what matched, so that it is seen in one line. */
const LEAD = 24;

/** The beginning of a message that was found, or what is around the match, in three pieces of which the middle one matched. */
export function matchIn(
  result: ChatSearchResult,
  query: string,
): [before: string, match: string, after: string] {
  const { message = '', mentions_data, file_name = '', search_highlight } = result;
  const text = withNames(message, mentions_data, 'mention').replace(/\s+/g, ' ').trim() || file_name;
  const found = typeof search_highlight === 'object' ? search_highlight.snippet : search_highlight;
  const wanted = (found || query).trim();
  const at = text.toLowerCase().indexOf(wanted.toLowerCase());
  if (at < 0) return [shorten(text), '', ''];
  const word = text.indexOf(' ', at - LEAD) + 1;
  const start = word > 0 && word <= at ? word : at - LEAD;
  const before = at > LEAD ? `…${text.slice(start, at)}` : text.slice(0, at);
  const rest = shorten(text.slice(at));
  return [before, rest.slice(0, wanted.length), rest.slice(wanted.length)];
}
