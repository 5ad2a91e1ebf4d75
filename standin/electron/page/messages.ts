/** What a page's preload script and the desktop process say to each other. */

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

/** What the desktop process tells the scripts of a new document. */
export interface PageSettings {
  /** Part of a name that no script of the page can guess. */
  secret: string;
  /** The global functions of the preload world through which messages leave and arrive. */
  outbox: string;
  inbox: string;
  process: {
    platform: string;
    argv: string[];
    versions: Record<string, string | undefined>;
  };
}
