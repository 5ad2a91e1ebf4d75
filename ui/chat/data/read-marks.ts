/** Tells the server what the employee has read. */
import { networkManager } from '../../core/network';
import { RequestError } from '../../core/request';
import { isLookedAt } from '../../core/window/looking';
import { chatNow } from './answers';
import { chatFocusState, isShown } from './focus';
import { messageRequests } from './requests/messages';
import { readMarkRequests } from './requests/read-marks';
import { type ChatId, chatKey } from './state/chats';
import { partnerIn } from './state/contacts';
import { marked } from './state/messages';
import { applyChange, me } from './store';

/** More messages than that are marked together, by loading the newest page of their chat. */
const MOST_MARKS = 10;

const { markSingleMessageAsRead, markGroupAsRead } = readMarkRequests;

/** A message that the server does not know any more, or has for read, needs no mark. */
const markOne = (id: string): Promise<unknown> =>
  markSingleMessageAsRead(Number(id)).catch((error) => {
    const isRefused = error instanceof RequestError && error.status >= 400 && error.status < 500;
    if (!isRefused || error.status === 429) throw error;
  });

function mark({ groupId, conversationId = '' }: ChatId, unseen: readonly string[]): Promise<unknown> {
  if (groupId && unseen.length > 1) return markGroupAsRead(groupId);
  const partner = partnerIn(conversationId, me());
  // There is no mark for one whole conversation of two: the one that there is stands for all of them.
  if (partner && unseen.length > MOST_MARKS) return messageRequests.getMessages(partner);
  return Promise.all(unseen.map(markOne));
}

/** Chats of which the server is being told. */
const busy = new Set<string>();

/**
 * The employee has seen a chat to its end. What the server has for read by loading the chat needs no word; a mark that
 * fails is made up for by the next one.
 */
export async function tellRead(chat: ChatId): Promise<void> {
  const key = chatKey(chat);
  const { unseen = [] } = chatNow(chat);
  if (unseen.length === 0 || busy.has(key) || !networkManager.isOnline) return;
  busy.add(key);
  try {
    await mark(chat, unseen);
    applyChange(marked(chat, unseen));
  } catch {
    return;
  } finally {
    busy.delete(key);
  }
  if (chatNow(chat).unseen?.length) await tellRead(chat);
}

/** Something has come to a chat on the screen: anyone who is at its end has read it. */
export function noteSeen(chat: ChatId): void {
  if (isShown(chat) && isLookedAt() && chatFocusState.isChatAtBottom()) void tellRead(chat);
}
