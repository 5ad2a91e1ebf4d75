import { followChatLinks } from './links';

/** Leads to chats from everywhere, whichever screen is open. */
export function ChatLinks(): null {
  followChatLinks();
  return null;
}
