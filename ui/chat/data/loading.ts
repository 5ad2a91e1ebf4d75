/** Brings the messages of chats from the server into this window's state. */
import type { Id } from '../../../bridge';
import { StaleAnswer } from '../../core/data/workspace';
import { sleep } from '../../core/request';
import { chatNow, setChat, take } from './answers';
import { isShown, noteSeen, shownChats } from './focus';
import { loadPins } from './pins';
import type { ServerChatMessage } from './records/server';
import { channelRequests } from './requests/channels';
import {
  type MessagesAfter,
  type MessagesAround,
  type MessagesPage,
  messageRequests,
} from './requests/messages';
import { taskChatReader } from './requests/task-chats';
import { membersLoaded } from './state/channels';
import { type Around, type Chat, type ChatId, chatKey, type Rest } from './state/chats';
import { partnerIn, unreadIn } from './state/contacts';
import { aroundLoaded, latestLoaded, newerLoaded, nextPage, olderLoaded, rowsOf } from './state/pages';
import { isByOther, joined, newestOf, numberOf } from './state/timeline';
import { applyChange, chatStore, me } from './store';
import { loadThread, openThread } from './threads';

const BUSY_PAUSE = 5000;
const CATCH_UP = 100;

/** The requests of a chat. A conversation is asked for by the partner. */
function requestsOf({ groupId, conversationId = '', taskId }: ChatId) {
  if (taskId) return taskChatReader(taskId);
  const partner = partnerIn(conversationId, me());
  if (!groupId && !partner) return null;
  const who = groupId || (partner as number);
  const { getGroupMessages, getMessages, getGroupMessagesAroundId, getMessagesAroundId } = messageRequests;
  const { getGroupMessagesAfterId, getMessagesAfterId } = messageRequests;
  return {
    page: (page: number) => (groupId ? getGroupMessages : getMessages)(who, page),
    around: (message: Id) => (groupId ? getGroupMessagesAroundId : getMessagesAroundId)(who, message),
    after: (message: Id, limit?: number) =>
      (groupId ? getGroupMessagesAfterId : getMessagesAfterId)(who, message, limit),
  };
}

const isBusy = (error: unknown): boolean =>
  (error as { response?: { status?: number } }).response?.status === 429;

const isStale = (error: unknown): boolean => error instanceof StaleAnswer;

const loadMembers = (id: ChatId, groupId: number) =>
  take(id, channelRequests.getGroupMembers(groupId), (chat, { members }) => membersLoaded(chat, members));

async function loadPage(id: ChatId, requests: NonNullable<ReturnType<typeof requestsOf>>): Promise<void> {
  const { members } = chatNow(id);
  await take<MessagesPage>(id, requests.page(1), (chat, page) =>
    latestLoaded(chat, page, id, me(), Date.now()),
  );
  // The page left some out.
  if (id.groupId && members && chatNow(id).members === members) loadMembers(id, id.groupId).catch(() => {});
}

