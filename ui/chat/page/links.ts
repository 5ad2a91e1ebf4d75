/** What leads to a chat from elsewhere: a notice, the activity feed, a reply that was written into a notice. */
import type { Id, MessageTarget } from '../../../bridge';
import { onDesktopEvent } from '../../core/desktop';
import { listen } from '../../core/events';
import { buildDmConversationId } from '../../core/realtime';
import { getSessionEmployee } from '../../core/session';
import { isMidSentence } from '../../core/window/in-use';
import { isTypingIn, untilClear } from '../../core/window/layers';
import { navigate } from '../../core/window/navigation';
import { forgetTyped, giveTyped, typeAhead } from '../../core/window/typed-ahead';
import { turnTo } from '../../core/window/written';
import { loadContacts } from '../data/contacts';
import { openOutbox, sendToChat } from '../data/outbox';
import type { ChatId } from '../data/state/chats';
import { partnerIn } from '../data/state/contacts';
import { chatStore, me } from '../data/store';
import { entryOf, isSameChat, listsIn } from './selection';
import { focusComposer } from './use-composer-focus';
import { headFor, openChat, openThread, untilShown, viewNow } from './view';

interface Target extends Pick<MessageTarget, 'groupId' | 'conversationId' | 'messageId' | 'threadId'> {
  /** A colleague. */
  receiverId?: Id;
}

/** A channel stands before a colleague. */
function chatOfTarget({ groupId, receiverId, conversationId }: Target): ChatId | undefined {
  if (Number(groupId)) return { groupId: Number(groupId) };
  const partner = Number(receiverId ?? partnerIn(String(conversationId), me()) ?? conversationId);
  return partner ? { conversationId: buildDmConversationId(me(), partner) } : undefined;
}

const isListed = (chat: ChatId): boolean => Boolean(entryOf(chat, listsIn(chatStore.getState()), me()));

/** Whether the lists can tell which chats there are. */
const areLoaded = (): boolean => chatStore.getState().contacts === 'none';

/** Opens a chat that the employee has, and returns whether they are there. A channel may be newer than the lists. */
async function openKnown(chat: ChatId, threadId?: Id): Promise<boolean> {
  // With its thread at once: the field of the chat would take the first letters that are typed for the thread.
  const show = () => {
    openChat(chat);
    if (threadId) openThread({ id: String(threadId) });
  };
  const before = viewNow().open;
  // Anyone who has chosen a chat may write in it at once.
  const isOpened = isListed(chat) || !areLoaded();
  if (isOpened) show();
  if (!areLoaded() || !isOpened) await loadContacts().catch(() => {});
  const isKnown = isListed(chat) || !areLoaded();
  if (!isKnown) console.warn('[Chat] There is no such chat:', chat);
  if (isKnown && !isOpened) show();
  else if (!isKnown && isSameChat(viewNow().open, chat)) openChat(before);
  return isKnown && isSameChat(viewNow().open, chat);
}

/** Opens a chat, at a message or a thread where one is named, and returns whether the employee is there. */
export async function navigateToChatTarget(target: Target): Promise<boolean> {
  const chat = chatOfTarget(target);
  if (!chat || !(await openKnown(chat, target.threadId))) return false;
  if (target.messageId) headFor({ id: String(target.messageId), isQuiet: true });
  return true;
}

/**
 * Sends what was written into a notice, whichever screen is open. Its chat, or its thread, is open next, unless the employee is
 * in the middle of a text: its next words would go to somebody else.
 */
async function reply(target: Target, text: string): Promise<void> {
  const chat = chatOfTarget(target);
  const { id, name, profile_image } = getSessionEmployee() ?? {};
  if (!chat || !id) return;
  const threadOf = target.threadId && target.messageId ? String(target.messageId) : undefined;
  // The notice shows no formatting, so its signs are text. Without the code that says so they are sent all the same.
  const written = await import('../messages/rich-input/lines').then(
    ({ writePlainText }) => writePlainText(text),
    () => text,
  );
  openOutbox();
  sendToChat({ ...chat, threadOf }, { id, name, avatar: profile_image ?? undefined }, written);
  if (isMidSentence()) return;
  openChat(chat);
  if (threadOf) openThread({ id: threadOf });
}

async function follow(target: Target): Promise<void> {
  delete window.__pendingChatDeepLink;
  // What was meant for one chat is never written in another.
  if (!(await navigateToChatTarget(target))) return forgetTyped();
  const { open } = viewNow();
  const enter = (): boolean => {
    // An edit keeps the focus while buttons are pressed, such as the bell that has led here.
    if (!isTypingIn(document.activeElement) || document.activeElement?.matches('[data-chat-input]'))
      focusComposer(target.threadId ? '[aria-label=Thread]' : undefined);
    turnTo(document.activeElement);
    return isTypingIn(document.activeElement);
  };
  await untilShown();
  // Once it is drawn. What lay open already does not take the focus by itself.
  setTimeout(async () => {
    // Whatever still lies over it, as a call that rings, keeps the focus until it closes.
    if (!enter()) {
      await untilClear();
      if (viewNow().open !== open) return;
      enter();
    }
    giveTyped();
  });
}

/** Opens a chat to write in it. */
function write(target: Target): void {
  typeAhead();
  navigate('/chat');
  void follow(target);
}

let isFollowing = false;

/** To be called by everything that shows chats or should lead to them. They are led to from then on. */
export function followChatLinks(): void {
  if (isFollowing) return;
  isFollowing = true;
  listen('chat:deep-link', (target) => void follow(target));
  listen('notification-click', (target) => void follow(target));
  onDesktopEvent('notification:reply', (_, { message, ...target }) => void reply(target, message));
  onDesktopEvent('notification:show-reply', (_, target) => write(target));
  if (window.__pendingChatDeepLink) void follow(window.__pendingChatDeepLink);
}
