/** Searching in one chat. */
import { useEffect, useRef, useState } from 'react';
import { TIMINGS } from '../../../core/config';
import { type LiveList, liveList } from '../../../core/data/live-list';
import { type ApiErrorCode, classifyApiError } from '../../../core/request';
import type { ChatSearchResult } from '../../data/requests/search-result';
import { chatService } from '../../data/requests/service';
import { type ChatId, chatKey } from '../../data/state/chats';
import { partnerIn } from '../../data/state/contacts';
import { me } from '../../data/store';

const PAGE = 20;
/** A shorter text is in almost every message. */
export const SHORTEST = 2;
/** For so long the same words give what they gave before. */
const FRESH_MS = 300_000;

const FAILED: Problem = ['Search failed', 'Could not complete search. Please try again.'];
const DENIED: Problem = ['Access denied', 'You do not have permission to search.'];
/**
 * A code without an entry here gets `FAILED`.
 */
const PROBLEMS: { [C in ApiErrorCode]?: Problem } = {
  NOT_FOUND: ['Search unavailable', 'Search endpoint not found. Please check your connection.'],
  UNAUTHORIZED: DENIED,
  FORBIDDEN: DENIED,
  SERVER_ERROR: ['Server error', 'Search service is temporarily unavailable.'],
  NETWORK_ERROR: ['No internet connection', 'Please check your network connection.'],
};

type Problem = [title: string, text: string];

/**
 * One search with what it has loaded so far. The loader in `searchFor` fills `total` and `problem`
 * in place, not through React state.
 */
export interface Search {
  /** The chat and the words. */
  asked: string;
  query: string;
  list: LiveList<ChatSearchResult>;
  /** How many messages match, deleted ones included. */
  total: number;
  problem?: Problem;
  at: number;
}

/**
 * A group is searched by its own id, a direct chat by the partner, who is found from the
 * conversation id and the employee's own id.
 */
function request({ groupId, conversationId = '' }: ChatId, query: string, page: number, per_page: number) {
  const asked = { type: 'all', query, page, per_page };
  if (groupId) return chatService.searchGroupMessages({ ...asked, group_id: groupId });
  return chatService.searchDMMessages({ ...asked, contact_id: partnerIn(conversationId, me()) });
}

/**
 * The space closes the key: without it a chat with the key x1 would also claim what was found in
 * x12.
 */
const chatIn = (chat: ChatId): string => `${chatKey(chat)} `;
/**
 * Small letters let "Weir" and "weir" share one search.
 */
const askedFor = (chat: ChatId, query: string): string => chatIn(chat) + query.toLowerCase();

/**
 * The loader refers to `search` above its declaration. That works because pages are asked for
 * after this function has returned, as `useFind` does with `loadMore`.
 */
function searchFor(chat: ChatId, query: string): Search {
  const list = liveList<ChatSearchResult>(PAGE, async (page, size) => {
    try {
      const found = await request(chat, query, page, size);
      search.total = found.total;
      return found;
    } catch (failure) {
      // Set before the throw, so that the words are there once the list turns to "failed". The
      // error has to go on to the list, or `isGood` would take this search for a good one.
      search.problem = PROBLEMS[classifyApiError(failure).code] ?? FAILED;
      throw failure;
    }
  });
  const search: Search = { asked: askedFor(chat, query), query, list, total: 0, at: Date.now() };
  return search;
}

/**
 * The age counts from the start of the search, not from its last page. After five minutes, or a
 * failure, the same words are searched anew.
 */
const isGood = ({ at, list }: Search): boolean =>
  Date.now() - at < FRESH_MS && list.store.getState().rest !== 'failed';

/**
 * What a text finds, once the employee pauses in typing. Until then there is what the text before has found, and what
 * was found for a text that has changed since is not shown.
 */
export function useFind(chat: ChatId, text: string): { found?: Search; isSearching: boolean } {
  const query = text.trim();
  const isAsked = query.length >= SHORTEST;
  const known = useRef(new Map<string, Search>());
  const [found, setFound] = useState<Search>();
  const { groupId, conversationId } = chat;
  const asked = askedFor(chat, query);

  // Depends on the two ids and not on `chat`, so a new object for the same chat does not start the
  // pause again.
  useEffect(() => {
    if (!isAsked) return setFound(undefined);
    let isOver = false;
    const timer = setTimeout(async () => {
      const before = known.current.get(asked);
      const search = before && isGood(before) ? before : searchFor({ groupId, conversationId }, query);
      // Kept before it has loaded: the same words asked again meanwhile find it here and send no
      // second request.
      known.current.set(asked, search);
      if (search !== before) await search.list.loadMore();
      // A timer that has fired can't be cleared, so a late answer has to check `isOver`. Its
      // search stays in `known` all the same.
      if (!isOver) setFound(search);
    }, TIMINGS.DEBOUNCE_DELAY);
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  }, [isAsked, asked, query, groupId, conversationId]);

  // With "we" found and "wei" typed, the old list stays and `isSearching` is true. In another chat
  // the old list is gone with the first render.
  const isOfChat = found?.asked.startsWith(chatIn(chat));
  return { found: isAsked && isOfChat ? found : undefined, isSearching: isAsked && found?.asked !== asked };
}
