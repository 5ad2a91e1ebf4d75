/** Brings the messages of chats from the server into this window's state. */
import type { Id } from '../../../bridge';
import { StaleAnswer } from '../../core/data/workspace';
import { networkManager } from '../../core/network';
import { type RequestOptions, sleep } from '../../core/request';
import { chatNow, setChat, take } from './answers';
import { isShown, shownChats } from './focus';
import { loadPins } from './pins';
import { noteSeen } from './read-marks';
import { isSystemMessage } from './records/message';
import type { ServerChatMessage } from './records/server';
import { channelRequests } from './requests/channels';
import type { MessagesAfter } from './requests/forms';
import { chatReader } from './requests/reader';
import { membersLoaded } from './state/channels';
import { type Around, type Chat, type ChatId, chatKey, type Rest } from './state/chats';
import { partnerIn, unreadIn } from './state/contacts';
import {
  aroundLoaded,
  copiesLoaded,
  latestLoaded,
  newerLoaded,
  nextPage,
  olderLoaded,
  outdate,
  rowsOf,
} from './state/pages';
import { joined, numberOf } from './state/timeline';
import { applyChange, chatStore, me } from './store';
import { loadThread, openThread } from './threads';

const BUSY_PAUSE = 5000;
/** Of a chat that is brought up to date, so many of the last messages are asked for again. */
const LAST_SEEN = 15;
/** What has come during a gap is asked for by so many requests; beyond that the newest page takes the place of the rest. */
const MOST_REQUESTS = 10;

/** The requests of a chat. A conversation is asked for by the partner. */
function requestsOf({ groupId, conversationId = '', taskId }: ChatId, options?: RequestOptions) {
  const partner = partnerIn(conversationId, me());
  return taskId || groupId || partner ? chatReader({ taskId, groupId, partner }, options) : null;
}

const statusOf = (error: unknown): number =>
  (error as { response?: { status?: number } }).response?.status ?? 0;

const isBusy = (error: unknown): boolean => statusOf(error) === 429;

/** Another attempt would be refused as well. */
const isRefusal = (error: unknown): boolean => statusOf(error) >= 400 && statusOf(error) < 500;

const isStale = (error: unknown): boolean => error instanceof StaleAnswer;

const loadMembers = (id: ChatId, groupId: number) =>
  take(id, channelRequests.getGroupMembers(groupId), membersLoaded);

async function loadPage(id: ChatId, requests: NonNullable<ReturnType<typeof requestsOf>>): Promise<void> {
  const { members } = chatNow(id);
  await take(id, requests.page(1), (chat, page) => latestLoaded(chat, page, id, me(), Date.now()));
  // The page left some out.
  if (id.groupId && members && chatNow(id).members === members) loadMembers(id, id.groupId).catch(() => {});
}

/** Chats that could not be loaded and will be asked for again. */
const failed = new Set<string>();

/** The failure is told above the first message. Whoever reads the end would not see that it lacks the latest ones. */
async function loadAgain(id: ChatId): Promise<void> {
  const key = chatKey(id);
  if (failed.has(key)) return;
  failed.add(key);
  await sleep(BUSY_PAUSE);
  failed.delete(key);
  const { latest, around } = chatNow(id);
  if (latest === 'failed' && !around && isShown(id)) await loadLatest(id, true);
}

/**
 * Loads the newest messages. While the server is busy or the line is bad it is asked again, for as long as the chat is on
 * the screen. What is there stays meanwhile when this `isAgain`.
 */
export async function loadLatest(id: ChatId, isAgain = false): Promise<void> {
  const requests = requestsOf(id, { isQuiet: isAgain });
  if (!requests) return setChat(id, { latest: 'none', older: 'none' });
  if (!isAgain) setChat(id, { latest: 'loading', around: undefined });
  for (;;) {
    try {
      await loadPage(id, requests);
      // Something may have been missed since the request was made. `refresh` may be waiting for this one.
      if (chatNow(id).isStale && isShown(id)) void refresh(id);
      return;
    } catch (error) {
      if (isStale(error)) return;
      if (!isBusy(error)) {
        setChat(id, { latest: 'failed' });
        if (!isRefusal(error)) void loadAgain(id);
        return;
      }
      await sleep(BUSY_PAUSE);
      if (!isShown(id)) return setChat(id, { latest: 'waiting' });
    }
  }
}

/** Opens a chat: from what is known if that is all there is, else from the server. */
export async function openChat(id: ChatId): Promise<void> {
  const { latest, isStale, around } = chatNow(id);
  // Anyone who was reading far back goes on there, unless something new came meanwhile.
  if (around && unreadIn(chatStore.getState(), id, me()) === 0) return;
  if (around) setChat(id, { around: undefined });
  if (latest === 'loading' || (latest === 'none' && !isStale)) return;
  await loadLatest(id);
}

