/**
 * Sends what the employee has written, from every window, through one of them: whichever holds the lock. Messages of a
 * chat go one after another, so that they arrive in their order; chats go side by side.
 */

import { inThisWorkspace, StaleAnswer } from '../../../core/data/workspace';
import { networkManager } from '../../../core/network';
import { classifyApiError, extractValidationErrors, isNetworkError, sleep } from '../../../core/request';
import { toast } from '../../../core/toast';
import { chatNow } from '../answers';
import { loadAfter } from '../loading';
import { chatKey } from '../state/chats';
import { accepted, dropped, entryOf, moved, newestKnown, type OutboxEntry, split } from '../state/outbox';
import { rowIn } from '../state/pages';
import { applyChange, chatStore, until } from '../store';
import { loadThread } from '../threads';
import { partsOf } from './parts';
import { post } from './post';
import { storeDelivery } from './storage';

/** Failed requests until a queued message is left to the employee. */
export const MAX_RETRIES = 3;
const RETRY_DELAY = 2000;
/** So late the browser may say that the network is gone by which a request has failed. */
const NOTICED_WITHIN = 1000;
/** By then the server has done what it was asked, or never will. */
const SETTLED_AFTER = 5000;

interface Refusal {
  response?: { status?: number; data?: { errors?: unknown; message?: string } };
}

/** What the employee is told of a message that was not sent. */
export function reasonOf(error: unknown): string {
  const { data } = (error as Refusal).response ?? {};
  const invalid = Object.values(extractValidationErrors(data) ?? {}).flat();
  if (invalid.length > 0) return invalid.join('; ');
  if (!networkManager.isOnline || isNetworkError(error))
    return 'No internet connection. Please check your network.';
  const { code, userMessage } = classifyApiError(error);
  if (code === 'TIMEOUT') return 'Request timed out. Please check your connection and try again.';
  return data?.message || userMessage;
}

/** A refusal of the message itself, which would meet it again. */
const isFinal = (status = 0): boolean => status >= 400 && status < 500 && status !== 408 && status !== 429;

/** Leaves an entry to another try, or to the employee. Returns which. */
function failed(entry: OutboxEntry, error: unknown): 'again' | 'never' {
  const { id, tries, chat } = entry;
  const { status } = (error as Refusal).response ?? {};
  const parts = partsOf(entry, status);
  if (parts.length > 0) {
    applyChange(split(id, parts));
    return 'never';
  }
  const refused = isFinal(status);
  const wasSent = entry.isUncertain || entryOf(chatStore.getState(), id)?.state === 'sending';
  // What the end of the network has met goes out with its return, like what is written without one.
  const isCutOff = !networkManager.isOnline && !refused && !entry.isByAssistant;
  // The end of the session says nothing of the message: it has one try left in the next. A second one could end every session.
  const isForNext = status === 401 && !entry.isUncertain && !entry.isByAssistant;
  const given = {
    tries: isCutOff ? MAX_RETRIES : refused ? Number(isForNext) : tries - 1,
    isUncertain: wasSent && !refused,
    savedAt: Date.now(),
  };
  const isOver = refused || given.tries <= 0;
  const reason = reasonOf(error);
  applyChange(moved(id, isOver ? 'failed' : 'queued', { ...given, reason }));
  const tell = () => {
    if (entryOf(chatStore.getState(), id)?.state === 'failed')
      toast.error(chat.threadOf ? 'Failed to reply to thread' : 'Failed to send message', reason);
  };
  if (isOver && !entry.isByAssistant) {
    // Where only the answer was lost, the message itself arrives about now.
    if (status || !wasSent) tell();
    else setTimeout(tell, NOTICED_WITHIN);
  }
  return isOver ? 'never' : 'again';
}

const isLeft = (id: string): boolean => {
  const entry = entryOf(chatStore.getState(), id);
  return entry !== undefined && !entry.deliveredAs;
};

/** Looks for an entry among what is new in its chat. Where that cannot be had, nothing was refused of the message itself. */
const look = ({ chat }: OutboxEntry, after: number | undefined): Promise<unknown> =>
  loadAfter(chat, after).catch((cause: Refusal) => {
    throw isFinal(cause.response?.status) ? new Error('The chat of a message is refused', { cause }) : cause;
  });

