/*
 * Tests the steps of the view in two ways. The first table calls pure steps on plain views; the
 * other tests go through the store with real fields in the document, because focus and the order
 * of writing decide whether a thread comes back and takes the caret. The store and the kept
 * threads live in the module, so coming back to a chat takes two calls of openChat, one away and
 * one back: a call for the chat that is open already looks for no half-written reply.
 */
import { fireEvent } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { noteField } from '../../core/window/written';
import type { ChatMessage } from '../data/records/message';
import { draftKey, writeDraft } from '../messages/composer/drafts';
import { editKey, forgetEdit, keepEdit } from '../messages/item/unfinished-edits';
import {
  type ChatView,
  closeSide,
  findToggled,
  hasRoomBeside,
  keepThread,
  openChat,
  opened,
  openThread,
  profileOpened,
  type SidePanel,
  sideClosed,
  tabShown,
  threadOpened,
  turnToFind,
  viewNow,
} from './view';

const FIND: SidePanel = { kind: 'find' };
const PROFILE: SidePanel = { kind: 'profile', person: { id: '103', name: 'Owen', avatar: '', email: '' } };
const THREAD = { id: '7' };
const MESSAGE = { id: THREAD.id } as ChatMessage;
const CHAT: ChatView = { open: { groupId: 1 }, tab: 'Chat' };

test.each<[string, ChatView, ChatView]>([
  [
    'another chat closes the thread and begins with the messages',
    opened({ ...CHAT, tab: 'Media', thread: THREAD, side: FIND, target: { id: '9' } }, { groupId: 2 }),
    { open: { groupId: 2 }, tab: 'Chat', side: FIND },
  ],
  [
    'the same chat stays as it is',
    opened({ ...CHAT, tab: 'Media' }, { groupId: 1 }),
    { ...CHAT, tab: 'Media' },
  ],
  [
    'files take the room of all panels',
    tabShown({ ...CHAT, thread: THREAD, side: PROFILE }, 'Media'),
    { ...CHAT, tab: 'Media', behind: THREAD },
  ],
  [
    'and give that of a thread back',
    tabShown({ ...CHAT, tab: 'Media', behind: THREAD }, 'Chat'),
    { ...CHAT, thread: THREAD },
  ],
  [
    'a thread of the list goes with the list',
    tabShown({ ...CHAT, tab: 'Threads', thread: THREAD }, 'Chat'),
    CHAT,
  ],
  [
    'a search takes the place of a thread',
    findToggled({ ...CHAT, tab: 'Pins', thread: THREAD }),
    { ...CHAT, side: FIND, behind: THREAD },
  ],
  ['and gives it back', sideClosed({ ...CHAT, side: FIND, behind: THREAD }), { ...CHAT, thread: THREAD }],
  [
    'but not in another chat',
    opened({ ...CHAT, side: FIND, behind: THREAD }, { groupId: 2 }),
    { open: { groupId: 2 }, tab: 'Chat', side: FIND },
  ],
  ['a search closes by the same key', findToggled({ ...CHAT, side: FIND }), CHAT],
  [
    'a thread of the list stays in its tab',
    threadOpened({ ...CHAT, tab: 'Threads', side: PROFILE }, THREAD),
    { ...CHAT, tab: 'Threads', thread: THREAD },
  ],
  [
    'a profile lies over a thread',
    profileOpened({ ...CHAT, thread: THREAD }, PROFILE),
    { ...CHAT, thread: THREAD, side: PROFILE },
  ],
])('%s', (_, view, expected) => {
  // toEqual passes over keys that hold undefined: closing a search with no thread behind it leaves
  // thread: undefined, and still equals CHAT.
  expect(view).toEqual(expected);
});

// The third value is the order of writing: '' stands for the field of the chat, THREAD.id for the
// reply. With the reply first, the message is later, so the thread is unasked and needs room; with
// the reply last it comes back even where it covers the chat.
test.each([
  ['beside a message that was begun since', true, [THREAD.id, ''], { isUnasked: true }],
  ['but not over it', false, [THREAD.id, ''], undefined],
  ['over one that was begun before', false, ['', THREAD.id], { isUnasked: false }],
])('a half-written reply is there again %s', (_, hasRoom, written, thread) => {
  vi.spyOn(hasRoomBeside, 'matches', 'get').mockReturnValue(hasRoom);
  // Only Date is faked; the loop moves it on by a second each time, so that no two drafts share a
  // time.
  vi.useFakeTimers({ toFake: ['Date'] });
  const field = document.body.appendChild(document.createElement('textarea'));
  onTestFinished(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
    field.remove();
  });
  field.focus();
  openChat({ groupId: 1 });
  // A draft alone brings nothing back: only the threads kept here are searched for one.
  keepThread({ groupId: 1 }, MESSAGE, []);
  for (const place of written) {
    vi.setSystemTime(Date.now() + 1000);
    field.value = `In ${place}`;
    writeDraft(draftKey(undefined, 1, place), field.value);
  }
  openChat({ groupId: 2 });
  openChat({ groupId: 1 });
  expect(viewNow().thread).toEqual(thread && expect.objectContaining(thread));
});