/** Loads the newest messages. While the server is busy it is asked again, for as long as the chat is on the screen. */
export async function loadLatest(id: ChatId): Promise<void> {
  const requests = requestsOf(id);
  if (!requests) return setChat(id, { latest: 'none', older: 'none' });
  setChat(id, { latest: 'loading', around: undefined });
  for (;;) {
    try {
      await loadPage(id, requests);
      // Something may have been missed since the request was made.
      if (chatNow(id).isStale && isShown(id)) await refresh(id);
      return;
    } catch (error) {
      if (isStale(error)) return;
      if (!isBusy(error)) return setChat(id, { latest: 'failed' });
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
    for (let page = nextPage(chat), isBehind = true; isBehind; page++) {
      const { length } = chatNow(id).timeline;
      await take<MessagesPage>(id, requests.page(page), olderLoaded);
      const now = chatNow(id);
      isBehind = now.timeline.length === length && now.older === 'waiting';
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
    const { target_message_id } = await take<MessagesAround>(
      id,
      requests.around(messageId),
      (chat, { messages, has_older, has_newer }) =>
        inAround({ ...chat, around: undefined }, messages, {
          older: restOf(has_older),
          newer: restOf(has_newer),
        }),
    );
    return target_message_id ?? messageId;
  } catch {
    return null;
  }
}

async function loadOlderAround(id: ChatId, { timeline, older, ...around }: Around): Promise<void> {
  const oldest = timeline.find((item) => numberOf(item.id));
  const requests = requestsOf(id);
  if (!requests || !oldest || older === 'loading' || older === 'none') return;
  setChat(id, { around: { ...around, timeline, older: 'loading' } });
  try {
    await take<MessagesAround>(id, requests.around(oldest.id), (chat, { messages, has_older }) =>
      chat.around ? inAround(chat, messages, { older: restOf(has_older) }) : chat,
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
    await take<MessagesAfter>(id, requests.after(last.id), (chat, { messages, has_more }) =>
      chat.around ? inAround(chat, messages, { newer: restOf(has_more) }) : chat,
    );
  } catch {
    setChat(id, { around: { ...around, newer: 'failed' } });
  }
}

/** Loads every message after one, or so many. Nothing is marked as read by that, unless the employee sees it. */
export async function loadAfter(id: ChatId, after: number, count = Number.POSITIVE_INFINITY): Promise<void> {
  if (id.threadOf) return loadThread(id);
  const requests = requestsOf(id);
  const known = newestOf(chatNow(id).timeline);
  let last = after;
  for (let left = count; requests && left > 0; ) {
    const limit = Math.min(left, CATCH_UP);
    const { messages = [], has_more } = await take<MessagesAfter>(
      id,
      requests.after(last, limit),
      (chat, data) => newerLoaded(chat, data.messages),
    );
    last = Math.max(last, ...messages.map((message) => message.id ?? 0));
    left = has_more && messages.length ? left - messages.length : 0;
  }
  const news = chatNow(id).timeline.findLast(isByOther(me()));
  // The view that shows the chat of a task tells of it.
  if (news && numberOf(news.id) > known && isShown(id) && !id.taskId) noteSeen(news);
}

/** Chats that are being brought up to date, and whether something may have been missed since that began. */
const refreshing = new Map<string, boolean>();

/**
 * Brings a chat on the screen up to date after a gap: what was written, and what was changed in the messages that are
 * here. It is not marked as read by that, unless the employee sees it.
 */
export async function refresh(id: ChatId): Promise<void> {
  const { latest, around, timeline } = chatNow(id);
  const requests = requestsOf(id);
  const oldest = timeline.find((item) => numberOf(item.id));
  const key = chatKey(id);
  // What could not be loaded begins anew.
  if (latest === 'failed') return id.threadOf ? openThread(id) : loadLatest(id);
  if (!requests || latest !== 'none' || around) return;
  if (refreshing.has(key)) {
    refreshing.set(key, true);
    return;
  }
  refreshing.set(key, false);
  try {
    if (id.threadOf) return await loadThread(id);
    if (oldest) await loadAfter(id, numberOf(oldest.id) - 1);
    // The lines of a channel come with its newest page only. In the chat of a task that marks nothing as read.
    if (!oldest || id.taskId || (id.groupId && document.hasFocus())) await loadPage(id, requests);
    else {
      await loadPins(id);
      if (!id.groupId) setChat(id, { isStale: false });
    }
  } catch (error) {
    if (!isStale(error)) console.warn('[useMessages] Resume resync failed (non-fatal):', error);
  } finally {
    const isBehind = refreshing.get(key);
    refreshing.delete(key);
    if (isBehind && isShown(id)) await refresh(id);
  }
}

/** Events may have been missed: what is on the screen is brought up to date, the others when they are opened. */
export function invalidate(isMeant: (key: string) => boolean = () => true): void {
  applyChange((state) => ({
    ...state,
    chats: state.chats.map((chat) => (isMeant(chat.key) ? { ...chat, isStale: true } : chat)),
  }));
  for (const chat of shownChats()) if (isMeant(chatKey(chat))) void refresh(chat);
}
