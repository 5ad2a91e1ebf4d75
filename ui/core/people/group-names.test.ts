/*
 * Fills the cache with well-formed and unusable rows, then checks lookups by number and by string,
 * and that a workspace change empties it.
 */
import { expect, it } from 'vitest';
import { fire } from '../events';
import { getCachedGroupName, rememberGroupNames } from './group-names';

it('remembers groups in all their forms, and nothing that names none', () => {
  rememberGroupNames([
    { id: 4, name: 'Design' },
    { group_id: '5', group_name: 'Field' },
    { chat_group_id: 6, name: '' },
    { id: 0, name: 'Zero' },
    { id: 'x', name: 'Text' },
    null,
  ]);
  // A bare object is not an array, so 7 is never stored.
  rememberGroupNames({ id: 7, name: 'No list' });
  expect([4, '5', 6, 0, 'x', '', 7].map(getCachedGroupName)).toEqual([
    'Design',
    'Field',
    ...Array(5).fill(undefined),
  ]);
  fire('workspace:changed');
  expect(getCachedGroupName(4)).toBeUndefined();
});
