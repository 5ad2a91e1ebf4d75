/*
 * Turns a message from a page into a native notification, and clicks, replies and button presses
 * back into events for a page. showMessage first waits for the avatar, at most five seconds, then
 * fits the options to the platform and passes them to showNotification with the callbacks. The ids
 * of the conversation travel together in one target object.
 */
import type { NativeImage, NotificationConstructorOptions } from 'electron';
import type { NativeNotificationOptions } from '../../bridge';
import { sendEvent } from '../pages/ipc';
import { bringForward, firstWindow } from '../pages/windows';
import { fetchImage } from '../services/fetch-image';
import { showNotification } from '../utils/show-notification';

const AVATAR_TIMEOUT_MS = 5000;

/** Shows a message or an announcement. Clicks and replies go to the page of the first window. */
export async function showMessage(options: NativeNotificationOptions): Promise<void> {
  const avatar = await fetchAvatar(options.icon);
  const { announcementId, conversationId, groupId, isGroup, messageId, threadId } = options;
  const target = { conversationId, groupId, isGroup, messageId, threadId };
  showNotification(toNotification(options, avatar), {
    click() {
      // The window is looked up at the click and not when the notification is shown, as it may
      // have been closed or replaced in between.
      const window = firstWindow();
      bringForward(window);
      // An announcement goes before a conversation: { announcementId: 3, groupId: 4 } sends only
      // announcement:clicked. Without an id, or with ids of 0, the window comes forward and no
      // event is sent.
      if (announcementId) sendEvent(window, 'announcement:clicked', { announcementId });
      else if (conversationId || groupId) sendEvent(window, 'notification:clicked', target);
    },
    reply(message) {
      const window = firstWindow();
      sendEvent(window, 'notification:reply', { ...target, message });
      bringForward(window);
    },
    action() {
      const window = firstWindow();
      bringForward(window);
      sendEvent(window, 'notification:show-reply', target);
    },
  });
}

/** On macOS the reply is typed in the notification; on Windows a button leads to the conversation. */
function toNotification(
  options: NativeNotificationOptions,
  avatar: NativeImage | undefined,
): NotificationConstructorOptions {
  const { announcementId, isAnnouncement, title, body, silent = false } = options;
  // The word in the title is enough to rule out a reply, even without an id or a flag. The match
  // is case-sensitive.
  const mayReply = !announcementId && !isAnnouncement && !title?.includes('Announcement');
  return {
    title: title || 'New Message',
    body: body || '',
    silent,
    ...(avatar && { icon: avatar }),
    ...(process.platform === 'darwin' && { hasReply: mayReply, replyPlaceholder: 'Type your reply...' }),
    ...(process.platform === 'win32' && mayReply && { actions: [{ type: 'button', text: 'Reply' }] }),
  };
}

/** The notification is shown without a picture that cannot be loaded. */
async function fetchAvatar(address: unknown): Promise<NativeImage | undefined> {
  // A missing icon or a data: address is passed over silently. An http: address gets past this
  // line, but is refused with a warning below.
  if (typeof address !== 'string' || !address.startsWith('http')) return undefined;
  try {
    if (!address.startsWith('https:')) throw new Error('Its address is not an https: address');
    const image = await fetchImage(address, AbortSignal.timeout(AVATAR_TIMEOUT_MS));
    // An image can be empty without any error having been thrown, so it needs a check of its own.
    return image.isEmpty() ? undefined : image;
  } catch (error) {
    console.warn('⚠️ [NOTIFICATION] The avatar is left out:', (error as Error).message);
    return undefined;
  }
}
