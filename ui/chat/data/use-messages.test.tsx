/*
 * Runs the message hook and the list of conversations against a small made-up server and checks
 * what the window shows and which requests it sends. Tests change history to stand for what the
 * server has, and fire events to stand for what realtime tells; doing only one of the two makes
 * window and server differ on purpose. Requests are recorded in sent, where the server also looks
 * up what it was asked. Timers are fake, so answers and repeats come only when a test moves the
 * clock.
 */
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { networkManager } from '../../core/network';
import { SilentRealtime } from '../../core/realtime/fixtures';
import { INES as EMPLOYEE, Refused, type SentRequest, serve, signedIn } from '../../core/session/fixtures';
import { createSession } from '../../core/session/session';
import { toast } from '../../core/toast';
import { chatFocusState } from './focus';
import { isSystemMessage } from './records/message';
import type { ServerChatMessage } from './records/server';
import { chatUnread } from './state/contacts';
import { INES, OWEN, serverMessage } from './state/fixtures';
import { applyChange } from './store';
import { conversationOperations, useConversations } from './use-conversations';
import { useMessages } from './use-messages';

/**
 * Hoisted, because the factories of vi.mock run before the imports and one of them needs this
 * function.
 */
const { alertDialog } = vi.hoisted(() => ({ alertDialog: vi.fn(async () => {}) }));
vi.mock('../../core/controls', () => ({ alertDialog }));
vi.mock('../../core/toast', () => ({ toast: { error: vi.fn(), success: vi.fn() } }));

/** Everything in the chat with Owen, the oldest first. */
let history: ServerChatMessage[] = [];
let sent: SentRequest[] = [];
/**
 * Holds whole paths, which then answer 500, and the words edit and delete, which make the server
 * refuse that change of message 60.
 */
const refuse = new Set<string>();
/** The server says of every page that others follow, and after each message the first ones. */
let endless = false;

/**
 * Answers by the query: around a message with up to ten on either side, after an id with the next
 * ones, oldest first, and otherwise with a page of 20 counted from the newest. With 65 messages,
 * page 1 is 65 down to 46, and a jump to 12 gives 2 to 22.
 */
function read(path: string) {
  const query = new URL(`http://server${path}`).searchParams;
  const number = (name: string) => Number(query.get(name));
  if (query.has('around_message_id')) {
    const target = history.findIndex(({ id }) => id === number('around_message_id'));
    if (target < 0) return undefined;
    const messages = history.slice(Math.max(0, target - 10), target + 11);
    return {
      jump_mode: true,
      messages,
      has_older: target > 10,
      has_newer: target + 11 < history.length,
      target_message_id: number('around_message_id'),
    };
  }
  if (query.has('after_id')) {
    const limit = number('limit') || 15;
    const newer = history.filter(({ id = 0 }) => id > number('after_id'));
    const messages = endless ? history.slice(0, limit) : newer.slice(0, limit);
    return { cursor_mode: true, messages, has_more: endless || newer.length > limit };
  }
  const page = number('page');
  const data = history.toReversed().slice((page - 1) * 20, page * 20);
  const pages = { current_page: page, last_page: endless ? page + 1 : Math.ceil(history.length / 20) };
  return { messages: { data, ...pages }, system_messages: [], members: [], pinned_messages: [] };
}

/**
 * The handler is registered for a path without its query, so the query is taken from the request
 * recorded last. A target that history lacks becomes a 404.
 */
const answerOf = (path: string) => () => {
  if (refuse.has(path)) return new Refused(500);
  const data = read(sent.at(-1)?.path ?? '');
  return data ? { status: true, data } : new Refused(404);
};

const settle = () => act(() => vi.advanceTimersByTimeAsync(1000));

/**
 * What is returned as first was taken before any time passed, so it is the picture before the
 * server has answered. Going to another partner keeps the same hook mounted and only changes its
 * inputs.
 */
