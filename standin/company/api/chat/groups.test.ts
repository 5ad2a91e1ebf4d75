/*
 * Follows a channel through its whole life and then tries what must be refused. The first test is
 * one long sequence in which each step builds on the one before: Owen creates the channel, changes
 * it, adds Hana, removes Ines and deletes it, while the events and the rows of the members are
 * compared on the way. The table after it names a request and the status it must fail with, on
 * channels and people that exist beforehand.
 */
import { expect, test } from 'vitest';
import { INES, OWEN } from '../../testing';
import { names, testChat } from './testing';

const { as, told, rowOf } = testChat();

test('a channel is made, renamed, joined, left behind and deleted, and each member can follow', async () => {
  const { group } = await as(OWEN, 'POST', '/create-group', { name: 'ice-watch', newMemberIds: [101] });
  expect(group).toMatchObject({ name: 'ice-watch', created_by: 103 });
  expect(await rowOf(INES, group.id)).toMatchObject({ membership_status: 'active', can_send_message: true });

  const events = await told(async () => {
    // The channel has no picture, so the empty image_url changes nothing, and only 'name' is
    // expected among the updated fields.
    await as(OWEN, 'PUT', `/group/${group.id}`, { name: 'ice', image_url: '' });
    // 101 is a member already, so 105 alone is reported as added.
    await as(OWEN, 'POST', `/groups/${group.id}/add-members`, { employee_ids: [101, 105] });
    await as(OWEN, 'POST', `/remove-members/${group.id}`, { employee_id: 101 });
  });
  // The channel itself is told first, then each member. That makes three events for the new name
  // and four for the addition. After the removal 101 comes last, being told although no longer a
  // member.
  expect(names(events)).toEqual([
    ...[`group_${group.id}`, 'user_103', 'user_101'].map((to) => `private-${to} group_notification`),
    ...[`group_${group.id}`, 'user_103', 'user_101', 'user_105'].map(
      (to) => `private-${to} group_notification`,
    ),
    ...[`group_${group.id}`, 'user_103', 'user_105', 'user_101'].map(
      (to) => `private-${to} group_notification`,
    ),
  ]);
  expect(events.map(({ data }) => data)).toMatchObject([
    ...Array(3).fill({
      type: 'group_updated',
      updated_fields: ['name'],
      old_name: 'ice-watch',
      new_name: 'ice',
    }),
    ...Array(4).fill({ type: 'member_added', added_members: [{ id: 105, name: 'Hana Sakamoto' }] }),
    ...Array(4).fill({ type: 'member_removed', removed_member_id: 101 }),
  ]);

  // Ines keeps what was written until she was removed.
  await as(OWEN, 'POST', '/group/send', { group_id: group.id, message: 'She is gone.' });
  expect(await rowOf(INES, group.id)).toMatchObject({ membership_status: 'removed', unread_count: 0 });
  // The message sent after the removal is hidden, but the lines about the channel remain up to the
  // one that tells of the removal itself.
  const seen = await as(INES, 'GET', `/group/messages/${group.id}`);
  expect(seen.messages.data).toEqual([]);
  expect(seen.system_messages.map((line: { message: string }) => line.message)).toEqual([
    'Owen Treharne created this channel',
    'Owen Treharne changed the channel name to "ice"',
    'Owen Treharne added Hana Sakamoto to the channel',
    'Owen Treharne removed Ines Halvorsen from the channel',
  ]);
  const write = { group_id: group.id, message: 'Still here?' };
  await expect(as(INES, 'POST', '/group/send', write)).rejects.toThrow('403');

  await as(OWEN, 'DELETE', `/groups/${group.id}`);
  // The answer may have been lost, and the request come again.
  expect(await told(() => as(OWEN, 'DELETE', `/groups/${group.id}`))).toEqual([]);
  // Hana is still a member when the channel is deleted, so she keeps the row but can no longer
  // write.
  expect(await rowOf('hana.sakamoto@tarnfield.com', group.id)).toMatchObject({
    membership_status: 'deleted',
    can_send_message: false,
  });
});

test.each([
  ['a stranger reads a channel', 'greta.olofsson@tarnfield.com', 'GET', '/group/messages/501', '403'],
  ['somebody renames another’s channel', OWEN, 'PUT', '/group/501', '403'],
  ['the admin leaves', 'joost.vandermeulen@tarnfield.com', 'POST', '/groups/505/leave', '403'],
  ['somebody leaves the general channel', OWEN, 'POST', '/groups/504/leave', '403'],
  ['somebody writes to another company', OWEN, 'GET', '/messages/201', '403'],
  ['somebody writes to nobody', OWEN, 'GET', '/messages/9', '404'],
])('refused: %s', async (_, email, method, path, status) => {
  // Only the renaming needs a body. The status is looked for as a part of the error's text.
  await expect(as(email, method, path, method === 'PUT' ? { name: 'mine' } : undefined)).rejects.toThrow(
    status,
  );
});
