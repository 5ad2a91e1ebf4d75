import { expect, it, vi } from 'vitest';
import { askBeforeLeaving, askBeforeLeavingWorkspace, leave, leaveWorkspace } from './leaving';

it('asks before another workspace, and not before another screen, what would end with this one', async () => {
  const ask = vi.fn(async () => false);
  const stop = askBeforeLeavingWorkspace(ask);
  const go = vi.fn();
  await leave(go);
  expect([go.mock.calls.length, ask.mock.calls.length]).toEqual([1, 0]);
  await leaveWorkspace(go);
  expect([go.mock.calls.length, ask.mock.calls.length]).toEqual([1, 1]);

  ask.mockResolvedValue(true);
  const stopScreen = askBeforeLeaving(async () => false);
  await leaveWorkspace(go);
  expect(go).toHaveBeenCalledOnce();
  stopScreen();
  stop();
  await leaveWorkspace(go);
  expect(go).toHaveBeenCalledTimes(2);
});
