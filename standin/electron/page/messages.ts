/** The messages between a page's preload script and the desktop process. */

import type { NoticeEvent, PageNotice } from './notification';

export type FromPage =
  | { kind: 'invoke'; id: number; channel: string; args: unknown[]; url: string }
  | { kind: 'send'; channel: string; args: unknown[]; url: string }
  | { kind: 'focus'; has: boolean }
  | { kind: 'notice'; notice: PageNotice };

export type ToPage =
  | { kind: 'event'; channel: string; args: unknown[] }
  | { kind: 'answer'; id: number; value: unknown }
  | { kind: 'failure'; id: number; message: string }
  | { kind: 'notice'; event: NoticeEvent };

/** What the scripts of a new document get from the desktop process. */
export interface PageSettings {
  /** Part of names that the page's scripts must not guess. */
  secret: string;
  /** Names of the preload world's global functions that send and receive messages. */
  outbox: string;
  inbox: string;
  process: {
    platform: string;
    argv: string[];
    versions: Record<string, string | undefined>;
  };
}