test('of several threads the one is there again in which somebody wrote last, though they looked at another since', () => {
  const field = document.body.appendChild(document.createElement('textarea'));
  vi.spyOn(hasRoomBeside, 'matches', 'get').mockReturnValue(true);
  onTestFinished(() => {
    vi.restoreAllMocks();
    field.remove();
  });
  field.dataset.chatInput = 'true';
  field.focus();
  const chat = { groupId: 4 };
  openChat(chat);
  for (const id of ['21', '22', '23']) keepThread(chat, { ...MESSAGE, id }, []);
  // 23 was kept last but has no draft. 21 is written after 22 and after the field of the chat, so
  // it wins and isUnasked is false.
  for (const place of ['', '22', '21']) {
    field.value = `In ${place}`;
    writeDraft(draftKey(undefined, 4, place), field.value);
  }
  openChat({ groupId: 2 });
  openChat(chat);
  expect(viewNow().thread).toMatchObject({ id: '21', isUnasked: false });

  // What is sent in another one is no reason to go on here.
  writeDraft(draftKey(undefined, 4, '22'), 'Yes');
  // Emptying the draft takes 22 out of the half-written ones, yet its time of writing still
  // counts: 21 comes back, but unasked.
  writeDraft(draftKey(undefined, 4, '22'), '');
  openChat({ groupId: 2 });
  openChat(chat);
  expect(viewNow().thread).toMatchObject({ id: '21', isUnasked: true });
});

test.each([
  ['for whoever was in the search', 'type', false],
  ['but not from a message that was begun since', 'data-chat-input', true],
])('the thread behind a search takes the caret again %s', (_, kind, isUnasked) => {
  const thread = document.body.appendChild(document.createElement('aside'));
  onTestFinished(() => thread.remove());
  thread.setAttribute('aria-label', 'Thread');
  const reply = thread.appendChild(document.createElement('textarea'));
  openChat({ groupId: 1 });
  // closeSide finds the field in two ways: as the active element while it has the focus, and
  // through leftField once it is blurred.
  for (const isByKey of [true, false]) {
    openThread(THREAD);
    // With the caret in the reply, the thread goes behind the search with isUnasked false; closing
    // changes that only for a field with data-chat-input outside the thread.
    reply.focus();
    turnToFind(true);
    const field = document.body.appendChild(document.createElement('input'));
    field.setAttribute(kind, 'search');
    field.focus();
    if (!isByKey) field.blur();
    closeSide();
    field.remove();
    expect(viewNow().thread).toMatchObject({ id: THREAD.id, isUnasked });
  }
});

test('the half-written edit of a reply is there again with its thread, until it is saved', () => {
  const field = document.body.appendChild(document.createElement('textarea'));
  onTestFinished(() => field.remove());
  field.focus();
  openChat({ groupId: 3 });
  keepThread({ groupId: 3 }, MESSAGE, [{ id: '8' }]);
  // Edits are looked up by the ids of the replies, so 8 has to be the id that was given to
  // keepThread.
  const edit = editKey('8', true);
  keepEdit(edit, { of: 'Tea', text: 'Tea and', ids: [] });
  noteField(edit);
  openChat({ groupId: 2 });
  openChat({ groupId: 3 });
  expect(viewNow().thread).toMatchObject({ id: THREAD.id, isUnasked: false });

  // The thread is still among the kept ones, but nothing in it is half-written any more.
  forgetEdit(edit);
  openChat({ groupId: 2 });
  openChat({ groupId: 3 });
  expect(viewNow().thread).toBeUndefined();
});

/**
 * Nothing is resized: the event only runs the listener, which looks at the active element and the
 * mocked matches.
 */
const narrow = (): unknown => hasRoomBeside.dispatchEvent(new Event('change'));

test.each<[string, string, (field: Element) => void, unknown]>([
  ['goes from over the message that is being written', 'div', narrow, undefined],
  ['goes from over the one in which somebody writes on', 'div', fireEvent.input, undefined],
  ['stays for whoever writes in it', 'aside', narrow, expect.anything()],
])('a thread without room %s', (_, place, act, thread) => {
  vi.spyOn(hasRoomBeside, 'matches', 'get').mockReturnValue(false);
  const panel = document.body.appendChild(document.createElement(place));
  onTestFinished(() => {
    vi.restoreAllMocks();
    panel.remove();
  });
  if (place === 'aside') panel.setAttribute('aria-label', 'Thread');
  const field = panel.appendChild(document.createElement('textarea'));
  field.dataset.chatInput = 'true';
  field.focus();
  // Opening leaves the thread there although the focus is in the field; only the event that act
  // sends can close it.
  openThread(THREAD);
  act(field);
  expect(viewNow().thread).toEqual(thread);
});