/** Goes back from messages far back to the newest. */
export function returnToLatest(id: ChatId): Promise<void> {
  setChat(id, { around: undefined });
  return openChat(id);
}

export async function loadOlder(id: ChatId): Promise<void> {
  const requests = requestsOf(id);
  const chat = chatNow(id);
  if (chat.around) return loadOlderAround(id, chat.around);
  if (!requests || chat.latest !== 'none' || chat.older === 'loading' || chat.older === 'none') return;
  setChat(id, { older: 'loading' });
  try {
    // A page may hold only what is here already, if others joined above it unheard.
    for (let page = nextPage(chat), isBehind = true, last = ''; isBehind; page++) {
      const { length } = chatNow(id).timeline;
      const { messages } = await take(id, requests.page(page), olderLoaded);
      const isNew = chatNow(id).timeline.length > length;
      const oldest = String(messages.at(-1)?.id);
      // A server may promise more and give the same again.
      if (!isNew && oldest === last) setChat(id, { older: 'none' });
      isBehind = !isNew && chatNow(id).older === 'waiting';
      last = oldest;
    }
  } catch (error) {
    if (!isStale(error)) setChat(id, { older: 'failed' });
  }
}

const restOf = (hasMore: boolean | undefined): Rest => (hasMore ? 'waiting' : 'none');

/** Adds to the messages around one, or begins anew with them. */
const inAround = (
  chat: Chat,
  messages: readonly ServerChatMessage[] | undefined,
  rest: Partial<Around>,
): Chat => {
  const { timeline = [], older = 'none', newer = 'none' } = chat.around ?? {};
  return aroundLoaded(chat, {
    timeline: joined(timeline, rowsOf(messages, chat.members)),
    older,
    newer,
    ...rest,
  });
};

/** Shows the messages around one. Returns which to scroll to, or null when it cannot be had. */
export async function jumpTo(id: ChatId, messageId: Id): Promise<Id | null> {
  const requests = requestsOf(id);
  if (!requests) return null;
  try {
    const { target } = await take(id, requests.around(messageId), (chat, { messages, hasOlder, hasNewer }) =>
      inAround({ ...chat, around: undefined }, messages, {
        older: restOf(hasOlder),
        newer: restOf(hasNewer),
      }),
    );
    return target ?? messageId;
  } catch {
    return null;
  }
}

/** What a server gives again does not count as more, whatever it says. */
const isKnownIn = (timeline: Chat['timeline'], messages: readonly ServerChatMessage[] = []): boolean =>
  messages.every(({ id }) => timeline.some((row) => row.id === String(id)));

async function loadOlderAround(id: ChatId, { timeline, older, ...around }: Around): Promise<void> {
  const oldest = timeline.find((item) => numberOf(item.id));
  const requests = requestsOf(id);
  if (!requests || !oldest || older === 'loading' || older === 'none') return;
  setChat(id, { around: { ...around, timeline, older: 'loading' } });
  try {
    await take(id, requests.around(oldest.id), (chat, { messages, hasOlder }) =>
      chat.around
        ? inAround(chat, messages, { older: restOf(hasOlder && !isKnownIn(timeline, messages)) })
        : chat,
    );
  } catch {
    setChat(id, { around: { ...around, timeline, older: 'failed' } });
  }
}

/** Goes on from the messages around one towards the newest, which end this view. */
export async function loadNewer(id: ChatId): Promise<void> {
  const { around } = chatNow(id);
  const last = around?.timeline.findLast((item) => numberOf(item.id));
  const requests = requestsOf(id);
  if (!requests || !around || !last || around.newer === 'loading' || around.newer === 'none') return;
  setChat(id, { around: { ...around, newer: 'loading' } });
  try {
    await take(id, requests.after(last.id), (chat, { messages, hasMore }) =>
      chat.around
        ? inAround(chat, messages, { newer: restOf(hasMore && !isKnownIn(around.timeline, messages)) })
        : chat,
    );
  } catch {
    setChat(id, { around: { ...around, newer: 'failed' } });
  }
}

