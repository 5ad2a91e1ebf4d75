import { join } from 'node:path';
import { Notification, type NotificationConstructorOptions } from 'electron';
import { resources } from './environment';

export const getApplicationIcon = (): string => join(resources(), 'public/assets/dedive-vaza.png');

/**
 * The latest notifications. The system forgets what a click was to do once nobody holds its notification, and does not
 * always tell when one has gone: it may wait in the notification centre for hours.
 */
const held: Notification[] = [];
const MOST_HELD = 100;

interface Answers {
  click?(): void;
  reply?(text: string): void;
  /** One of its buttons was pressed. */
  action?(): void;
}

export function showNotification(options: NotificationConstructorOptions, answers: Answers = {}): void {
  const notification = new Notification(options);
  held.push(notification);
  if (held.length > MOST_HELD) held.shift();
  notification.on('click', () => answers.click?.());
  notification.on('reply', ({ reply }) => answers.reply?.(reply));
  notification.on('action', () => answers.action?.());
  notification.show();
}
