/*
 * Checks the rules of a draft without rendering a form: where the task goes first, what keeps it
 * from being created and which fields are sent. Each case varies one small fixture, and storage is
 * emptied after each test because the last project and the timezone are set outside the draft.
 */
import { afterEach, expect, test } from 'vitest';
import { TIMEZONE_STORAGE_KEY } from '../../core/time';
import { keepLastProject } from '../data/last-project';
import { draftFields, draftProblem, firstProject, type TaskDraft } from './draft';

afterEach(() => localStorage.clear());

const open = { project_id: 41 };
const other = { project_id: 42 };
/**
 * Only an explicit false closes a project; the two above leave the field out and count as open.
 */
const closed = { project_id: 43, can_create_tasks: false };

// The last column is the project kept before, where null is a personal task. In the fifth case
// that is 43, which is closed, so 41 remains.
test.each<[string, Parameters<typeof firstProject>, number | null | undefined, (number | null)?]>([
  ['the project that is wanted', [[open, other], 42], 42, 41],
  ['none where a personal task is wanted', [[open], null], null, 41],
  ['the last project instead of a closed one', [[open, other, closed], 43], 41, 41],
  ['none after a personal task', [[open, other]], null, null],
  ['the only one that is open', [[open, closed]], 41, 43],
  ['none where no project is open', [[closed]], null],
  ['nowhere until it is chosen', [[open, other]], undefined],
])('a new task goes to %s', (_, [projects, wanted], expected, last) => {
  if (last !== undefined) keepLastProject(last);
  expect(firstProject(projects, wanted)).toBe(expected);
});

const draft: TaskDraft = {
  title: ' Oil the hinge ',
  description: '',
  status: 'todo',
  priority: undefined,
  assignees: [],
  project: 41,
  labels: [],
  dates: { start: '', due: '' },
};

// The first case lacks two things and names the title, which is checked first. Each emoji has a
// length of 2 but counts once, and \r\n counts once too: 9999 + 1 is just allowed.
test.each<[Partial<TaskDraft>, string | undefined]>([
  [{ title: '  ', project: undefined }, 'Give the task a title.'],
  [{ project: undefined }, 'Choose a project, or No project for a personal task.'],
  [{ description: '🌊'.repeat(10_001) }, 'Description must be 10000 characters or fewer.'],
  [{ description: `${'🌊'.repeat(9999)}\r\n`, project: null }, undefined],
])('%#: a draft says what it lacks', (lacking, problem) =>
  expect(draftProblem({ ...draft, ...lacking })).toBe(problem),
);

test('of a draft only what was chosen is sent, with its times on the clocks of the shift', () => {
  expect(draftFields(draft)).toEqual({ title: 'Oil the hinge', project_id: 41 });
  // 21:30 in Kolkata is 16:00 UTC, and 17:00 in Oslo in winter time.
  localStorage.setItem(TIMEZONE_STORAGE_KEY, '"Asia/Kolkata"');
  const full: TaskDraft = {
    ...draft,
    description: ' Both sides ',
    priority: 'high',
    assignees: [7, 3].map((id) => ({ id, name: '', image: '' })),
    labels: [22],
    dates: { start: '', due: '2026-03-12T21:30' },
  };
  const personal = {
    title: 'Oil the hinge',
    description: 'Both sides',
    task_priority: 'high',
    label_ids: [22],
    end_time: '2026-03-12 17:00:00',
  };
  expect(draftFields(full, 'Europe/Oslo')).toEqual({ ...personal, project_id: 41, member_ids: [7, 3] });
  // Without a project member_ids is left out too, though the draft still holds 7 and 3.
  expect(draftFields({ ...full, project: null }, 'Europe/Oslo')).toEqual(personal);
});
