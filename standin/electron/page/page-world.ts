/** Runs in the page's main world before its first script, if there is a preload script. */
import type { PageSettings } from './messages';
import { playNotifications } from './notification';
import { openWorldChannel } from './world-channel';

declare const settings: PageSettings;

if (window === top) {
  openWorldChannel(settings.secret, 'page');
  // Without a display, Chromium denies notifications to every page.
  if (Notification.permission !== 'granted') playNotifications(settings.secret);
}
