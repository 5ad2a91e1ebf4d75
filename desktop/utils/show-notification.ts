import { join } from 'node:path';
import { Notification, type NotificationConstructorOptions } from 'electron';
import { resources } from './environment';

export const getApplicationIcon = (): string => join(resources(), 'public/assets/dedive-vaza.png');

/**
 * Keeps the latest notifications from being garbage-collected, which would drop their click handlers. They may wait in
 * the notification centre for hours.
 */
const held: Notification[] = [];
const MAX_HELD = 100;

interface Handlers {
  click?(): void;
  reply?(text: string): void;
  /** A button was pressed. */
  action?(): void;
}

/** Returns the function that closes the notification. */
export function showNotification(
  options: NotificationConstructorOptions,
  handlers: Handlers = {},
): () => void {
  const notification = new Notification(options);
  held.push(notification);
  if (held.length > MAX_HELD) held.shift();
  notification.on('click', () => handlers.click?.());
  notification.on('reply', ({ reply }) => handlers.reply?.(reply));
  notification.on('action', () => handlers.action?.());
  notification.show();
  return () => notification.close();
}
