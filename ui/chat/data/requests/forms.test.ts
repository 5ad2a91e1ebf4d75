/*
 * Checks that the readers in `forms` bring the server's differing answers into one form for the
 * chats. A table pairs each reader with the result it should give and with the answers that should
 * lead to it, and each answer runs as a test of its own. A second list holds the readers that must
 * throw on an unknown form, so that a changed server is not mistaken for an empty chat.
 */
import { expect, test } from 'vitest';
import { normalizePayload, UnexpectedForm } from '../../../core/request';
import * as forms from './forms';

const ROWS = [{ id: 7, message: 'Hello' }];
/**
 * What a page of messages comes to by default; rows of the table override single fields. The
 * undefined entries make a test fail if members or pins turn up unasked.
 */
const MESSAGES = { messages: ROWS, hasMore: true, lines: [], members: undefined, pins: undefined };
/**
 * Text on purpose: as strings "9" sorts after "10", so a reader finds the further page only if it
 * compares numbers.
 */
const PAGES = { current_page: '9', last_page: '10' };
/**
 * A line of the channel, not a message. Where it comes mixed into a timeline with `ROWS`, the
 * reader has to sort the two apart.
 */
const LINE = { id: 1, type: 'system', message: 'Owen joined' };
/**
 * The form that each person should end up in. The answers name the same person by `employee_id` or
 * `user_id`, partly as the text "103", and the id must come out as the number 103.
 */
const PERSON = { id: 103, name: 'Owen', profile_image: 'o.png' };
/**
 * The thread as the chats know it. Some answers below give the people as participants, or the time
 * only inside `latest_reply`, and must still lead to this.
 */
const THREAD = { id: 3, repliers: [PERSON], last_reply_at: '2026-03-02 09:00:00' };
const REPLY = { id: 4, message: 'Yes' };
/**
 * Both lists are expected even where an answer has only one: missing groups become an empty list,
 * and "103" becomes 103.
 */
const CONTACTS = { contacts: [{ id: 103 }], groups: [] };

/**
 * The readers return different types, so the table holds them all by this loosest one.
 */
type Read = (body: unknown) => unknown;

