/*
 * Checks the naming of paths: case is ignored, and `/popout-chat` falls back to `Rivive` because
 * `/chat` includes its slash.
 */
import { expect, test } from 'vitest';
import { getPageName } from './page-names';

test.each([
  ['/', 'Dashboard'],
  ['', 'Dashboard'],
  ['/Chat', 'Chat'],
  ['/projects/12/tasks', 'Tasks'],
  ['/select-company', 'Select Company'],
  ['/popout-chat', 'Rivive'],
  ['/settings', 'Rivive'],
])('%s is called %s', (path, name) => {
  expect(getPageName(path)).toBe(name);
});
