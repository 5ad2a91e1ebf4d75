/*
 * Leads to chats by the ways that followChatLinks listens to, events fired in the page and replies
 * sent by a mocked desktop, and then checks which chat, message and thread viewNow reports and
 * what was posted. The session, the desktop and the listeners are set up once for all tests, while
 * the served answers and the open chat are set anew before each. Following a link awaits loading
 * and drawing, so the tests wait for a visible outcome before they look at the rest.
 */
import { fireEvent } from '@testing-library/react';
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { mockDesktop } from '../../core/mock-desktop';
import { INES as EMPLOYEE, type SentRequest, serve, signedIn } from '../../core/session/fixtures';
import { createSession } from '../../core/session/session';
import { isWrittenLast } from '../../core/window/go-on';
import { isLedToField, typeAhead } from '../../core/window/typed-ahead';
import { INES, OWEN } from '../data/state/fixtures';
import { writePlainText } from '../messages/rich-input/lines';
import { followChatLinks } from './links';
import { openChat, showPage, viewNow } from './view';

const CHANNEL = 12;

let sent: SentRequest[];
let channels: { id: number; name: string }[];
let desktop: ReturnType<typeof mockDesktop>;

// The employee is signed in first, since the names of conversations are built with their id. A
// second call of followChatLinks returns at once, so its listeners stay the same for all tests.
beforeAll(() => {
  createSession().setAuth(signedIn(1, { employee: { ...EMPLOYEE, id: INES, company_id: 1 } }));
  desktop = mockDesktop();
  followChatLinks();
});

beforeEach(() => {
  // The function for the contacts reads this variable when it is called. A channel that a test
  // pushes later is therefore in the next answer.
  channels = [{ id: CHANNEL, name: 'general' }];
  sent = serve({
    '/chat/contacts': () => ({
      status: true,
      data: { contacts: [{ id: OWEN, name: 'Owen' }], groups: channels },
    }),
    '/chat/messages/7/thread': { data: { thread: { id: 5, parent_message_id: 7 } } },
    '/chat/threads/5/replies': { data: { replies: [] } },
    '/chat/threads/5/reply': { data: { reply: { id: 901, sender_id: INES, message: 'Here' } } },
    '/chat/send': {
      status: true,
      data: { id: 900, sender_id: INES, receiver_id: OWEN, message: 'On my way' },
    },
  });
  // No chat is open at the start, which is what a notice that opens nothing must leave behind.
  openChat({});
});

/**
 * The employee's own id stands first, as buildDmConversationId is given it first, in whatever
 * order a notice names the two.
 */
const WITH_OWEN = { conversationId: `dm_${INES}_${OWEN}` };

// A groupId is taken as it is, a conversationId is searched for the partner, and a receiverId is
// the partner already.
test.each<[string, () => void, object]>([
  [
    'a notice of a channel',
    () => fire('chat:deep-link', { groupId: CHANNEL, isGroup: true }),
    { groupId: CHANNEL },
  ],
  [
    'a notice of a colleague, whichever id comes first',
    () => fire('chat:deep-link', { conversationId: `dm_${OWEN}_${INES}` }),
    WITH_OWEN,
  ],
  ['an activity of a colleague', () => fire('notification-click', { receiverId: OWEN }), WITH_OWEN],
])('%s leads to its chat', async (_, click, open) => {
  click();
  await vi.waitFor(() => expect(viewNow().open).toEqual(open));
});

// Both targets name a chat, so they get as far as openKnown, but neither is in the lists once
// these are loaded.
test.each<[string, object]>([
  ['a channel that the employee does not have', { groupId: 99 }],
  ['the employee', { conversationId: `dm_${INES}_${INES}` }],
])('a notice about %s opens nothing', async (_, target) => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  fire('chat:deep-link', target);
  // The warning and the return to the chat from before happen without a pause between them, so the
  // view can be checked as soon as the warning is there.
  await vi.waitFor(() => expect(warn).toHaveBeenCalled());
  expect(viewNow().open).toEqual({});
});

