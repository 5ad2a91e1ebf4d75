/*
 * Pins down how a project's status is read, how its key is made and checked, and which colours
 * count as not chosen.
 */
import { expect, test } from 'vitest';
import type { Project } from '../data/records';
import { isProjectKey, projectColour, projectUiStatus, suggestProjectKey, toProjectKey } from './record';

test.each<[Pick<Project, 'status_key' | 'status'>, string]>([
  [{ status_key: 'archived', status: 'active' }, 'archived'],
  [{ status_key: 'in_progress', status: 'archived' }, 'inProgress'],
  [{ status_key: 'lost', status: 'on_hold' }, 'todo'],
  [{ status: 'completed' }, 'done'],
  [{ status: 'cancelled' }, 'canceled'],
  [{ status: 'active' }, 'inProgress'],
])('a project with %j is %s', (project, status) => expect(projectUiStatus(project)).toBe(status));

// "Über Team" has the initials "ÜT", of which toProjectKey keeps "T". "2024 roadmap" gives "2R",
// which begins with a digit, so nothing is suggested.
test.each([
  ['Mobile app redesign', 'MAR'],
  ['Website', 'WEB'],
  ['customer_portal-beta', 'CPB'],
  ['2024 roadmap', ''],
  ['X', 'X'],
  ['Über Team', 'T'],
  ['  one two three four five ', 'OTTF'],
  ['🚀 Launch', 'L'],
  [' - ', ''],
])('the key of “%s” is “%s”', (name, key) => expect(suggestProjectKey(name)).toBe(key));

test('a key has 2 to 10 letters and digits, and begins with a letter', () => {
  expect(toProjectKey('a-b c')).toBe('ABC');
  expect(toProjectKey('abcdefghijk')).toBe('ABCDEFGHIJ');
  expect(['', 'AB', 'A1', 'X', '1AB', 'ABCDEFGHIJK'].map(isProjectKey)).toEqual([
    true,
    true,
    true,
    false,
    false,
    false,
  ]);
});

test('a colour that nobody chose is shown as the house’s own', () => {
  const options = { default_icon_color: '#3b82f6' };
  // "#3B82F6" matches the server's default although the case differs; "#5e6ad2" is replaced
  // whatever the options say.
  expect([undefined, '#5e6ad2', '#3B82F6', '#EF4444'].map((color) => projectColour(color, options))).toEqual([
    '#12715B',
    '#12715B',
    '#12715B',
    '#EF4444',
  ]);
});
