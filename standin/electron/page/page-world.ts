/** Runs in the page's own world before its first script, where the preload script has something to expose. */
import type { PageSettings } from './messages';
import { openWorldChannel } from './world-channel';

declare const settings: PageSettings;

if (window === top) openWorldChannel(settings.secret, 'page');
