/** Runs in the page's own world before its first script, where the preload script has something to expose. */
import type { PageSettings } from './messages';
import { playNotifications } from './notification';
import { openWorldChannel } from './world-channel';

declare const settings: PageSettings;

if (window === top) {
  openWorldChannel(settings.secret, 'page');
  // Without a display, Chromium shows none and refuses every page.
  if (Notification.permission !== 'granted') playNotifications(settings.secret);
}
