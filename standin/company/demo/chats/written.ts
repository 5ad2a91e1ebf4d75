/** How the conversations are written down. */
export interface Written {
  /** Employee id; the assistant has one below zero. */
  by: number;
  /** `10:57`, or `-3 15:15` three days before, on a clock that shows 11:24 when the server starts. */
  at: string;
  text?: string;
  /** Names of files. */
  files?: string[];
  reactions?: [emoji: string, by: number[], custom?: string][];
  replies?: Written[];
  /** Those who pinned it. */
  pinned?: number[];
  edited?: true;
  deleted?: true;
  /** What it passes on; the text is that of the original. */
  forwards?: { by: number; group?: number; caption?: string };
}

export interface Conversation {
  /** A channel, or two colleagues. */
  with: number | [number, number];
  /** How many of the last messages Ines has yet to read; everyone else has read everything. */
  unread?: number;
  messages: Written[];
  lines?: Line[];
}

/** What happened to a channel. */
export interface Line {
  by: number;
  at: string;
  type: string;
  text: string;
  target?: number;
}

const NOW = 11 * 60 + 24;

/** How many minutes before the start. */
export function minutesAgo(at: string): number {
  const [, days = 0, hours, minutes] = /^(?:-(\d+) )?(\d\d):(\d\d)$/.exec(at) ?? [];
  if (!hours) throw new Error(`This is no time of a message: ${at}`);
  return Number(days) * 24 * 60 + NOW - Number(hours) * 60 - Number(minutes);
}
