/*
 * Relays realtime events into the chat state and checks what they make of it. Before each test the
 * store is filled with a conversation, a channel and the lists that name them. A row of `TOLD`
 * holds one happening in several forms, a function that reads the state, and the one result that
 * all its forms must lead to. Each form becomes a test of its own and is relayed twice, so a
 * repeated event must add nothing.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { relay } from '../../core/realtime/window-events';
import { INES as EMPLOYEE, serve, signedIn } from '../../core/session/fixtures';
import { createSession } from '../../core/session/session';
import { chatNow, setChat } from './answers';
import { followEvents } from './events';
import { showChat } from './focus';
import { dmConversationOf, groupConversationOf } from './records/conversation';
import { CHANNEL, INES, message, OWEN, own, serverMessage, WITH_OWEN } from './state/fixtures';
import { pinOf } from './state/pins';
import { chatStore } from './store';

// Vitest lifts this above the imports, so the modules under test get the silent toast from the
// start.
vi.mock('../../core/toast', () => ({ toast: { error: vi.fn(), info: vi.fn() } }));
// Once for the whole file, just as the app calls it once when its module loads.
followEvents();

/**
 * Several forms below name no chat in their data, so the name of the channel they arrive on is
 * relayed with them. The numbers in these names have to fit the fixtures.
 */
const CHAT = 'private-conversation_dm_101_103';
const GROUP = 'private-group_501';
const MINE = 'private-user_101';
const REACTIONS = 'private-message_reaction.101';
/**
 * A string here, while some forms send the number 5: both have to find the same message.
 */
const PARENT = '5';
/**
 * Stands in the list only; no chat of hers is filled.
 */
const HANA = 104;

/**
 * Without a channel, the data alone must tell which chat is meant.
 */
type Told = [event: string, data: object, channel?: string];