/** Every answer that has several forms, with what the chats know of each. */
const READ: [reader: string, read: Read, known: object | undefined, answers: object[]][] = [
  [
    'a page of messages',
    forms.messagesPage,
    MESSAGES,
    [
      { data: { messages: { data: ROWS, ...PAGES } } },
      { data: { data: ROWS, pagination: PAGES } },
      { data: { data: ROWS, messages: PAGES } },
      { data: { messages: ROWS, pagination: PAGES } },
      { data: { messages: { data: [], ...PAGES }, timeline: ROWS } },
    ],
  ],
  ['a page that is a list', forms.messagesPage, { ...MESSAGES, hasMore: false }, [{ data: ROWS }]],
  [
    'a page with lines of the channel',
    forms.messagesPage,
    { ...MESSAGES, lines: [LINE], members: [PERSON] },
    [
      {
        data: {
          messages: { data: ROWS, ...PAGES },
          system_messages: [LINE],
          members: [{ employee_id: '103', user_name: 'Owen', avatar: 'o.png' }],
        },
      },
      {
        data: {
          messages: { data: [], ...PAGES },
          timeline: [LINE, ...ROWS],
          members: [{ user_id: 103, employee_name: 'Owen', profile_img_url: 'o.png' }],
        },
      },
    ],
  ],
  [
    'an empty page that promises more',
    forms.messagesPage,
    { ...MESSAGES, messages: [], hasMore: false },
    [{ data: { messages: { data: [], ...PAGES } } }],
  ],
  [
    'what follows a message',
    forms.messagesAfter,
    { messages: ROWS, hasMore: true },
    [{ data: { cursor_mode: true, messages: ROWS, has_more: true } }],
  ],
  [
    'messages between two days',
    forms.messageList,
    ROWS,
    [{ data: { messages: ROWS } }, { data: { messages: { data: ROWS } } }],
  ],
  [
    'a sent message',
    forms.sentMessage,
    ROWS[0],
    [{ data: ROWS[0] }, { data: { data: ROWS[0] } }, { data: { message: ROWS[0] } }],
  ],
  [
    'a message that the server only says to have',
    forms.sentMessage,
    undefined,
    [{ data: 'Sent.' }, { data: { message: 'Sent.' } }, { status: true }, {}],
  ],
  [
    'a sent reply',
    forms.sentReply,
    { thread: THREAD, reply: REPLY },
    [{ data: { thread: THREAD, reply: REPLY } }],
  ],
  [
    'a reply that the server only says to have',
    forms.sentReply,
    { thread: THREAD, reply: undefined },
    [{ data: { thread: THREAD } }],
  ],
  [
    'the thread of a message',
    forms.messageThread,
    { thread: THREAD, unread: 2 },
    [
      { data: { thread: THREAD, unread_count: 2 } },
      { data: { unread_count: '2' }, thread: THREAD },
      { data: { thread: { ...THREAD, repliers: [], participant_employees: [PERSON], unread_count: 2 } } },
      {
        data: {
          thread: { id: 3, participants: [PERSON], latest_reply: { created_at: THREAD.last_reply_at } },
          unread_count: 2,
        },
      },
    ],
  ],
  [
    'the message that a thread is about, and its latest replies',
    forms.messageThread,
    { parent: ROWS[0], preview: [REPLY] },
    [
      { data: { thread: THREAD, parent_message: ROWS[0], reply_preview: [REPLY] } },
      { data: { thread: { ...THREAD, parent_message: ROWS[0] }, reply_preview: [REPLY] } },
    ],
  ],
  [
    'the pictures of a chat',
    forms.pageOf('images'),
    { items: ROWS, hasMore: true },
    [
      { data: { images: { data: ROWS, current_page: '9', last_page: '10' } } },
      { data: { images: { data: ROWS, current_page: 1, next_page_url: 'https://next' } } },
    ],
  ],
  [
    'what has happened',
    forms.wholePage,
    { items: ROWS, hasMore: true },
    [{ data: { data: ROWS, ...PAGES } }],
  ],
  ['all that has happened', forms.wholePage, { items: ROWS, hasMore: false }, [{ data: ROWS }]],
  [
    'what was found',
    forms.foundPage,
    { items: ROWS, hasMore: true, total: 21 },
    [
      { data: { messages: ROWS, total_results: 21, pagination: PAGES } },
      { data: { messages: { data: ROWS, ...PAGES }, total_results: 21 } },
      { data: { messages: ROWS, total_results: 21, next_page: 2 } },
    ],
  ],
  [
    'all that was found',
    forms.foundPage,
    { items: ROWS, hasMore: false, total: 1 },
    [{ data: ROWS }, { data: { data: ROWS } }, { data: { results: ROWS } }],
  ],
  [
    'the contacts',
    forms.contactLists,
    CONTACTS,
    [
      { data: CONTACTS },
      CONTACTS,
      { data: { contacts: [{ id: '103' }] } },
      { data: { conversations: [{ id: '103' }] } },
    ],
  ],
  [
    'the chat of a task',
    forms.taskChatDetails,
    { group_id: 5901, members: [PERSON] },
    [{ data: { group_id: '5901', members: [{ employee_id: '103', name: 'Owen', avatar: 'o.png' }] } }],
  ],
  ['no pins', forms.pins, [], [{ data: [] }, { status: true }]],
];

// Spreads each row into one case per answer, so that a failure names the very answer that was
// misread.
test.each(
  READ.flatMap(([name, read, known, answers]) =>
    answers.map((answer) => [name, answer, read, known] as const),
  ),
)('%s: %j', (_, answer, read, known) => {
  // The answers share constants such as `ROWS`, so each reader gets a copy and cannot spoil later
  // cases by changing its input. The body passes through `normalizePayload` first, and the results
  // expected above hold for that order.
  const told = read(normalizePayload(structuredClone(answer)));
  // Extra fields in the result are allowed, but lists must match in length. A row without a known
  // result expects undefined, as for a sent message that the server merely confirms.
  if (known) expect(told).toMatchObject(known);
  else expect(told).toBeUndefined();
});

// `forms.pins` is not among these, because the table above expects an empty list from an answer
// without data.
test.each<[string, Read]>([
  ['messages', forms.messagesPage],
  ['what follows', forms.messagesAfter],
  ['a jump', forms.messagesAround],
  ['pictures', forms.pageOf('images')],
  ['activities', forms.wholePage],
  ['results', forms.foundPage],
  ['contacts', forms.contactLists],
  ['members', forms.members],
  ['the chat of a task', forms.taskChatDetails],
  ['the chats of tasks', forms.taskChats],
])('%s in a form that nobody knows are a failure, and no empty list', (_, read) => {
  // The unknown key is tried at the top and inside `data`, and an empty body has to fail as well.
  // Here the readers get the bodies directly, without `normalizePayload`.
  for (const body of [{ rows: ROWS }, { data: { rows: ROWS } }, {}])
    expect(() => read(body)).toThrow(UnexpectedForm);
});
