/*
 * Runs `useMessages` and `clearTaskChat` for one task's chat against served answers and checks
 * what is shown and what was sent. `beforeEach` refills `history`, from which `page` cuts its
 * answers, and `serve` hands back `sent`, the record of requests that the assertions read. A test
 * that needs another answer changes `history` or `answerSend` first. Time is faked, so effects of
 * an action show only after `settle` or an `act`.
 */
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { networkManager } from '../../core/network';
import { SilentRealtime } from '../../core/realtime/fixtures';
import { INES as EMPLOYEE, Refused, type SentRequest, serve, signedIn } from '../../core/session/fixtures';
import { createSession } from '../../core/session/session';
import type { ServerChatMessage } from './records/server';
import { INES, serverMessage } from './state/fixtures';
import { clearTaskChat, taskChatDetails } from './task-chats';
import { useMessages } from './use-messages';

/**
 * `vi.mock` is lifted above the imports, so its factory can only use a mock that was hoisted as
 * well.
 */
const { error } = vi.hoisted(() => ({ error: vi.fn() }));
vi.mock('../../core/toast', () => ({ toast: { error } }));

const TASK = 901;
const GROUP = 5901;
const CHAT = `/tasks/${TASK}/chat`;

/** What was said about the task, the oldest first. */
let history: ServerChatMessage[] = [];
let sent: SentRequest[] = [];
let answerSend: (body: Record<string, unknown>) => unknown;

/**
 * Answers the request recorded last, newest messages first. With 45 messages and 20 to a page,
 * page 1 holds 45 down to 26, page 3 holds 5 down to 1, and `last_page` is 3.
 */
function page() {
  const query = new URL(`http://server${sent.at(-1)?.path}`).searchParams;
  const [size, number] = [Number(query.get('per_page')), Number(query.get('page'))];
  const messages = history.toReversed().slice((number - 1) * size, number * size);
  const pagination = { current_page: number, last_page: Math.ceil(history.length / size) };
  return { status: true, data: { messages, pagination, unread_count: 0 } };
}

const settle = () => act(() => vi.advanceTimersByTimeAsync(1000));

async function open() {
  const inputs = { userId: INES, groupId: GROUP, taskId: TASK };
  const { result } = renderHook(() => useMessages(inputs), { wrapper: SilentRealtime });
  await settle();
  return {
    // Functions, because `result.current` is replaced with each render; a value taken once would
    // go stale.
    chat: () => result.current,
    numbers: () => result.current.messages.map(({ id }) => Number(id)),
    texts: () => result.current.messages.map(({ message }) => message),
  };
}

const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => from + index);
const requests = (method: string) => sent.filter((request) => request.method === method);

beforeEach(() => {
  localStorage.clear();
  vi.useFakeTimers();
  for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  error.mockClear();
  networkManager.destroy();
  history = range(1, 45).map((id) => serverMessage(id, { group_id: GROUP }));
  // The body is spread last, so the answer echoes what was sent. Number 70 lies above all of
  // `history`.
  answerSend = (body) => ({ status: true, data: serverMessage(70, { sender_id: INES, ...body }) });
  sent = serve({
    [CHAT]: { data: { group_id: GROUP } },
    [`${CHAT}/messages`]: page,
    [`${CHAT}/send`]: () => answerSend(sent.at(-1)?.body as Record<string, unknown>),
    [`${CHAT}/messages/45/reactions`]: () => new Refused(404, { message: 'This reaction is gone.' }),
    [`${CHAT}/clear-for-me`]: { status: true, data: { cleared_before_id: 40 } },
  });
  createSession().setAuth(signedIn(1, { employee: { ...EMPLOYEE, id: INES, company_id: 1 } }));
  // Module state such as the channels of opened tasks outlives a test, and is forgotten when the
  // workspace changes.
  fire('workspace:changed');
});
afterEach(async () => {
  cleanup();
  // After unmounting, timers still pending run out on the fake clock, before the real one returns.
  await vi.advanceTimersByTimeAsync(10_000);
  vi.useRealTimers();
});

test('the chat of a task is read page by page, and after a gap up to where it was', async () => {
  const { chat, numbers } = await open();
  expect([numbers(), chat().hasMore]).toEqual([range(26, 45), true]);
  await act(() => chat().loadMoreMessages());
  await act(() => chat().loadMoreMessages());
  expect([numbers(), chat().hasMore]).toEqual([range(1, 45), false]);
  // These three arrive without an event, so only the reading after `pusher:resumed` can bring
  // them.
  history = [...history, ...range(46, 48).map((id) => serverMessage(id, { group_id: GROUP }))];
  fire('pusher:resumed', {} as never);
  await settle();
  expect(numbers()).toEqual(range(1, 48));
  // Apart from the contacts, every request has to stay under the task's own path.
  expect(sent.filter(({ path }) => !path.startsWith(CHAT)).map(({ path }) => path)).toEqual([
    '/chat/contacts',
  ]);
});