/** The server has an entry and did not say as what. It comes by the events, or is among what is new in its chat. */
async function findCopy(entry: OutboxEntry, after: number | undefined): Promise<void> {
  const { id } = entry;
  for (const pause of [0, SETTLED_AFTER]) {
    await sleep(pause);
    if (isLeft(id)) await look(entry, after);
    if (!isLeft(id)) return applyChange(dropped(id));
  }
  throw new Error('The server has accepted a message that is not in its chat');
}

/** After a request without an answer: it may have been heard. Its message comes or is found then, and ends the entry. */
export async function lookFor(entry: OutboxEntry): Promise<void> {
  const { id, after, savedAt } = entry;
  await Promise.race([until(() => !isLeft(id)), sleep(Math.max(0, savedAt + SETTLED_AFTER - Date.now()))]);
  if (isLeft(id)) await look(entry, after);
}

/** When an entry has left the outbox, or failed and is not with the server either. Returns the last that was known of it. */
export async function settled(id: string): Promise<OutboxEntry> {
  let last = entryOf(chatStore.getState(), id) as OutboxEntry;
  await until((state) => {
    const now = entryOf(state, id);
    last = now ?? last;
    return !now || now.state === 'failed';
  });
  if (last.state === 'failed' && last.isUncertain) await lookFor(last);
  return last;
}

/** Sends an entry and takes over what the server made of it. */
async function send(entry: OutboxEntry): Promise<void> {
  const { id, chat, row } = entry;
  if (entry.isUncertain) await lookFor(entry);
  // What is there already may have the same words.
  const { latest } = chatNow(chat);
  if (chat.threadOf && latest !== 'none') await loadThread(chat);
  else if (latest === 'loading') {
    const opened = until(() => chatNow(chat).latest !== 'loading');
    await inThisWorkspace(Promise.race([opened, sleep(SETTLED_AFTER)]));
  }
  if (!entryOf(chatStore.getState(), id)) return;
  const after = entry.isUncertain ? entry.after : newestKnown(chatStore.getState(), chat);
  applyChange(moved(id, 'sending', { savedAt: Date.now(), after }));
  const data = await inThisWorkspace(post(entry));
  if (!data?.id) return findCopy(entry, after);
  // Some servers leave out the words that came with a file.
  const message = { ...data, message: data.message || row.message };
  storeDelivery({ entry, message });
  applyChange(accepted(id, chat, rowIn(chat, message)));
}

/** Chats of which a message is being sent. */
const busy = new Set<string>();

async function sendChat(key: string): Promise<void> {
  busy.add(key);
  for (;;) {
    const { outbox } = chatStore.getState();
    const entry = outbox.find(({ chat, state }) => state === 'queued' && chatKey(chat) === key);
    if (!entry || !networkManager.isOnline) break;
    try {
      await send(entry);
    } catch (error) {
      // It is of the workspace that was left, and may be this one again.
      if (error instanceof StaleAnswer) applyChange(moved(entry.id, 'queued', { isUncertain: true }));
      else if (failed(entry, error) === 'again') await sleep(RETRY_DELAY);
    }
  }
  busy.delete(key);
}

/** Queues what was being sent when its window or its session ended. It may have been heard. */
export function takeOver(): void {
  const isOnItsWay = ({ state, tries }: OutboxEntry) =>
    state === 'sending' || (state === 'failed' && tries > 0);
  for (const entry of chatStore.getState().outbox) {
    const { id, chat } = entry;
    if (isOnItsWay(entry) && !busy.has(chatKey(chat)))
      applyChange(moved(id, 'queued', { isUncertain: true, tries: MAX_RETRIES }));
  }
}

/** Sends everything that waits, if there is a network. */
export function sendAll(): void {
  const { outbox } = chatStore.getState();
  const waiting = outbox.filter(({ state }) => state === 'queued');
  if (!networkManager.isOnline) {
    for (const { id, state, isUncertain, isByAssistant, savedAt } of outbox)
      if (state === 'failed' && isUncertain && !isByAssistant && Date.now() - savedAt < NOTICED_WITHIN)
        applyChange(moved(id, 'queued', { tries: MAX_RETRIES }, 'queued'));
    for (const { id, row } of waiting)
      if (row.status !== 'queued') applyChange(moved(id, 'queued', {}, 'queued'));
    return;
  }
  for (const key of new Set(waiting.map(({ chat }) => chatKey(chat)))) if (!busy.has(key)) void sendChat(key);
}
