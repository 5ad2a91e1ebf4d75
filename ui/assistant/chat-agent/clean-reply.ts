import { scrubInternalIds } from '../core/prompt';
import { normalizeQuotes } from '../core/words';

/** The model speaks of its reply although the reply is already the post. */
const ANNOUNCEMENTS = [
  "(?:here(?:'s| is| are)|this is|below is) (?:the|a|my|your) (?:\\w+ ){0,2}(?:text|draft|post|message|reply|wording|summary)(?:\\W*$|\\b.*:$)",
  "i(?:'ve| have)? (?:just )?(?:prepared|drafted|written) (?:a|the|this|your) (?:\\w+ ){0,2}(?:text|draft|post|message|reply|summary|answer)(?:\\W*$|\\b.*:$)",
  '(?:if you like, )?you can (?:now )?(?:post|publish|share|send|copy) (?:this|it|that|the text)\\b',
  '(?:shall i|should i|(?:do you )?want me to|would you like me to) (?:post|publish|share|send) (?:this|it|that)\\b',
  "(?:(?:it's|it is|this is|(?:the|my) (?:text|draft|post|message|reply) is) )?ready to (?:post|publish|share|send)\\b",
  "(?:i'?d |please |just )?(?:post|publish|send|push) (?:this|it) as[- ]is\\b",
  '(?:the )?(?:exact text|draft)\\b[^.!?]*:',
];
const ANNOUNCEMENT = new RegExp(`^\\W*(?:${ANNOUNCEMENTS.join('|')})`, 'i');
const ENTRY = /^\s*(?:[-–—•*+>|]|\d+[.)])\s?/;
/** So many lines at either end may speak of the reply. */
const EDGE = 2;

/** A sentence ends also with the colon before what it announces. */
function withoutAnnouncement(line: string): string {
  if (ENTRY.test(line)) return line;
  const sentences = line.split(/(?<=[.!?:])\s+/);
  const kept = sentences.filter((sentence) => !ANNOUNCEMENT.test(normalizeQuotes(sentence)));
  return kept.length === sentences.length ? line : kept.join(' ');
}

export function cleanReply(reply: string, task?: number, asked = ''): string {
  // Everybody in the chat of a task knows which one is meant.
  const ownTask = new RegExp(`[ \\t]*(?:\\b(?:for|of|on) )?\\btask[ \\t]*#?${task}\\b`, 'gi');
  const said = task ? reply.replace(ownTask, '') : reply;
  const lines = scrubInternalIds(said, asked).trim().split('\n');
  const isAtEdge = (index: number) => index < EDGE || index >= lines.length - EDGE;
  const kept = lines.map((line, index) => (isAtEdge(index) ? withoutAnnouncement(line) : line));
  // A reply that is nothing else is one.
  return kept.join('\n').trim() || lines.join('\n');
}