test('a text and a voice note go out as the tasks take them, once', async () => {
  const { chat } = await open();
  await act(() => chat().sendMessage('hello'));
  await settle();
  const voice = { keyPath: 'VAVIRORORO/a/voice_1.webm', fileName: 'voice_1.webm', type: 'voice' } as const;
  await act(() => chat().sendMessage('', { ...voice, fileSize: 2048, durationSeconds: 7.9 }));
  await settle();
  // Only the scheme and the end of the address are fixed: the key path has to follow the host
  // unchanged.
  const file_url = expect.stringMatching(/^https:.*\/VAVIRORORO\/a\/voice_1\.webm$/);
  // 7.9 seconds go out as 7: the fraction is cut off, not rounded.
  const file = { type: 'voice', file_url, file_name: 'voice_1.webm', duration: 7 };
  expect(requests('POST').map(({ body }) => body)).toEqual([
    { message: 'hello', type: 'text' },
    { message: '', ...file, attachments: [file], file_size: 2048 },
  ]);
});

const TWO_FILES = {
  type: 'attachment',
  attachments: ['a.png', 'b.pdf'].map((fileName) => ({ keyPath: `k/${fileName}`, fileName, type: 'file' })),
} as const;

// With 422 the first request carries both files, then each file goes alone: three requests, with
// the text in the first two. With 403 it stays at one request, one failed message and one toast.
test.each([
  ['the server does not take together go one by one, the text with the first', 422, ['Look', 'Look', '']],
  ['were refused for another reason wait for "Resend"', 403, ['Look']],
])('files that %s', async (_, status, messages) => {
  // Each accepted file needs a number of its own, since a message whose id is already in the
  // timeline is not added again.
  let id = 70;
  answerSend = (body) =>
    (body.attachments as unknown[]).length > 1
      ? new Refused(status, { message: 'No' })
      : { status: true, data: serverMessage(id++, { sender_id: INES, ...body }) };
  const { chat } = await open();
  await act(() => chat().sendMessage('Look', TWO_FILES as never));
  await settle();
  expect(requests('POST').map(({ body }) => (body as { message: string }).message)).toEqual(messages);
  const failed = chat().messages.filter((message) => 'status' in message && message.status === 'error');
  expect([failed.length, error.mock.calls.length]).toEqual(status === 403 ? [1, 1] : [0, 0]);
});

test('a reaction that is gone already is taken off without a word', async () => {
  const users = [{ id: INES, name: 'Ines' }];
  // Numbers start at 1, so index 44 holds message 45, the one whose reactions path answers 404.
  history[44] = serverMessage(45, { reactions: [{ emoji: '👍', count: 1, reacted_by_me: true, users }] });
  const { chat } = await open();
  history[44] = serverMessage(45);
  await act(() => chat().removeReaction('45', '👍'));
  await settle();
  expect(chat().messages.at(-1)).toMatchObject({ id: '45', reactions: [] });
  expect(error).not.toHaveBeenCalled();
});

test('a cleared chat keeps what came after, and has nothing before it', async () => {
  const { chat, numbers } = await open();
  await act(() => clearTaskChat(TASK, GROUP, 'me'));
  // The answer clears up to and including 40. Older pages were still unread, yet nothing is left
  // to load.
  expect([numbers(), chat().hasMore]).toEqual([range(41, 45), false]);
  // Another channel's event: if it were taken for this chat, 45 would go too and the next check
  // would fail.
  act(() => fire('pusher:task_chat_cleared', { group_id: 7, cleared_before_id: 45 }));
  // Notes channel 5901 for task 901, as the next event names the task and not its channel.
  await act(() => taskChatDetails(TASK).queryFn());
  act(() => fire('pusher:task_chat_cleared', { task_id: TASK, cleared_before_id: 42 }));
  expect(numbers()).toEqual(range(43, 45));
  // The channel's number comes as a string here and must still match.
  act(() => fire('pusher:task_chat_cleared', { group_id: `${GROUP}`, cleared_before_id: 44 }));
  expect(numbers()).toEqual([45]);
});
