/*
 * Holds the set of windows that all importing modules share.
 */
import type { BrowserWindow } from './browser-window';

export const openWindows = new Set<BrowserWindow>();