test('a notice leads to its message and thread, in a channel that the lists did not know', async () => {
  channels.push({ id: 13, name: 'new' });
  // The ids go in as numbers and come out as strings, because headFor and openThread are given
  // them through String.
  fire('chat:deep-link', { groupId: 13, isGroup: true, messageId: 7, threadId: 5 });
  await vi.waitFor(() =>
    expect(viewNow()).toMatchObject({ open: { groupId: 13 }, target: { id: '7' }, thread: { id: '5' } }),
  );
});

test('whoever is led to a chat by a notice answers there, and not in the edit that they had begun in it', async () => {
  document.body.innerHTML =
    '<main data-own-search><textarea data-chat-input="edit"></textarea><textarea data-chat-input="true"></textarea></main>';
  onTestFinished(() => document.body.replaceChildren());
  // The first of the two fields is the edit. The one marked "true" is where the answer belongs.
  const edit = document.querySelector('textarea');
  fireEvent.input(edit as Element, { target: { value: 'Half an edit' } });
  fireEvent.click(edit as Element);
  // Without this premise the last check would hold even if nothing had turned away from the edit.
  expect(isWrittenLast(edit)).toBe(true);
  // A deep link does not call this by itself. Only write does so, before it navigates.
  typeAhead();
  fire('chat:deep-link', { groupId: CHANNEL, isGroup: true });
  await vi.waitFor(() => expect(viewNow().open).toEqual({ groupId: CHANNEL }));
  // From another screen, that of the chats comes later.
  expect(isLedToField()).toBe(true);
  // The bell gives the focus back to where it was.
  edit?.focus();
  // The link has waited for the page to be shown before it moves the focus. What showPage returns
  // is run when the test ends.
  onTestFinished(showPage());
  // The edit has the focus and is a text field, yet it gives way, since enter also calls
  // focusComposer when the focus lies in a field with data-chat-input.
  await vi.waitFor(() => expect(document.activeElement).toHaveProperty('dataset.chatInput', 'true'));
  expect(isWrittenLast(edit)).toBe(false);
});

// The second case gives the bare id of the colleague, which chatOfTarget falls back on when it
// finds no partner in the conversationId. Its message is full of signs that would otherwise be
// read as formatting.
test.each([
  [`dm_${INES}_${OWEN}`, 'On my way'],
  [String(OWEN), '# 5 of *.js and *.ts'],
])(
  'a reply written into a notice is sent once, its signs as text, with the chat named as %s',
  async (conversationId, message) => {
    desktop.send('notification:reply', { message, conversationId, isGroup: false });
    // Other requests, such as the one for the contacts, may stand in the list too and must not be
    // counted.
    const messages = () => sent.filter(({ path }) => path === '/chat/send');
    await vi.waitFor(() => expect(messages()).toHaveLength(1));
    expect(messages()[0]?.body).toMatchObject({ receiver_id: OWEN, message: writePlainText(message) });
    expect(viewNow().open).toEqual(WITH_OWEN);
  },
);

// Losing the focus does not end a sentence: in both cases the reply is sent, but the chat on the
// screen stays.
test.each([
  ['is being written', () => {}],
  ['was begun before a look at something', () => (document.activeElement as HTMLElement).blur()],
])('a reply written into a notice leaves the chat open in which a message %s', async (_, look) => {
  openChat({ groupId: CHANNEL });
  const field = document.body.appendChild(document.createElement('textarea'));
  field.focus();
  fireEvent.input(field, { target: { value: 'Half a sentence' } });
  look();
  desktop.send('notification:reply', { message: 'On my way', ...WITH_OWEN, isGroup: false });
  await vi.waitFor(() => expect(sent.map(({ path }) => path)).toContain('/chat/send'));
  expect(viewNow().open).toEqual({ groupId: CHANNEL });
  field.remove();
});

test('a reply written into the notice of a thread goes to the thread, which is open next', async () => {
  desktop.send('notification:reply', { message: 'Here', groupId: CHANNEL, messageId: 7, threadId: 5 });
  await vi.waitFor(() => expect(sent.map(({ path }) => path)).toContain('/chat/threads/5/reply'));
  // A reply names its thread by the message it hangs on, so "7" is open, while the request went to
  // thread 5, which the server gives for message 7.
  expect(viewNow()).toMatchObject({ open: { groupId: CHANNEL }, thread: { id: '7' } });
});
