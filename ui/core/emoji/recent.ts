import { fire } from '../events';
import { local } from '../storage/local';
import { findCustomEmoji } from './custom';

declare module '../events' {
  interface WindowEvents {
    'emoji-recent-updated': { recent: string[] };
  }
}

const STORAGE_KEY = 'emoji_picker_recent';
const MOST = 10;

/** An emoji, or a custom one as `:name:`. */
function isValid(entry: unknown): entry is string {
  if (typeof entry !== 'string' || !entry) return false;
  if (!/^:[\w:-]+:$/.test(entry)) return true;
  const [, name] = /^:([\w-]+):$/.exec(entry) ?? [];
  return name !== undefined && findCustomEmoji(name) !== undefined;
}

/** What the employee reacted with lately, the latest first. */
export function readRecentEmoji(): string[] {
  const stored = local.getJson<unknown>(STORAGE_KEY);
  return Array.isArray(stored) ? stored.filter(isValid) : [];
}

/** Remembers an emoji, or the custom one of this name. */
export function pushRecentEmoji(emoji: string, name?: string | null): void {
  const custom = name ? findCustomEmoji(name) : undefined;
  const entry = custom ? `:${custom.name}:` : emoji;
  if (!isValid(entry)) return;
  const recent = [entry, ...readRecentEmoji().filter((other) => other !== entry)].slice(0, MOST);
  if (local.setJson(STORAGE_KEY, recent)) fire('emoji-recent-updated', { recent });
}
