import { scrubInternalIds } from '../core/prompt';
import { words } from '../core/words';

/** The model announces its reply although the reply is already the post. */
const ANNOUNCEMENT = words(
  "draft|prepared|you can (?:post|publish|share|send)|publish|post (?:this|it)|as-is|shall i (?:post|send)|want me to (?:post|send|publish)|ready to (?:post|send)|exact text|i'?d (?:post|push|send)|here'?s the text",
);
const LONGEST_ANNOUNCEMENT = 220;

export function cleanReply(reply: string, task?: number): string {
  const lines = scrubInternalIds(reply).trim().split('\n');
  const kept = lines.filter((line, index) => {
    const isAtEdge = index < 2 || index >= lines.length - 2;
    return !(isAtEdge && line.length < LONGEST_ANNOUNCEMENT && ANNOUNCEMENT.test(line));
  });
  // A reply that is nothing else is one: "Hana prepared the release notes."
  const text = kept.join('\n').trim() || lines.join('\n');
  if (!task) return text;
  // Everybody in the chat of a task knows which one is meant.
  const ownTask = new RegExp(`\\s*(?:\\b(?:for|of|on) )?\\btask[ \\t]*#?${task}\\b`, 'gi');
  return text
    .replace(ownTask, '')
    .replace(/(\S)[ \t]{2,}/g, '$1 ')
    .trim();
}
