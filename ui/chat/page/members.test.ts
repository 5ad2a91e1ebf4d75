/*
 * Checks `canManage` for one member under each admin mark, and under none, against four variants
 * of the same channel.
 */
import { expect, test } from 'vitest';
import { canManage } from './members';

const CHANNEL = { id: 501, name: 'gauge-firmware', created_by: 103 };

test.each([
  ['is_admin', { is_admin: true }, true],
  ['admin', { admin: 1 }, true],
  ['a role', { role: 'admin' }, true],
  ['what ties them to it', { pivot: { role: 'admin' } }, true],
  ['nothing', { role: 'member' }, false],
])('whoever is an admin by %s manages the channel', (_, mark, may) => {
  const members = [{ id: 101, name: 'Ines', ...mark }];
  const manages = (channel: object) =>
    canManage({ ...CHANNEL, ...channel } as Parameters<typeof canManage>[0], members, 101);
  expect(manages({})).toBe(may);
  expect(manages({ is_general: true })).toBe(false);
  expect(manages({ is_deleted: true })).toBe(false);
  // Having created the channel is enough even in the row without an admin mark, because `isAdmin`
  // also compares `created_by` with the member's id.
  expect(manages({ created_by: 101 })).toBe(true);
});
