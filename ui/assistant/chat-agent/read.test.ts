/*
 * Checks readConversationForAgent on a group thread whose answers are served from here: the
 * message that began the thread comes first, and at most the 19 latest replies follow. The cases
 * cover a thread without replies, a single short page and a thread of three pages, where the
 * reader has to begin at the end.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { serve } from '../../core/session/fixtures';
import { readConversationForAgent } from './read';

beforeEach(() => {
  localStorage.setItem('authToken', '1|first');
});
afterEach(() => {
  fire('workspace:changed');
  localStorage.clear();
  vi.unstubAllGlobals();
});

test.each([
  [0, [5]],
  [3, [5, 101, 102, 103]],
  [45, [5, ...Array.from({ length: 19 }, (_, index) => 127 + index)]],
])('of a thread with %i replies it reads the beginning and the latest', async (count, ids) => {
  const replies = Array.from({ length: count }, (_, index) => ({ id: 101 + index, message: 'Yes' }));
  const last_page = Math.max(1, Math.ceil(count / 20));
  // With 45 replies, pages 2 and 3 hold the ids 121 to 145, and the last 19 of them are 127 to
  // 145.
  const pages = Array.from({ length: last_page }, (_, index) => [
    `/chat/threads/8/replies?per_page=20&page=${index + 1}`,
    { data: { replies: { data: replies.slice(index * 20, index * 20 + 20), last_page } } },
  ]);
  serve({
    '/chat/messages/5/thread': { data: { thread: { id: 8, parent_message: { id: 5, message: 'Ready?' } } } },
    ...Object.fromEntries(pages),
  });
  const said = await readConversationForAgent(
    { kind: 'group', id: 2, threadParentId: 5 },
    new AbortController().signal,
  );
  expect(said.map(({ id }) => id)).toEqual(ids);
});
