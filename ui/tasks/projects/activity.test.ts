/*
 * Checks which lines projectTimeline makes of stored entries and the creation data, and whose name
 * and face they carry.
 */
import { expect, test } from 'vitest';
import { normalizeProject } from '../data/forms';
import { projectTimeline } from './activity';

/**
 * Two members share one name, so only the id can tell which face belongs to a line.
 */
const project = normalizeProject({
  project_id: 41,
  members: [
    { employee_id: 104, name: 'Hana Sakamoto', profile_image: 'people/other.svg' },
    { employee_id: 105, name: 'Hana Sakamoto', profile_image: 'people/hana.svg' },
  ],
  created_by: { id: 104, name: 'Hana Sakamoto' },
  created_at: '2026-03-12 08:00:00',
});
const lines = (...activity: Parameters<typeof projectTimeline>[1]) =>
  projectTimeline(project, activity).map(({ name, image, parts }) => [name, image, parts[0]]);

test('each change is a line with the face of who made it, down to the creation', () => {
  const hana = { type: 'employee', id: 105, name: 'Hana Sakamoto' };
  // Entry 2 gives two lines, split at "; ", and the blank second message of entry 3 gives none.
  expect(
    lines(
      { id: 3, actor: hana, messages: ['changed the key', ''] },
      { id: 2, actor: { type: 'system' }, message: 'moved 3 tasks; closed the project' },
      { id: 1, message: 'looked' },
    ),
  ).toEqual([
    ['Hana Sakamoto', 'people/hana.svg', { text: 'changed the key' }],
    ['Rivive', undefined, { text: 'moved 3 tasks' }],
    ['Rivive', undefined, { text: 'closed the project' }],
    ['Someone', undefined, { text: 'looked' }],
    ['Hana Sakamoto', 'people/other.svg', { text: 'created the project' }],
  ]);
  // An entry with the action "created" already tells of the creation, so no second line follows.
  expect(lines({ id: 1, action: 'created', actor: hana, message: 'created the project' })).toHaveLength(1);
});
