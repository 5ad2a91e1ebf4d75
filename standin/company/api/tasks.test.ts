import { expect, test } from 'vitest';
import { OWEN, testCompany } from '../testing';

const server = testCompany();

test('a colleague moves a task, and the board shows it there', async () => {
  const token = await server.signIn();
  // Asks the server anew at each call, so the later read shows the moved task.
  const board = async () => (await server.ask('GET', '/tasks/board', undefined, token)).body.data;
  const [task] = (await board()).todo;
  const move = (status: string) => server.controls.as(OWEN, 'POST', `/tasks/${task.id}/status`, { status });
  await move('done');
  expect((await board()).done).toContainEqual(expect.objectContaining({ id: task.id, status_key: 'done' }));
  await expect(move('lost')).rejects.toThrow('422');
});