async function open(partner = OWEN) {
  const inputs = { userId: INES, conversationId: `dm_${INES}_${partner}` };
  const view = renderHook((given: typeof inputs) => useMessages(given), {
    wrapper: SilentRealtime,
    initialProps: inputs,
  });
  const first = view.result.current;
  await settle();
  return {
    ...view,
    first,
    go: async (to: number) => {
      view.rerender({ ...inputs, conversationId: `dm_${INES}_${to}` });
      await settle();
    },
    numbers: () => view.result.current.messages.map(({ id }) => Number(id)),
  };
}

const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => from + index);
const messagesOf = (path: string) => sent.filter((request) => request.path.startsWith(path));

beforeEach(() => {
  localStorage.clear();
  vi.useFakeTimers();
  for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  networkManager.destroy();
  refuse.clear();
  // The message with id n stands at index n - 1, so a test that changes history[59] changes
  // message 60.
  history = range(1, 65).map((id) => serverMessage(id));
  const contact = {
    id: OWEN,
    name: 'Owen',
    last_message: 'Message 65',
    last_message_time: history.at(-1)?.created_at,
  };
  sent = serve({
    '/chat/messages/103': answerOf('/chat/messages/103'),
    '/chat/messages/104': answerOf('/chat/messages/104'),
    '/chat/contacts': () => ({ data: { contacts: [contact], groups: [] } }),
    '/chat/messages/update/60': () => (refuse.has('edit') ? new Refused(403) : {}),
    '/chat/messages/delete/60': () => (refuse.has('delete') ? new Refused(403, { message: 'Too late' }) : {}),
  });
  createSession().setAuth(signedIn(1, { employee: { ...EMPLOYEE, id: INES, company_id: 1 } }));
  fire('workspace:changed');
});
afterEach(async () => {
  // Unmounted first and then given ten seconds, so that timers still waiting run out while the
  // clock is fake and do not reach into the next test.
  cleanup();
  await vi.advanceTimersByTimeAsync(10_000);
  vi.useRealTimers();
});

test('a chat that was seen before opens with its first picture and asks for nothing', async () => {
  const view = await open();
  expect([view.first.loading, view.first.messages]).toEqual([true, []]);
  expect(view.numbers()).toEqual(range(46, 65));
  await view.go(104);
  const before = sent.length;
  // Nothing is awaited after this: the messages have to be there with the render itself and not
  // only after an answer.
  view.rerender({ userId: INES, conversationId: `dm_${INES}_${OWEN}` });
  expect([view.result.current.loading, view.numbers()]).toEqual([false, range(46, 65)]);
  await settle();
  expect(sent).toHaveLength(before);
});

test('when a screen is tried again, its chats are loaded anew and unsent messages stay', async () => {
  const view = await open();
  // No path for sending is served, so this message does not get to the server.
  await act(() => view.result.current.sendMessage('Not sent yet'));
  view.unmount();
  // Loaded messages can be fetched again after this, but the unsent one exists only in the window
  // and has to outlast it.
  fire('answers:forget');
  const again = await open();
  expect([again.first.loading, again.first.messages]).toEqual([true, []]);
  expect(again.result.current.messages.at(-1)).toMatchObject({ message: 'Not sent yet' });
});

test('older pages join without a gap, also when many have come since, and a failed one can be asked for again', async () => {
  const view = await open();
  for (const id of range(66, 90)) {
    history.push(serverMessage(id));
    act(() =>
      fire('pusher:new_message', { conversation_id: 'dm_101_103', message: serverMessage(id) as object }),
    );
  }
  refuse.add('/chat/messages/103');
  await act(async () => void view.result.current.loadMoreMessages());
  // Time enough for the load to fail for good. hasMore has to stay true, or nobody could ask for
  // the older messages again.
  await act(() => vi.advanceTimersByTimeAsync(10_000));
  expect([view.numbers(), view.result.current.hasMore]).toEqual([range(46, 90), true]);
  refuse.clear();
  // The 25 newcomers have shifted the pages: page 2 is now 51 to 70 and holds nothing new. Pages
  // 3, 4 and 5 reach down to 31, 11 and 1, so three loads are enough only if page 2 is not spent
  // on one of them.
  for (let page = 0; page < 3; page++) {
    act(() => void view.result.current.loadMoreMessages());
    await settle();
  }
  expect([view.numbers(), view.result.current.hasMore]).toEqual([range(1, 90), false]);
});

