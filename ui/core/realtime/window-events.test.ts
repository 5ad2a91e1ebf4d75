/*
 * Checks which window event `relay` fires for a server event, and with what detail. Dispatching is
 * replaced by a recorder, so no listener runs and each case compares the whole list of what was
 * fired. The tables cover renamed events, fields filled in from the channel's name, and events
 * that must fire nothing.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { relay } from './window-events';

let fired: [string, unknown][];

beforeEach(() => {
  fired = [];
  // Restored after each test, or later tests in the page would lose their window events.
  vi.spyOn(window, 'dispatchEvent').mockImplementation((event) => {
    fired.push([event.type, (event as CustomEvent).detail]);
    return true;
  });
});
afterEach(() => vi.restoreAllMocks());

const broadcast = 'Illuminate\\Notifications\\Events\\BroadcastNotificationCreated';

// A project event gets its name as `event` unless the payload brings its own, as `theirs` shows.
it.each([
  ['message.read', { message_id: 4 }, 'pusher:message_read', { message_id: 4 }],
  ['message_read', { message_id: 4 }, 'pusher:message_read', { message_id: 4 }],
  [
    'reaction_added',
    { emoji: '👍' },
    'pusher:message_event',
    { emoji: '👍', type: 'message_reaction', action: 'add' },
  ],
  ['chat_unread_sync', { scope: 'all' }, 'pusher:unread_sync', { scope: 'all' }],
  ['new_chat_notification', { id: 1 }, 'pusher:incoming_message', { id: 1 }],
  ['pusher_internal:member_removed', { user_id: 9 }, 'pusher:member_removed', { user_id: 9 }],
  ['project.updated', { id: 2 }, 'pusher:project_event', { event: 'project.updated', id: 2 }],
  ['project.deleted', { event: 'theirs' }, 'pusher:project_event', { event: 'theirs' }],
  [
    broadcast,
    { type: 'project.member_added', project_id: 2 },
    'pusher:project_event',
    { event: 'project.member_added', type: 'project.member_added', project_id: 2 },
  ],
  [broadcast, { type: 'task_restored' }, 'pusher:task_updated', { type: 'task_restored' }],
])('relays %s with %j as %s', (event, data, name, detail) => {
  relay(event, data);
  expect(fired).toEqual([[name, detail]]);
});

// A place named in the payload wins over the channel's: group 5 stays 5 on the channel of group
// 12. A null one counts as missing, and the channel fills it in.
it.each([
  ['private-group_12', { message_id: '4' }, { message_id: 4, group_id: 12 }],
  [
    'private-conversation_dm_3_7',
    { message_id: 4, group_id: null },
    { message_id: 4, conversation_id: 'dm_3_7' },
  ],
  ['private-group_12', { message_id: 4, group_id: 5 }, { message_id: 4, group_id: 5 }],
  ['private-message_reaction.3', { message_id: 4 }, { message_id: 4 }],
])('what the channel %s tells is about its chat', (channel, data, detail) => {
  relay('message_edited', data, channel);
  expect(fired).toEqual([['pusher:message_edited', detail]]);
});

// An unlisted broadcast type and a broadcast without a payload must pass without an error.
it.each([
  ['pusher:subscription_succeeded', {}],
  ['pusher:error', null],
  ['client-typing', {}],
  ['call.initiated', {}],
  [broadcast, { type: 'invoice.paid' }],
  [broadcast, undefined],
])('leaves %s with %j to those who bind it', (event, data) => {
  relay(event, data);
  expect(fired).toEqual([]);
});
