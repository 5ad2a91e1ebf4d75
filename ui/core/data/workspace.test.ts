/*
 * Checks that a change of workspace makes answers awaited before it fail, and puts stores back to
 * their first state.
 */
import { expect, test } from 'vitest';
import { fire } from '../events';
import { inThisWorkspace, workspaceStore } from './workspace';

test('an answer that was requested before the workspace changed is nobody’s any more', async () => {
  let answer = (_: string) => {};
  const late = new Promise<string>((resolve) => {
    answer = resolve;
  });
  const held = inThisWorkspace(late);
  fire('workspace:changed');
  answer('of the former workspace');
  await expect(held).rejects.toThrow('The workspace changed before the answer arrived');
  // The same promise passes now, since the workspace at the time of the call is what counts.
  expect(await inThisWorkspace(late)).toBe('of the former workspace');
});

test('a store begins anew in each workspace, without the keys that have joined', () => {
  const typing = workspaceStore<Record<number, string>>(() => ({}));
  typing.setState({ 12: 'Ines' });
  fire('workspace:changed');
  // Merged instead of replaced, the state would still hold key 12.
  expect(typing.getState()).toEqual({});
});