test('a jump to what is no message of the chat leads nowhere, and whoever asked for it tells so', async () => {
  const view = await open();
  // The toast mock is shared by the whole file and would still hold the calls of earlier tests.
  vi.mocked(toast.error).mockClear();
  const jumped = view.result.current.jumpToMessage(999);
  await settle();
  expect(await jumped).toBeNull();
  expect(toast.error).not.toHaveBeenCalled();
});

test('messages far back stand alone until the way to the newest is complete', async () => {
  const view = await open();
  const jump = async () => {
    const jumped = view.result.current.jumpToMessage(12);
    await settle();
    return jumped;
  };
  expect(await jump()).toBe(12);
  expect(view.numbers()).toEqual(range(2, 22));
  // Message 66 must not be put right behind 22, as that would hide the gap between them. It goes
  // to the newest messages, which are kept apart from the ones on the screen.
  act(() =>
    fire('pusher:new_message', { conversation_id: 'dm_101_103', message: serverMessage(66) as object }),
  );
  history.push(serverMessage(66));
  expect([view.numbers(), view.result.current.hasNewer]).toEqual([range(2, 22), true]);
  expect(view.result.current.newest.at(-1)?.id).toBe('66');
  act(() => void view.result.current.loadMoreMessages());
  await settle();
  expect([view.numbers(), view.result.current.hasMore]).toEqual([range(1, 22), false]);

  // The place far back, with the older message loaded there, survives a visit to another chat.
  await view.go(104);
  await view.go(OWEN);
  expect(view.numbers()).toEqual(range(1, 22));

  await act(() => view.result.current.returnToLatest());
  expect([view.numbers(), view.result.current.isInJumpMode]).toEqual([range(46, 66), false]);

  await jump();
  // The jump shows 2 to 22 and the newest messages begin at 46, so 23 to 45 are missing. Once the
  // loaded pages close that gap, both stretches are one list and the jump mode ends by itself.
  for (let page = 0; page < 2; page++) {
    act(() => void view.result.current.loadNewerMessages());
    await settle();
  }
  expect([view.numbers(), view.result.current.isInJumpMode]).toEqual([range(2, 66), false]);
});

test('after a gap the open chat has what was written, changed and taken back, and the others ask again', async () => {
  const view = await open(104);
  await view.go(OWEN);
  // These changes are made on the server alone, with no event for them, as if they had happened
  // while the connection was gone.
  history[59] = serverMessage(60, { message: 'Changed', is_edited: true });
  history[60] = serverMessage(61, { is_deleted: true });
  history.push(...range(66, 190).map((id) => serverMessage(id)));
  act(() => fire('pusher:resumed', { reason: 'reconnect' }));
  await settle();
  expect(view.numbers()).toEqual(range(46, 190));
  // The list starts at 46, so positions 14 and 15 are messages 60 and 61.
  expect(view.result.current.messages.slice(14, 16).map(({ message }) => message)).toEqual([
    'Changed',
    'This message was deleted',
  ]);
  // Chat 104 was loaded before the gap but was not on the screen when the connection came back, so
  // its single request is made only when it is opened.
  const before = messagesOf('/chat/messages/104').length;
  await view.go(104);
  expect(messagesOf('/chat/messages/104')).toHaveLength(before + 1);
});

