import type { NativeImage, NotificationConstructorOptions } from 'electron';
import type { NativeNotificationOptions } from '../../bridge';
import { tell } from '../pages/door';
import { bringForward, firstWindow } from '../pages/windows';
import { fetchImage } from '../services/fetch-image';
import { showNotification } from '../utils/show-notification';

const AVATAR_PATIENCE_MS = 5000;

/** Tells of a message or an announcement. What the employee does with it reaches the page of the first window. */
export async function showMessage(options: NativeNotificationOptions): Promise<void> {
  const avatar = await fetchAvatar(options.icon);
  const { announcementId, conversationId, groupId, isGroup, messageId, threadId } = options;
  const chat = { conversationId, groupId, isGroup };
  showNotification(toNotification(options, avatar), {
    click() {
      const window = firstWindow();
      bringForward(window);
      if (announcementId) tell(window, 'announcement:clicked', { announcementId });
      else if (conversationId || groupId)
        tell(window, 'notification:clicked', { ...chat, messageId, threadId });
    },
    reply(message) {
      const window = firstWindow();
      tell(window, 'notification:reply', { ...chat, message });
      bringForward(window);
    },
    action() {
      const window = firstWindow();
      bringForward(window);
      tell(window, 'notification:show-reply', chat);
    },
  });
}

/** macOS takes the reply in the notification itself, Windows gets a button that leads to the conversation. */
export function toNotification(
  options: NativeNotificationOptions,
  avatar: NativeImage | undefined,
): NotificationConstructorOptions {
  const { announcementId, isAnnouncement, title, body, silent = false } = options;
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

/** A message is not kept back for a picture that cannot be had. */
async function fetchAvatar(address: unknown): Promise<NativeImage | undefined> {
  if (typeof address !== 'string' || !address.startsWith('http')) return undefined;
  try {
    if (!address.startsWith('https:')) throw new Error('Its address is not an https: address');
    const image = await fetchImage(address, AbortSignal.timeout(AVATAR_PATIENCE_MS));
    return image.isEmpty() ? undefined : image;
  } catch (error) {
    console.warn('⚠️ [NOTIFICATION] The avatar is left out:', (error as Error).message);
    return undefined;
  }
}
