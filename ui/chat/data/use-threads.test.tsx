/*
 * Drives the thread hook against a small in-memory server and checks the texts and statuses it
 * shows. The served routes and `take` read and change the shared `replies`, `hasThread` and
 * `refusal`, so tests steer the server by assigning these. Events reach the hook in two ways:
 * `fire` sends window events, and `hear` speaks on the thread's own channel. Timers are fake, so
 * requests and delays move on only when a test calls `settle`.
 */
import { act, cleanup, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { networkManager } from '../../core/network';
import { PusherContext, type PusherContextValue } from '../../core/realtime/context';
import { INES as EMPLOYEE, Refused, type SentRequest, serve, signedIn } from '../../core/session/fixtures';
import { createSession } from '../../core/session/session';
import type { ServerChatMessage } from './records/server';
import { transformMessage } from './records/transform-message';
import { INES, OWEN, serverMessage } from './state/fixtures';
import { messageArrived } from './state/messages';
import { applyChange, chatStore } from './store';
import { useThreads } from './use-threads';

vi.mock('../../core/controls', () => ({ alertDialog: vi.fn(async () => {}) }));
vi.mock('../../core/toast', () => ({ toast: { error: vi.fn(), success: vi.fn() } }));

const PARENT = 41;
const THREAD = 7;

let replies: ServerChatMessage[] = [];
let hasThread = true;
let sent: SentRequest[] = [];
let refusal: Refused | undefined;
/**
 * Does nothing until the hook binds to the thread's channel; from then on it delivers events to
 * that handler.
 */
let hear: (event: string, payload: unknown) => void = () => {};

const thread = () => ({ id: THREAD, parent_message_id: PARENT, reply_count: replies.length });

/**
 * Plays the server taking a reply. A refusal returns before anything is stored, so a refused reply
 * leaves no trace in `replies`. Otherwise the thread exists from then on.
 */
function take(text?: string) {
  if (refusal) return refusal;
  hasThread = true;
  // Ids follow the number of replies: the first in an empty thread is 50, the next 51.
  const reply = serverMessage(50 + replies.length, {
    sender_id: INES,
    sender: { name: 'Ines' },
    message: text,
  });
  replies.push(reply);
  // `thread()` is called after the push, so its `reply_count` already includes the new reply.
  return { data: { thread: thread(), reply } };
}

const pusher = {
  pusher: {},
  subscribeToChannel: (name: string) => ({
    bind_global(heard: typeof hear) {
      // Other channels can be subscribed to as well, but only the thread's handler is kept. The
      // wrapping in `act` lets the state settle before the next assertion.
      if (name === `private-thread_${THREAD}`) hear = (event, payload) => act(() => heard(event, payload));
    },
    unbind_global() {},
  }),
  unsubscribeFromChannel() {},
} as unknown as PusherContextValue;
const wrapper = ({ children }: { children: ReactNode }) => (
  <PusherContext value={pusher}>{children}</PusherContext>
);

const settle = (ms = 1000) => act(() => vi.advanceTimersByTimeAsync(ms));

async function open() {
  const inputs = { userId: INES, conversationId: `dm_${INES}_${OWEN}`, parentMessageId: String(PARENT) };
  const { result } = renderHook(() => useThreads(inputs), { wrapper });
  await settle();
  return {
    panel: () => result.current,
    texts: () => result.current.threadMessages.map(({ message, status }) => `${message} ${status}`),
  };
}

/**
 * Marks of reading are also sent as POST, so they are left out when replies are counted.
 */
const posts = () => sent.filter(({ method, path }) => method === 'POST' && !path.endsWith('/read'));

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockReturnValue();
  localStorage.clear();
  networkManager.destroy();
  [replies, hasThread, refusal] = [[serverMessage(45), serverMessage(46)], true, undefined];
  // The text comes from the request being answered, the last in `sent`. It is named
  // `reply_message` when a thread is started and `message` when one is continued.
  const textOf = () => sent.at(-1)?.body as { message?: string; reply_message?: string };
  sent = serve({
    [`/chat/messages/${PARENT}/thread`]: () => ({
      data: hasThread ? { has_thread: true, thread: thread(), unread_count: 1 } : { has_thread: false },
    }),
    [`/chat/threads/${THREAD}/replies`]: () => {
      const page = Number(new URL(`http://server${sent.at(-1)?.path}`).searchParams.get('page'));
      // Pages hold 50 replies. For 120, page 3 is the slice from 100 to 150, which gives the last
      // 20, and `last_page` is 120 / 50 rounded up to 3.
      const data = replies.slice((page - 1) * 50, page * 50);
      return { data: { replies: { data, last_page: Math.ceil(replies.length / 50) } } };
    },
    '/chat/threads': () => take(textOf().reply_message),
    [`/chat/threads/${THREAD}/reply`]: () => take(textOf().message),
    '/chat/threads/replies/46': () => refusal,
  });
  createSession().setAuth(signedIn(1, { employee: { ...EMPLOYEE, id: INES, company_id: 1 } }));
  fire('workspace:changed');
  const parent = transformMessage(serverMessage(PARENT));
  // The parent has to be in the chat's timeline, since a test looks there for the thread's count
  // and id.
  applyChange(messageArrived({ chat: { conversationId: 'dm_101_103' }, message: parent, me: INES }));
});
afterEach(async () => {
  cleanup();
  // What is still scheduled runs out after unmounting while the timers are fake, so it cannot
  // spill into the next test.
  await vi.advanceTimersByTimeAsync(10_000);
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('two quick replies to a message make one thread, and stand once whatever tells of them', async () => {
  [replies, hasThread] = [[], false];
  const { panel, texts } = await open();
  // Both replies are sent in one go, before the server has given the thread an id.
  act(() => {
    void panel().sendReply('One');
    void panel().sendReply('Two');
  });
  // Nothing has been awaited since sending, so both stand in the list as sent ahead of the
  // server's answer.
  expect(texts()).toEqual(['One sent', 'Two sent']);
  await settle();
  // Only the first reply may start a thread. The second has to wait for its id and go there.
  expect(posts().map(({ path }) => path)).toEqual(['/chat/threads', `/chat/threads/${THREAD}/reply`]);
  // The server's own replies are now told of as events and must be matched with those already
  // listed.
  for (const reply of replies)
    act(() => fire('pusher:thread_reply', { parent_message_id: PARENT, reply: reply as object }));
  expect(texts()).toEqual(['One sent', 'Two sent']);
  expect(chatStore.getState().chats[0]?.timeline[0]).toMatchObject({ thread_count: 2, threadId: THREAD });
});

test('a refused reply keeps its text and goes out by "Retry"; a refused edit or deletion is taken back', async () => {
  const { panel, texts } = await open();
  refusal = new Refused(403);
  act(() => void panel().sendReply('Not lost'));
  act(() => void panel().editReply('46', 'Changed'));
  // The edit shows at once; the refusal comes later and brings back 'Message 46'.
  expect(texts()).toContain('Changed sent');
  await settle();
  act(() => void panel().deleteReply('46'));
  await settle();
  // Sorted because only the contents matter here, not the place of the failed reply.
  expect(texts().toSorted()).toEqual(['Message 45 sent', 'Message 46 sent', 'Not lost error']);
  refusal = undefined;
  const failed = panel().threadMessages.find(({ status }) => status === 'error');
  act(() => void panel().resendReply(failed?.id ?? ''));
  await settle();
  expect(texts()).toEqual(['Message 45 sent', 'Message 46 sent', 'Not lost sent']);
});

test('a reply with the words of an older one is not taken for it, also when it is written before the thread is there', async () => {
  // An older reply by the same person with the same text is on the server before the new one is
  // written.
  replies.push(serverMessage(47, { sender_id: INES, sender: { name: 'Ines' }, message: 'ok' }));
  const inputs = { userId: INES, conversationId: `dm_${INES}_${OWEN}`, parentMessageId: String(PARENT) };
  const { result } = renderHook(() => useThreads(inputs), { wrapper });
  refusal = new Refused(503);
  // There was no `settle` after rendering, so the reply is written before the thread has loaded.
  act(() => void result.current.sendReply('ok'));
  await settle(10_000);
  const ours = () => result.current.threadMessages.filter(({ message }) => message === 'ok');
  // Two rows are expected: reply 47 from the server, and the failed one. Matching by author and
  // text would have merged them and lost the failure.
  expect(ours().map(({ status }) => status)).toEqual(['sent', 'error']);
  refusal = undefined;
  act(() => void result.current.resendReply(ours()[1]?.id ?? ''));
  await settle(10_000);
  expect(ours().map(({ status }) => status)).toEqual(['sent', 'sent']);
});

test('a reply is shown in full, however it is told of', async () => {
  const { texts, panel } = await open();
  expect([panel().initialUnreadCount, panel().loading]).toEqual([1, false]);
  const [whole, unheard] = [47, 48].map((id) => serverMessage(id, { message: `The whole text of ${id}` }));
  const about = {
    type: 'thread_reply',
    parent_message_id: PARENT,
    thread_id: THREAD,
    message_preview: 'The…',
  };
  // Counts requests for the list of replies, to show whether an event led to another load.
  const asked = () => sent.filter(({ path }) => path.includes('/replies')).length;
  const before = asked();

  replies.push(whole as ServerChatMessage);
  act(() => {
    // The notification has only the shortened text, but the whole reply follows in the same step.
    // The full text must be shown without a further request.
    fire('pusher:thread_notification', { ...about, reply_id: 47, reply_count: 3 });
    fire('pusher:thread_reply', { ...about, reply_id: 47, reply_count: 3, reply: whole as object });
  });
  await settle();
  expect([texts().at(-1), asked()]).toEqual(['The whole text of 47 sent', before]);

  replies.push(unheard as ServerChatMessage);
  // Now the notification comes alone. Its preview must not stand in for the reply, whose whole
  // text is to be had from the replies route.
  act(() => fire('pusher:thread_notification', { ...about, reply_id: 48, reply_count: 4 }));
  await settle();
  expect(texts().slice(-2)).toEqual(['The whole text of 47 sent', 'The whole text of 48 sent']);
});

test('every page of a long thread is there, and follows what its channel tells', async () => {
  replies = Array.from({ length: 120 }, (_, index) => serverMessage(100 + index));
  const { panel, texts } = await open();
  expect(panel().threadMessages).toHaveLength(120);
  const reactor = { id: OWEN, name: 'Owen' };
  // Owen's reaction makes the count 1, and the employee's own toggle then makes it 2. The second
  // toggle takes back only their own, and the `removed` event takes Owen's, which leaves an empty
  // list.
  hear('thread_reaction', { reply_id: 101, action: 'added', reaction: { emoji: '👍' }, reactor });
  await act(() => panel().toggleReaction(101, '👍'));
  expect(panel().threadMessages[1]?.reactions).toMatchObject([{ count: 2, reacted_by_me: true }]);
  await act(() => panel().toggleReaction(101, '👍'));
  hear('thread_reaction', { reply_id: 101, action: 'removed', reactor });
  expect(panel().threadMessages[1]?.reactions).toEqual([]);
  hear('thread_reply_edited', { reply_id: 100, message: 'Edited' });
  hear('thread_reply_deleted', { reply_id: 102, reply_count: 119 });
  // The deleted reply keeps its place with a substitute text, so 102 is still third.
  expect(texts().slice(0, 3)).toEqual(['Edited sent', 'Message 101 sent', 'This message was deleted sent']);
});

test('replies that a gap has held back are read in the thread that is open', async () => {
  // Focus is fixed as true so that the result does not depend on the test environment.
  vi.spyOn(document, 'hasFocus').mockReturnValue(true);
  const { texts } = await open();
  const marks = () => sent.filter(({ path }) => path === `/chat/threads/${THREAD}/read`).length;
  const before = marks();
  // The reply is put on the server with no event of its own; only the resumed connection gives a
  // reason to look for it.
  replies.push(serverMessage(47, { message: 'Held back' }));
  act(() => fire('pusher:resumed', { reason: 'reconnect' }));
  await settle();
  expect(texts().at(-1)).toMatch(/^Held back/);
  // Opening the thread may have sent marks already, so the count is compared with the one before:
  // the reply found must add exactly one.
  expect(marks()).toBe(before + 1);
});