test('after a gap few requests bring a long chat up to date: its end at once, the rest when it is seen', async () => {
  const view = await open();
  for (let page = 0; page < 3; page++) {
    act(() => void view.result.current.loadMoreMessages());
    await settle();
  }
  expect(view.numbers()).toEqual(range(1, 65));
  await act(() => vi.advanceTimersByTimeAsync(20_000));
  history[9] = serverMessage(10, { is_deleted: true });
  const before = messagesOf('/chat/messages/103').length;
  act(() => fire('pusher:resumed', { reason: 'reconnect' }));
  await settle();
  // One request for the end of the chat, although four pages of it are loaded. Message 10 lies
  // outside that answer and keeps its old text for now.
  expect(messagesOf('/chat/messages/103').length - before).toBe(1);
  const textOf = (id: string) => view.result.current.messages.find((row) => row.id === id)?.message;
  expect(textOf('10')).toBe('Message 10');
  // Rows that come into view are renewed together: five ids cost one request, which makes two
  // since the gap.
  await act(() => view.result.current.renew(['8', '9', '10', '11', '12']));
  expect(textOf('10')).toBe('This message was deleted');
  expect([view.numbers(), messagesOf('/chat/messages/103').length - before]).toEqual([range(1, 65), 2]);
});

test('a server that promises more and brings nothing is asked once', async () => {
  const view = await open();
  // The 20 messages that are left are on the screen already, so page 2 comes back empty while
  // last_page still promises a page 3.
  history = history.slice(-20);
  endless = true;
  for (let time = 0; time < 5; time++) {
    act(() => void view.result.current.loadMoreMessages());
    await settle();
  }
  // One request opened the chat and one asked for older messages; the other four calls sent
  // nothing.
  expect([view.result.current.hasMore, messagesOf('/chat/messages/103').length]).toEqual([false, 2]);

  // Emptied in place, because the server goes on recording into this very array.
  sent.length = 0;
  act(() => fire('pusher:resumed', { reason: 'reconnect' }));
  await settle();
  // Each answer is the beginning of history again and promises more, so catching up would go on
  // without end if it trusted has_more alone.
  expect(sent.filter(({ path }) => path.includes('after_id')).length).toBe(2);
  // The flag is not reset before a test, so it would otherwise stay on for the next one.
  endless = false;
});

test('below messages far back a server that gives the same again is asked no more', async () => {
  const view = await open();
  act(() => void view.result.current.jumpToMessage(10));
  await settle();
  endless = true;
  sent.length = 0;
  // The jump to 10 has loaded 1 to 20, and the server now repeats the beginning of history. An
  // answer without news has to end the asking, whatever has_more says.
  for (let time = 0; time < 5; time++) {
    act(() => void view.result.current.loadNewerMessages());
    await settle();
  }
  expect([view.result.current.hasNewer, messagesOf('/chat/messages/103').length]).toEqual([false, 1]);
  endless = false;
});

test('what a gap has held back is read once it is seen, though the lists have not heard of it', async () => {
  vi.spyOn(document, 'hasFocus').mockReturnValue(true);
  await open();
  // Only the server has these three, and no event tells of them one by one. The last is the
  // employee's own and so gets no mark, while the other two get one each.
  history.push(serverMessage(66), serverMessage(67), serverMessage(68, { sender_id: INES }));
  act(() => fire('pusher:resumed', { reason: 'reconnect' }));
  await settle();
  expect(sent.filter(({ path }) => path.endsWith('/read')).map(({ path }) => path)).toEqual([
    '/chat/messages/66/read',
    '/chat/messages/67/read',
  ]);
});

test('a chat that could not be loaded is there after the gap', async () => {
  refuse.add('/chat/messages/103');
  const view = await open();
  await act(() => vi.advanceTimersByTimeAsync(10_000));
  expect(view.result.current.error).toBe('Failed to load messages');
  refuse.clear();
  act(() => fire('pusher:resumed', { reason: 'reconnect' }));
  await settle();
  expect([view.result.current.error, view.numbers()]).toEqual([null, range(46, 65)]);
});

