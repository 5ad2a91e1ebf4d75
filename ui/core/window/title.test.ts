/*
 * Checks how the title is put together from a count and a page name, first by itself and then as
 * the counts arrive by events.
 */
import { afterEach, expect, test } from 'vitest';
import { fire } from '../events';
import { followUnreadCounts, setPageName, windowTitle } from './title';

test.each([
  [105, 'Chat', '(99+) Rivive - Chat'],
  [99, 'Chat', '(99) Rivive - Chat'],
  [3, 'Rivive', '(3) Rivive - Rivive'],
  [0, 'Chat', 'Rivive - Chat'],
  [0, undefined, 'Rivive'],
])('%i unread on %s gives "%s"', (unread, page, title) => {
  expect(windowTitle(unread, page)).toBe(title);
});

// The counts live in the module and outlast a test; an event without `count` falls back to 0.
afterEach(() => {
  fire('chat:unread-count-update', {});
  fire('tasks:unread-count-update', {});
});

test('the title adds chats and tasks, and a count below zero is none', () => {
  followUnreadCounts();
  setPageName('Chat');
  fire('chat:unread-count-update', { count: 2 });
  fire('tasks:unread-count-update', { count: 1 });
  expect(document.title).toBe('(3) Rivive - Chat');
  // Held at 0, it takes nothing from the one task: 0 + 1, not -4 + 1.
  fire('chat:unread-count-update', { count: -4 });
  expect(document.title).toBe('(1) Rivive - Chat');
});
