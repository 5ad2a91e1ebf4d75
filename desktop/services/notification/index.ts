/*
 * Creates the one notification manager on the first call and returns the same instance from then
 * on.
 */
import { systemClock } from '../../utils/clock';
import { NotificationManager } from './NotificationManager';

let manager: NotificationManager | undefined;

export function getNotificationManager(): NotificationManager {
  manager ??= new NotificationManager(systemClock, new URL('./notification-worker.js', import.meta.url));
  return manager;
}