test('a chat that could not be loaded is asked for again while it is on the screen, and what is there stays', async () => {
  refuse.add('/chat/messages/103');
  const view = await open();
  // A single message told by an event does not make the chat loaded: 64 is shown, and the error
  // stays beside it.
  act(() =>
    fire('pusher:new_message', { conversation_id: 'dm_101_103', message: serverMessage(64) as object }),
  );
  await act(() => vi.advanceTimersByTimeAsync(30_000));
  expect([view.result.current.error, view.numbers()]).toEqual(['Failed to load messages', [64]]);
  refuse.clear();
  // No reconnect is told here, so the chat has to ask again by itself within these 15 seconds.
  await act(() => vi.advanceTimersByTimeAsync(15_000));
  expect([view.result.current.error, view.numbers()]).toEqual([null, range(46, 65)]);
});

test('a chat that is loaded after a gap, while another gap comes, catches up with every later one', async () => {
  refuse.add('/chat/messages/103');
  const view = await open();
  await act(() => vi.advanceTimersByTimeAsync(10_000));
  refuse.clear();
  // In the first round the failed chat is loaded while a second gap is told. The second round
  // makes sure that nothing left over from this keeps the chat from catching up: 66 is on the
  // server and no event brings it.
  for (const last of [65, 66]) {
    if (last > 65) history.push(serverMessage(last));
    act(() => fire('pusher:resumed', { reason: 'reconnect' }));
    act(() => fire('pusher:resumed', { reason: 'reconnect' }));
    await settle();
    expect(view.numbers()).toEqual(range(46, last));
  }
});

test('a gap that comes while the chat catches up with another one is caught up with as well', async () => {
  const view = await open();
  // No time passes between the two signals, so the second one finds the first catching up still
  // under way. Message 66 is written in between and must not be missed.
  act(() => fire('pusher:resumed', { reason: 'reconnect' }));
  history.push(serverMessage(66));
  act(() => fire('pusher:resumed', { reason: 'reconnect' }));
  await settle();
  expect(view.numbers()).toEqual(range(46, 66));
});

test('what happens while an answer is under way is not lost with it', async () => {
  const view = renderHook(() => useMessages({ userId: INES, conversationId: 'dm_101_103' }), {
    wrapper: SilentRealtime,
  });
  // The first answer is still awaited here, and history knows neither the edit of 65 nor message
  // 66. The answer therefore has to be merged with what was heard, or it would bring back the old
  // text and drop 66.
  act(() => {
    fire('pusher:new_message', { conversation_id: 'dm_101_103', message: serverMessage(66) as object });
    fire('pusher:message_edited', { conversation_id: 'dm_101_103', message_id: 65, new_content: 'Changed' });
  });
  await settle();
  expect(view.result.current.messages.slice(-2).map(({ message }) => message)).toEqual([
    'Changed',
    'Message 66',
  ]);
});

test('in the open chat, what comes while its end is on the screen is read; what comes below the screen is unread', async () => {
  await open();
  const list = renderHook(() => useConversations(), { wrapper: SilentRealtime });
  await settle();
  vi.spyOn(document, 'hasFocus').mockReturnValue(true);
  chatFocusState.setOpenChat(null, 'dm_101_103');
  // Gives the unread count that the list shows after one more message. The contact comes without
  // unread_count, so undefined means that nothing has been counted yet.
  const unreadAfter = (id: number, isAtBottom: boolean) => {
    chatFocusState.setChatAtBottom(isAtBottom);
    const message = serverMessage(id) as object;
    act(() => fire('pusher:incoming_message', { conversation_id: 'dm_101_103', sender_id: OWEN, message }));
    return list.result.current.conversations[0]?.unreadCount;
  };
  expect([unreadAfter(66, true), unreadAfter(67, false)]).toEqual([undefined, 1]);
  // The focus is shared by all tests of the file, so the open chat is taken back here.
  chatFocusState.setOpenChat();
  chatFocusState.setChatAtBottom(true);
});