/** Loads what follows a message. Returns whether that was possible: the server may not know it, or have too much. */
async function follow(
  id: ChatId,
  after: number,
  requests: NonNullable<ReturnType<typeof requestsOf>>,
): Promise<boolean> {
  let last: Id | undefined = after;
  for (let request = 0; last && request < MOST_REQUESTS; request++) {
    try {
      const { messages, hasMore }: MessagesAfter = await take(id, requests.after(last), (chat, data) =>
        newerLoaded(chat, data.messages, me()),
      );
      if (!hasMore) return true;
      const next: Id | undefined = messages.at(-1)?.id;
      // It gives the same again.
      if (next === last) return false;
      last = next;
    } catch (error) {
      if ([400, 404, 422].includes(statusOf(error))) return false;
      throw error;
    }
  }
  return false;
}

/** Loads every message after one, or the newest. Of those after it none is marked as read, unless the employee sees it. */
export async function loadAfter(id: ChatId, after = 0): Promise<void> {
  if (id.threadOf) return loadThread(id);
  const requests = requestsOf(id);
  if (!requests) return;
  if (!(await follow(id, after, requests))) await loadPage(id, requests);
  // The view that shows the chat of a task tells of it.
  if (!id.taskId) noteSeen(id);
}

/** Shows what the server has of a message that is here. */
export async function reloadMessage(id: ChatId, messageId: string): Promise<void> {
  if (id.threadOf) return loadThread(id);
  const requests = requestsOf(id);
  if (!requests) return;
  const request: Promise<Pick<MessagesAfter, 'messages'>> = id.taskId
    ? requests.after(numberOf(messageId) - 1)
    : requests.around(messageId);
  await take(id, request, (chat, { messages }) => copiesLoaded(chat, messages));
}

async function bringUpToDate(id: ChatId): Promise<void> {
  const { latest, around, timeline } = chatNow(id);
  // What could not be loaded begins anew.
  if (latest === 'failed') return id.threadOf ? openThread(id) : loadLatest(id);
  const requests = requestsOf(id);
  if (!requests || latest !== 'none' || around) return;
  if (id.threadOf) return loadThread(id);
  const known = timeline.filter((item) => numberOf(item.id) && !isSystemMessage(item));
  const from = known.at(-LAST_SEEN - 1) ?? known[0];
  if (from) await loadAfter(id, numberOf(from.id));
  // The lines of a channel come with its newest page only. In the chat of a task that marks nothing as read.
  if (!from || id.taskId || (id.groupId && document.hasFocus())) return loadPage(id, requests);
  await loadPins(id);
  if (!id.groupId) setChat(id, { isStale: false });
}

/** Chats that are being brought up to date, and whether something may have been missed since that began. */
const refreshing = new Map<string, { isBehind: boolean; done: Promise<void> }>();

/**
 * Brings a chat on the screen up to date after a gap: what was written, and what was changed in its last messages. Those
 * before them follow when they are seen (`renew`). Nothing is marked as read by that, unless the employee sees it.
 */
export function refresh(id: ChatId): Promise<void> {
  const key = chatKey(id);
  const running = refreshing.get(key);
  if (running) {
    running.isBehind = true;
    return running.done;
  }
  const turn = { isBehind: false, done: Promise.resolve() };
  refreshing.set(key, turn);
  turn.done = bringUpToDate(id)
    .catch((error) => {
      if (!isStale(error)) console.warn('[useMessages] Resume resync failed (non-fatal):', error);
    })
    .then(() => {
      refreshing.delete(key);
      return turn.isBehind && isShown(id) ? refresh(id) : undefined;
    });
  return turn.done;
}

/** Chats of which earlier messages are being asked for again. */
const renewing = new Set<string>();

/** After a gap: asks again for those messages that are on the screen and may have changed. */
export async function renew(id: ChatId, seen: readonly string[]): Promise<void> {
  const key = chatKey(id);
  if (renewing.has(key) || !networkManager.isOnline) return;
  renewing.add(key);
  try {
    await refreshing.get(key)?.done;
    for (;;) {
      const old = seen.filter((one) => chatNow(id).outdated?.has(one));
      const middle = old[old.length >> 1];
      if (!middle) return;
      await reloadMessage(id, middle);
      // The server has no more of it: then there is nothing newer to show.
      if (chatNow(id).outdated?.has(middle)) return;
    }
  } catch (error) {
    if (!isStale(error)) console.warn('[useMessages] Messages could not be asked for again:', error);
  } finally {
    renewing.delete(key);
  }
}

/** Events may have been missed: what is on the screen is brought up to date, the others when they are opened. */
export function invalidate(isMeant: (key: string) => boolean = () => true): void {
  applyChange((state) => ({
    ...state,
    chats: state.chats.map((chat) => (isMeant(chat.key) ? outdate(chat, Date.now()) : chat)),
  }));
  for (const chat of shownChats()) if (isMeant(chatKey(chat))) void refresh(chat);
}
