/*
 * Checks the questions put before a change of workspace: of three attempts one is refused, one
 * agreed to, and one goes unasked.
 */
import { expect, it, vi } from 'vitest';
import { askBeforeLeavingWorkspace, leaveWorkspace } from './leaving';

it('asks before another workspace what would end with this one', async () => {
  const ask = vi.fn(async () => false);
  const stop = askBeforeLeavingWorkspace(ask);
  const go = vi.fn();
  await leaveWorkspace(go);
  ask.mockResolvedValue(true);
  await leaveWorkspace(go);
  stop();
  await leaveWorkspace(go);
  expect([go.mock.calls.length, ask.mock.calls.length]).toEqual([2, 2]);
});
