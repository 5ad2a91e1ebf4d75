/*
 * Checks projects through the API as different employees: who may create and see them, what a new
 * key or archiving does to tasks, who can be taken out, and how the task list is filtered. The
 * tests read the company's prepared data, so their ids and counts depend on it. Changes are made
 * by INES, who may manage projects, or by OWEN, who may not create one but can change project 41.
 * Events are read back by channel to see who was told.
 */
import { expect, test } from 'vitest';
import { INES, OWEN, testCompany } from '../../testing';

const server = testCompany();
const GRETA = 'greta.olofsson@tarnfield.com';

// biome-ignore lint/suspicious/noExplicitAny: the tests say what they expect of an answer.
type Data = any;

/**
 * A refused request rejects the promise, with the status and the message in the error text, so
 * tests look for either “403” or words of the message.
 */
const ask = (email: string, method: string, path: string, body?: object) =>
  server.controls.as<Data>(email, method, path, body);

test('a project is open to all until it has members', async () => {
  await expect(ask(OWEN, 'POST', '/projects/create', { project_name: 'Mine' })).rejects.toThrow('403');
  const create = (more: object) =>
    ask(INES, 'POST', '/projects/create', { project_name: 'Gauge 5', ...more });
  // Sent in lower case on purpose: it must still collide with the existing key GF.
  await expect(create({ key: 'gf' })).rejects.toThrow('already been taken');
  const { project_id } = (await create({ key: 'g5', status: 'todo' })).data;
  const project = async (email: string) => (await ask(email, 'GET', `/projects/${project_id}`)).data;
  expect(await project(GRETA)).toMatchObject({
    project_key: 'G5',
    is_open: true,
    can_manage: false,
    members: [],
  });

  const { members } = (await ask(INES, 'POST', `/projects/${project_id}/members`, { member_ids: [103] }))
    .data;
  // The request named 103 alone; 101 is expected beside it in the answer.
  expect(members.map(({ employee_id }: Data) => employee_id)).toEqual([101, 103]);
  // The same request succeeded for GRETA above, while the project had no members; now that it has
  // some, she is shut out.
  await expect(project(GRETA)).rejects.toThrow('not a member');
  expect(await server.controls.events('private-employee-notifications.103')).toMatchObject([
    { data: { type: 'project.member_added', project_id } },
  ]);
});

test('another key renames the tasks, and an archived project takes no new ones', async () => {
  await ask(OWEN, 'PUT', '/projects/41', { key: 'GAUGE' });
  // The task keeps its number and takes the new key, so the identifier follows the project.
  expect((await ask(INES, 'GET', '/tasks/901')).data.identifier).toBe('GAUGE-118');
  expect((await ask(INES, 'POST', '/projects/41/archive')).data.status_key).toBe('archived');
  const open = (await ask(INES, 'GET', '/get-projects?for=task_create')).data;
  // Project 41 is absent because it is archived; the list must also come in this order.
  expect(open.map(({ project_id }: Data) => project_id)).toEqual([42, 43, 44, 46]);
  await expect(ask(INES, 'POST', '/tasks/create', { title: 'Late', project_id: 41 })).rejects.toThrow('422');
  expect((await ask(INES, 'POST', '/projects/41/unarchive')).data.status_key).toBe('in_progress');
});

test('the lead, the creator and people of a team cannot be taken out', async () => {
  // Each of these three must be refused with 422, whereas 108 below can be taken out.
  for (const id of [106, 101, 103])
    await expect(ask(INES, 'DELETE', `/projects/41/members/${id}`)).rejects.toThrow('422');
  const { members } = (await ask(INES, 'DELETE', '/projects/41/members/108')).data;
  expect(members).toHaveLength(6);
  // toMatchObject also compares the lengths of arrays, so an event from one of the refused
  // removals would fail this.
  expect(await server.controls.events('private-company_12')).toMatchObject([
    { event: 'project.members_changed', data: { project: { id: 41 }, removed_employee_ids: [108] } },
  ]);
});

// Each row is a query and the number of tasks it must find. The searches are written in the other
// case on purpose: gf-11 must match identifiers such as GF-118, and RADIO must match whatever the
// case of the text. Two filters in one query must both hold.
test.each([
  ['', 13],
  ['assignee=me', 4],
  ['assignee=others&status=in_progress', 2],
  ['search=gf-11', 3],
  ['search=RADIO', 1],
  ['status=cancelled', 1],
])('the tasks of a project by “%s”', async (query, count) => {
  const { tasks, pagination, project } = (await ask(INES, 'GET', `/projects/41/tasks?${query}`)).data;
  expect(tasks).toHaveLength(count);
  expect(pagination).toMatchObject({ last_page: 1, total: count });
  expect(project.project_key).toBe('GF');
});
