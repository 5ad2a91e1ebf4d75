import { join } from 'node:path';
import { Notification, type NotificationConstructorOptions } from 'electron';
import { resources } from './environment';
import { within } from './within';

export const getApplicationIcon = (): string => join(resources(), 'public/assets/dedive-vaza.png');

/**
 * Keeps the latest notifications from being garbage-collected, which would drop their click handlers. They may wait in
 * the notification centre for hours.
 */
const held: { notification: Notification; handlers: Handlers }[] = [];
const MAX_HELD = 100;

const PROBE_TIMEOUT_MS = 5000;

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
  held.push({ notification, handlers });
  // What somebody wrote into one that is not held any more would reach nobody.
  if (held.length > MAX_HELD) held.shift()?.notification.close();
  notification.on('click', () => handlers.click?.());
  notification.on('reply', ({ reply }) => handlers.reply?.(reply));
  notification.on('action', () => handlers.action?.());
  notification.on('failed', (_event, error) => console.error('Not shown:', options.title, error));
  notification.show();
  return () => notification.close();
}

/** Closes the messages: an answer to them would be lost without their session or window, and meant somebody else in the next. */
export function closeAnswerable(): void {
  for (const { notification, handlers } of held) if (handlers.reply) notification.close();
}

/**
 * Whether the system shows notifications of this application. macOS asks the employee before the first one, so the first
 * call belongs to a moment at which they look at the application: a missed question counts as a refusal.
 */
export async function mayNotify(): Promise<boolean> {
  if (process.platform !== 'darwin') return Notification.isSupported();
  // Without a text nothing is to be seen, but the system says whether it would have been.
  const probe = new Notification({ silent: true });
  const answer = new Promise<boolean>((resolve) => {
    probe.once('show', () => resolve(true));
    probe.once('failed', () => resolve(false));
  });
  probe.show();
  try {
    return await within(PROBE_TIMEOUT_MS, answer);
  } finally {
    probe.close();
  }
}
