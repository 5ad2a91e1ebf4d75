/*
 * Checks the functions that judge a new project, build its request and keep its lead among the
 * members. The cases start from one shared draft and override only the fields they are about.
 */
import { expect, test } from 'vitest';
import { EMPTY_PROJECT, type ProjectDraft, projectFields, projectProblem, withLead } from './draft';

const person = (id: number) => ({ id, name: `Person ${id}`, image: '' });
const draft: ProjectDraft = { ...EMPTY_PROJECT, name: ' Mobile app ' };

// A blank name is reported before the bad key "1". The name "X" suggests the key "X", which is too
// short, while a written "" is accepted as no key. In the last case the due time is earlier than
// the start, but on the same day, and only days are compared.
test.each<[Partial<ProjectDraft>, string | undefined]>([
  [{ name: ' ', key: '1' }, 'Give the project a name.'],
  [{ name: 'X' }, 'The key must be 2–10 letters or numbers and start with a letter.'],
  [{ name: 'X', key: '' }, undefined],
  [
    { dates: { start: '2026-03-12T00:00', due: '2026-03-11T23:00' } },
    "The target date can't be before the start date.",
  ],
  [{ dates: { start: '2026-03-12T18:00', due: '2026-03-12T09:00' } }, undefined],
])('%#: a project says what it lacks', (lacking, problem) =>
  expect(projectProblem({ ...draft, ...lacking })).toBe(problem),
);

test('of a project only what was chosen is sent, and always its looks', () => {
  const plain = { project_name: 'Mobile app', status: 'in_progress', icon_color: '#12715B', key: 'MA' };
  expect(projectFields(draft)).toEqual({ ...plain, icon: 'solar:box-bold-duotone' });
  // The chosen icon wins over default_icon, the empty key and start date are left out, and the
  // member ids keep their order.
  expect(
    projectFields(
      {
        ...draft,
        key: '',
        summary: ' Small ',
        icon: { name: 'solar:bell', color: '#5E6AD2' },
        lead: person(7),
        members: [person(9), person(7)],
        dates: { start: '', due: '2026-03-12T00:00' },
      },
      { default_icon: 'solar:key' },
    ),
  ).toEqual({
    project_name: 'Mobile app',
    status: 'in_progress',
    summary: 'Small',
    icon: 'solar:bell',
    icon_color: '#5E6AD2',
    lead_id: 7,
    member_ids: [9, 7],
    end_date: '2026-03-12',
  });
});

test('who leads a project with members is one of them', () => {
  expect(withLead(draft, person(7)).members).toEqual([]);
  const full = { ...draft, members: [person(8), person(9)] };
  expect(withLead(full, person(7)).members.map(({ id }) => id)).toEqual([8, 9, 7]);
  expect(withLead(full, person(8)).members).toHaveLength(2);
  // Taking the lead away leaves the members as they were, the former lead 8 included.
  expect(withLead({ ...full, lead: person(8) }, undefined)).toMatchObject({
    lead: undefined,
    members: full.members,
  });
});