beforeEach(() => {
  for (const level of ['error', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
  serve({ '/chat/contacts': { data: { contacts: [], groups: [] } } });
  createSession().setAuth(signedIn(1, { employee: { ...EMPLOYEE, id: INES, company_id: 1 } }));
  // Fired before the chats are filled, so that whatever forgets its state on a change of workspace
  // cannot take them away again.
  fire('workspace:changed');
  // Messages 5 and 6 are the employee's own, and a read event for either is expected to mark both.
  // Message 5 carries thread 3, and message 7 stands last, where the edit, the deletion and the
  // reaction are looked for.
  const timeline = [{ ...own(5, 'One'), threadId: 3 }, own(6, 'Two'), message(7)];
  const members = [{ id: OWEN, name: 'Owen Treharne' }];
  // The pin that the unpinning forms remove, and that a new pin is expected to come before.
  const pins = [pinOf({ message_id: 6, pinned_by: { id: OWEN }, pinned_at: '2026-03-02 09:00:00' })];
  setChat(WITH_OWEN, { latest: 'none', timeline, members, pinned: pins });
  setChat(CHANNEL, { latest: 'none', timeline: [message(20)], members });
  // The unread counts start as 0, 2 and 2, in the order in which `unread` reads them: Owen, Hana,
  // the channel. Reading Hana's conversation elsewhere gives 0, 0, 2.
  chatStore.setState({
    conversations: [
      dmConversationOf({ id: OWEN, name: 'Owen', last_message_time: message(7).created_at }),
      dmConversationOf({ id: HANA, name: 'Hana', unread_count: 2 }),
    ],
    groups: [groupConversationOf({ id: CHANNEL.groupId, name: 'gauge-firmware', unread_count: 2 })],
    contacts: 'none',
  });
});

/**
 * Names its receiver, so that it can be placed even in the form that comes without a channel.
 */
const NEW = { ...serverMessage(8), receiver_id: INES };
/**
 * Has only a preview of the text. The forms add the message's number as a number, as a string or
 * not at all.
 */
const NOTICE = {
  sender_id: OWEN,
  sender_name: 'Owen T.',
  message_preview: 'Message 8',
  timestamp: NEW.created_at,
};
const REACTION = { message_id: 7, user_id: OWEN, emoji: '👍' };
const REPLY = { ...serverMessage(30), message: 'Look' };

/**
 * Gives a message as number, text and status, such as `8 Message 8 delivered`, and a row without a
 * status as its number alone.
 */
const rows = (chat = WITH_OWEN as object) =>
  chatNow(chat).timeline.map((row) => ('status' in row ? `${row.id} ${row.message} ${row.status}` : row.id));
/**
 * Looks at the last row, and names just the first person of each reaction. Some forms carry no
 * usable name, yet the full name from the chat's members is expected.
 */
const reactions = () => {
  const row = chatNow(WITH_OWEN).timeline.at(-1);
  return row && 'reactions' in row ? row.reactions.map(({ emoji, users }) => [emoji, users[0]?.name]) : [];
};
/**
 * Pairs each message with who pinned it, so a wrong person fails the test as well as a wrong
 * message.
 */
const pins = () => chatNow(WITH_OWEN).pinned?.map(({ messageId, pinnedById }) => [messageId, pinnedById]);
const unread = () => {
  const { conversations = [], groups = [] } = chatStore.getState();
  return [...conversations, ...groups].map(({ unreadCount = 0 }) => unreadCount);
};
/**
 * Reads message 5, the first row, to which the thread belongs.
 */
const thread = () => {
  const row = chatNow(WITH_OWEN).timeline[0];
  return row && 'thread_count' in row && [row.thread_count, row.thread_participants?.[0]?.name];
};
/**
 * Owen's entry comes first in the list. It is filled with the name `Owen`, so `Owen T.` shows that
 * the name in the notice was taken over.
 */
const entry = () => {
  const { name, unreadCount } = chatStore.getState().conversations?.[0] ?? {};
  return [name, unreadCount];
};

/** Each event in every form in which the server tells it, and what it makes of the chats. */
const TOLD: [name: string, seen: () => unknown, expected: unknown, forms: Told[]][] = [
  [
    'a new message',
    () => rows().at(-1),
    '8 Message 8 delivered',
    [
      ['new_message', { conversation_id: 'dm_101_103', message: NEW }, CHAT],
      ['new_message', { message: NEW }, CHAT],
      ['new_message', NEW, CHAT],
      ['new_message', { message: NEW }],
      ['incoming_message', { ...NOTICE, conversation_id: '103', message: NEW }, MINE],
    ],
  ],
  [
    'the notice of a message',
    entry,
    ['Owen T.', 1],
    [
      ['incoming_message', { ...NOTICE, conversation_id: 'dm_101_103', message_id: 8 }, MINE],
      ['new_chat_notification', { ...NOTICE, conversation_id: 103, message_id: '8' }, MINE],
      ['incoming_message', { ...NOTICE, conversation_id: '103' }, MINE],
    ],
  ],
  [
    'a message of a channel',
    () => rows(CHANNEL).at(-1),
    '21 Message 21 delivered',
    [
      ['new_message', { group_id: '501', message: serverMessage(21) }, GROUP],
      ['new_message', { message: serverMessage(21) }, GROUP],
      [
        'incoming_message',
        { conversation_id: 501, conversation_type: 'group', message: serverMessage(21) },
        MINE,
      ],
      ['incoming_message', { conversation_id: 'group_501', message: serverMessage(21) }, MINE],
    ],
  ],
  [
    'an edit',
    () => rows().at(-1),
    '7 New delivered',
    [
      ['message_edited', { conversation_id: 'dm_101_103', message_id: 7, new_content: 'New' }, CHAT],
      ['message_edited', { message_id: '7', new_message: 'New' }, CHAT],
      ['message_edited', { id: 7, message: 'New' }, CHAT],
    ],
  ],
  [
    'a deletion',
    () => rows().at(-1),
    '7 This message was deleted delivered',
    [
      ['message_deleted', { message_id: '7' }, CHAT],
      ['message_deleted', { id: 7, conversation_id: 'dm_101_103' }],
    ],
  ],
  [
    'a reaction',
    reactions,
    [['👍', 'Owen Treharne']],
    [
      [
        'message_event',
        { type: 'message_reaction', action: 'add', ...REACTION, user_name: 'Owen Treharne' },
        CHAT,
      ],
      ['message_event', { type: 'message_reaction', action: 'add', ...REACTION }, REACTIONS],
      ['reaction_added', { ...REACTION, user_name: 'Unknown' }, CHAT],
      [
        'new_activity',
        { activity: { data: { type: 'message_reaction', ...REACTION, reactor_id: OWEN } } },
        MINE,
      ],
    ],
  ],
  [
    'what the partner has read',
    () => rows().slice(0, 2),
    ['5 One read', '6 Two read'],
    [
      ['message_read', { message_id: 6 }, CHAT],
      ['message.read', { message_id: '5' }, CHAT],
    ],
  ],
  [
    'a pin',
    pins,
    [
      ['7', HANA],
      ['6', OWEN],
    ],
    [
      ['message_pinned', { conversation_id: 'dm_101_103', message_id: '7', pinned_by: { id: HANA } }, CHAT],
      ['message_pinned', { message_id: 7, pinned_by: { id: HANA }, message: serverMessage(7) }, CHAT],
      ['message_pinned', { message: serverMessage(7), pinned_by: { id: `${HANA}` } }, CHAT],
    ],
  ],
  [
    'the end of a pin',
    pins,
    [],
    [
      ['message_unpinned', { message_id: '6', unpinned_by: { id: OWEN } }, CHAT],
      ['message_unpinned', { message_id: 6, user_id: `${OWEN}` }, CHAT],
      ['message_unpinned', { message: { id: 6 }, employee_id: OWEN }, CHAT],
    ],
  ],
  [
    'a conversation that was read on another device',
    unread,
    [0, 0, 2],
    [
      ['chat.unread.sync', { scope: 'dm', employee_id: INES, partner_id: HANA }, MINE],
      ['chat_unread_sync', { scope: 'dm', partner_id: `${HANA}` }, MINE],
    ],
  ],
  [
    'a channel that was read on another device',
    unread,
    [0, 2, 0],
    [
      ['chat.unread.sync', { scope: 'group', employee_id: `${INES}`, group_id: '501' }, MINE],
      ['chat_unread_sync', { scope: 'group', group_id: 501 }, MINE],
    ],
  ],
  [
    'a conversation that is kept for later',
    unread,
    [1, 2, 2],
    [
      ['message_unread', { conversation_id: 'dm_101_103', chat_type: 'dm' }, MINE],
      ['message.unread', { conversation_id: '103' }, MINE],
    ],
  ],
  [
    'a thread that was begun',
    thread,
    [1, 'Owen'],
    [
      [
        'thread_created',
        { parent_message_id: PARENT, thread_id: 3, creator: { id: OWEN, name: 'Owen' } },
        CHAT,
      ],
      [
        'thread_created',
        { parentMessageId: 5, group_id: 'null', created_by_name: 'Owen', reply_count: 1 },
        MINE,
      ],
      [
        'thread_notification',
        { parent_message_id: 5, reply_id: 30, sender: { id: OWEN, name: 'Owen' } },
        MINE,
      ],
    ],
  ],
  [
    'a reply in a thread',
    () => [rows({ threadOf: PARENT }), rows().length],
    [['30 Look sent'], 3],
    [
      ['thread_reply', { parent_message_id: PARENT, reply: REPLY }, 'private-thread_3'],
      ['thread_reply', { reply: { ...REPLY, parent_message_id: 5 } }, 'private-thread_3'],
      ['thread_reply', { reply: REPLY }, 'private-thread_3'],
      ['new_message', { message: { ...REPLY, parent_message_id: 5 } }, CHAT],
      ['incoming_message', { conversation_id: 'dm_101_103', message: { ...REPLY, thread_id: '3' } }, MINE],
    ],
  ],
];

// The form stands second because the title prints the arguments in order: the name for `%s`, the
// form as JSON for `%j`.
test.each(
  TOLD.flatMap(([name, seen, expected, forms]) => forms.map((form) => [name, form, seen, expected] as const)),
)('%s: %j', (_, [event, data, channel], seen, expected) => {
  // Keeps the thread on message 5 on show while the event is relayed and its result compared;
  // `hide` ends that.
  const hide = showChat({ ...WITH_OWEN, threadOf: PARENT });
  // Each pass gets its own copy, so the second cannot be known by being the same object, and
  // nothing done to the data reaches the shared constants. A notice relayed twice must leave 1
  // unread, not 2.
  for (let time = 0; time < 2; time++) relay(event, structuredClone(data), channel);
  expect(seen()).toEqual(expected);
  hide();
});

// The counterpart to the repeats above: sender and time are the same here and only the preview
// differs, which must be enough to count both.
test('two notices without a number are two messages', () => {
  for (const message_preview of ['One', 'Two'])
    relay('incoming_message', { ...NOTICE, conversation_id: 103, message_preview }, MINE);
  // From 0 unread, one for each preview.
  expect(entry()).toEqual(['Owen T.', 2]);
});
