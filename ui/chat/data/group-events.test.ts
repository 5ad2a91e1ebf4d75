/*
 * Plays the realtime service by firing window events, then looks at what comes out: the toasts
 * shown, the channels in the chat store and the requests for the contact lists. Each test starts
 * signed in as INES with one listed channel, which `channel()` reads back as the first group.
 * Handlers run at once, but whatever waits for typing to end or for an answer needs the fake clock
 * moved on first.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { INES as EMPLOYEE, type SentRequest, serve, signedIn } from '../../core/session/fixtures';
import { createSession } from '../../core/session/session';
import { loadContacts } from './contacts';
import { followEvents } from './events';
import { groupChanges } from './group-events';
import { groupConversationOf } from './records/conversation';
import type { GroupEvent } from './records/payloads';
import { CHANNEL, INES, OWEN } from './state/fixtures';
import { chatStore } from './store';

/**
 * `vi.mock` is lifted above the imports, so its factory can only use a variable that is lifted
 * too.
 */
const { told } = vi.hoisted(() => ({ told: vi.fn() }));
vi.mock('../../core/toast', () => ({ toast: { error: told, success: told, info: told } }));
// Once for the whole file: the handlers stay registered, and a further call returns early.
followEvents();

let sent: SentRequest[] = [];
const group = { id: CHANNEL.groupId, name: 'gauge-firmware' };
const channel = () => chatStore.getState().groups?.[0];

beforeEach(() => {
  vi.useFakeTimers();
  told.mockReset();
  localStorage.clear();
  sent = serve({ '/chat/contacts': { data: { contacts: [], groups: [group] } } });
  createSession().setAuth(signedIn(1, { employee: { ...EMPLOYEE, id: INES, company_id: 1 } }));
  fire('workspace:changed');
  chatStore.setState({ groups: [groupConversationOf(group)] });
});
afterEach(async () => {
  // What was begun ends.
  await vi.advanceTimersByTimeAsync(1000);
  // Comes after the clock has moved on, since a timer still pending on the fake clock would not
  // fire afterwards.
  vi.useRealTimers();
});

test.each<[Partial<GroupEvent>, string | undefined]>([
  [{ type: 'member_added', added_members: [{ id: INES }] }, 'You were added to "gauge-firmware"'],
  [{ type: 'member_removed', removed_member_id: INES }, 'You were removed from "gauge-firmware"'],
  [{ type: 'member_removed', removed_member_id: 104 }, undefined],
  [{ type: 'group_name_updated', new_name: 'gauges' }, '"gauges" has been updated'],
  [{ type: 'group_deleted' }, '"gauge-firmware" has been deleted'],
  [{ type: 'group_deleted', actor_id: INES }, undefined],
])('the employee hears once of what others do to their channels: %j', (given, text) => {
  // The row is spread last, so its own `actor_id` replaces OWEN. In the last row INES is the
  // actor, and `tell` returns before any toast.
  const event = { group_id: CHANNEL.groupId, actor_id: OWEN, type: '', ...given };
  // Three identical events stand for one change told on several channels; the repeats have the
  // same group, title and text and are dropped.
  for (let time = 0; time < 3; time++) fire('pusher:group_notification', event);
  expect(told.mock.calls.map(([, message]) => message)).toEqual(text ? [text] : []);
});

test("a colleague's window is not believed what it says of a channel: the server is asked", async () => {
  const heard = groupChanges(CHANNEL.groupId);
  heard['client-group_updated']?.({ type: 'group_updated', group_id: 502, new_name: 'gauges' });
  heard['client-group_deleted']?.({ type: 'group_deleted', group_id: CHANNEL.groupId });
  heard['client-member_removed']?.({ type: '', group_id: CHANNEL.groupId, removed_member_id: INES });
  expect(channel()).toMatchObject({ name: 'gauge-firmware', membership_status: 'active' });
  // Replaces the answer before the clock moves, so the new name can only come from the server. The
  // three claims end in a single request.
  sent = serve({ '/chat/contacts': { data: { contacts: [], groups: [{ ...group, name: 'gauges' }] } } });
  await vi.advanceTimersByTimeAsync(1000);
  expect(sent.filter(({ path }) => path === '/chat/contacts')).toHaveLength(1);
  expect(channel()?.name).toBe('gauges');
});

test('a channel that a colleague takes away goes after the sentence that is being written', async () => {
  // Counts as typing, which makes `afterTyping` hold the change back.
  window.dispatchEvent(new Event('input'));
  fire('pusher:group_notification', { type: 'group_deleted', group_id: CHANNEL.groupId, actor_id: OWEN });
  expect(channel()?.membership_status).toBe('active');
  await vi.advanceTimersByTimeAsync(1000);
  expect(channel()?.membership_status).not.toBe('active');
});

test('a message brings its channel into a list that was lost when the channel was new', async () => {
  const fresh = { id: 777, name: 'buoy-crew' };
  const lists = vi
    .fn()
    .mockRejectedValueOnce(new TypeError('Failed to fetch'))
    .mockResolvedValue({ data: { contacts: [], groups: [fresh] } });
  serve({ '/chat/contacts': lists });
  fire('pusher:group_notification', { type: 'group_created', group_id: 777, actor_id: OWEN });
  await vi.advanceTimersByTimeAsync(1000);
  expect(channel()?.name).toBe('gauge-firmware');
  // Group 777 is still not listed after the failed request, so `findChannel` asks for the lists
  // again.
  fire('pusher:incoming_message', { group_id: 777, sender_id: OWEN, message_id: 9, message_preview: 'Tea?' });
  await vi.advanceTimersByTimeAsync(1000);
  expect(channel()?.name).toBe('buoy-crew');
});

test('lists that say nothing new after a gap are not drawn anew', async () => {
  await loadContacts();
  const before = chatStore.getState().groups;
  fire('pusher:resumed', { reason: 'reconnect' });
  await vi.advanceTimersByTimeAsync(1000);
  expect(sent.filter(({ path }) => path === '/chat/contacts')).toHaveLength(2);
  // `toBe` compares identity: an equal but new array would fail here.
  expect(chatStore.getState().groups).toBe(before);
});