test('the server hears that a chat was read, unless loading it has told so of every message', async () => {
  await open();
  renderHook(() => useConversations(), { wrapper: SilentRealtime });
  await settle();
  const marks = () => sent.filter(({ path }) => path.includes('read')).map(({ path }) => path);
  // Makes the chat unread in the window only and then reads it, so that any request seen
  // afterwards comes from the reading.
  const read = async () => {
    act(() => {
      applyChange(chatUnread({ conversationId: 'dm_101_103' }, INES));
      conversationOperations.markAsRead(OWEN, false);
    });
    await settle();
  };
  await read();
  // The server gave out all these messages when the chat was loaded and has them for read, so
  // there is nothing to tell.
  expect(marks()).toEqual([]);
  act(() =>
    fire('pusher:new_message', { conversation_id: 'dm_101_103', message: serverMessage(66) as object }),
  );
  await read();
  // One message by one: the mark for conversations of two would stand for all of them.
  expect(marks()).toEqual(['/chat/messages/66/read']);
  // Message 66 has been told of already, so reading the chat once more adds no second mark.
  await read();
  expect(marks()).toHaveLength(1);
});

test('a refused change is taken back to what the server has', async () => {
  history[59] = serverMessage(60, { sender_id: INES, message: 'Mine' });
  const view = await open();
  const row = () => view.result.current.messages.find(({ id }) => id === '60');
  refuse.add('edit');
  const answers: Promise<boolean>[] = [];
  // Both edits start before either is answered, and the later text shows at once. When both are
  // refused, the row has to return to Mine; going back to what stood before the second edit would
  // leave One, which the server never accepted.
  act(() => {
    for (const text of ['One', 'Two']) answers.push(view.result.current.editMessage('60', text));
  });
  expect(row()).toMatchObject({ message: 'Two', is_edited: true });
  await settle();
  expect(row()).toMatchObject({ message: 'Mine', is_edited: false });
  expect(await Promise.all(answers)).toEqual([false, false]);

  refuse.add('delete');
  act(() => void view.result.current.deleteMessage('60'));
  // Checked before any time passes: the row counts as deleted at once, and the refusal brings it
  // back afterwards.
  expect(row()).toMatchObject({ is_deleted: true });
  await settle();
  expect(row()).toMatchObject({ message: 'Mine', is_deleted: false });
  // The reason comes from the body of the refusal, so the employee reads the server's own words.
  expect(alertDialog).toHaveBeenCalledWith({ title: 'Error deleting message: Too late' });
});

test('a row is a new one only when it changed, and so is the list of conversations', async () => {
  const view = await open();
  const list = renderHook(() => useConversations(), { wrapper: SilentRealtime });
  await settle();
  const [rows, conversations] = [view.result.current.messages, list.result.current.conversations];
  act(() =>
    fire('pusher:message_edited', { conversation_id: 'dm_101_103', message_id: 60, new_content: 'New' }),
  );
  // Compared by identity and not by content: a row that did not change has to be the same object
  // as before, so that its component need not render again.
  const changed = view.result.current.messages.filter((row) => !rows.includes(row));
  expect(changed.map((row) => !isSystemMessage(row) && row.message)).toEqual(['New']);
  // Message 60 is not the last one of the chat, so its edit changes nothing in the list, and even
  // the array has to be the same.
  expect(list.result.current.conversations).toBe(conversations);
  act(() => fire('pusher:resumed', { reason: 'reconnect' }));
  await settle();
  // The answer after the gap brings the rows as fresh objects with equal content. All but message
  // 60 must still be the objects from the start.
  expect(view.result.current.messages.filter((row) => !rows.includes(row))).toHaveLength(1);
});
