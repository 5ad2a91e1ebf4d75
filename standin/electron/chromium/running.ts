/*
 * Keeps the current browser in a module variable, which `startBrowser` must fill before
 * `getBrowser` is called, or that throws.
 */
import { Browser, type BrowserEvents } from './browser';

let running: Browser | undefined;

export function startBrowser(profile: string, events: BrowserEvents): void {
  running = new Browser(profile, events);
}

export function getBrowser(): Browser {
  if (!running) throw new Error('Windows can be opened only when the application is ready');
  return running;
}
