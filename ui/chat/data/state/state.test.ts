import { expect, test } from 'vitest';
import type { DmConversation } from '../records/conversation';
import { dmConversationOf } from '../records/conversation';
import { type ChatMessage, rowKeyOf } from '../records/message';
import { mapSystemMessage } from '../records/system-message';
import { transformMessage } from '../records/transform-message';
import { type Change, type ChatState, chatIn, UNKNOWN_CHAT } from './chats';
import { chatRead, messageNoticed } from './contacts';
import {
  entry,
  happened,
  INES,
  inEveryOrder,
  message,
  OWEN,
  own,
  serverMessage,
  WITH_OWEN,
} from './fixtures';
import { deleted, edited, messageArrived, messageChanged, messageRead } from './messages';
import { accepted, failedIn, moved, withPending, written } from './outbox';
import { copiesFound, latestLoaded } from './pages';

const KEY = 'dm_dm_101_103';
const texts = (state: ChatState) => chatIn(state, KEY).timeline.map(({ message }) => message) ?? [];
const arrives = (given: ReturnType<typeof message>): Change =>
  messageArrived({ chat: WITH_OWEN, message: given, me: INES });
const answers = (id: string, given: ReturnType<typeof message>) => accepted(id, WITH_OWEN, given);

const dm = (given: object = {}): DmConversation =>
  dmConversationOf({ id: OWEN, name: 'Owen', last_message_time: '2026-03-02 09:05:00', ...given });
const notice = (id: number, given = {}): Change =>
  messageNoticed({
    chat: WITH_OWEN,
    me: INES,
    messageId: `${id}`,
    preview: `Message ${id}`,
    time: message(id).created_at,
    isUnread: true,
    ...given,
  });

test('a message that was sent stands once, in one row, whatever comes first of its answer, echo and notices', () => {
  const sent = own(7, 'Hello');
  const start = happened([written(entry('temp-1', 'Hello'))], { ...happened([]), conversations: [dm()] });
  const told = [answers('temp-1', sent), arrives(sent), arrives(sent), notice(7, { isUnread: false })];
  const [first, ...others] = inEveryOrder(told).map((order) => happened(order, start));
  expect(first?.outbox).toEqual([]);
  expect(first?.chats[0]?.timeline).toMatchObject([{ id: '7', rowKey: 'temp-1', message: 'Hello' }]);
  for (const other of others) expect(other).toEqual(first);
});

test('two messages with the same words stay two, in whatever order they are told of', () => {
  const start = happened([written(entry('temp-1', 'ok')), written(entry('temp-2', 'ok'))]);
  // The server took the second one first.
  const told = [
    answers('temp-1', own(8, 'ok')),
    answers('temp-2', own(7, 'ok')),
    arrives(own(7, 'ok')),
    arrives(own(8, 'ok')),
  ];
  for (const order of inEveryOrder(told)) {
    order.reduce((state, change) => {
      const next = change(state);
      const pending = next.outbox.filter(({ deliveredAs }) => !deliveredAs).length;
      expect(pending + texts(next).length).toBe(2);
      return next;
    }, start);
    const end = happened(order, start);
    expect(end.outbox).toEqual([]);
    expect(end.chats[0]?.timeline.map(({ id }) => id)).toEqual(['7', '8']);
  }
});

test.each([
  ['is told of before its answer', [arrives(own(8, 'ok')), answers('temp-2', own(8, 'ok'))]],
  ['is answered first', [answers('temp-2', own(8, 'ok')), arrives(own(8, 'ok'))]],
  [
    'is told of and never answered',
    [arrives(own(8, 'ok')), moved('temp-2', 'failed', { isUncertain: true })],
  ],
])('what was not sent stays when the same words are sent again: the message %s', (_, told) => {
  const failed = [written(entry('temp-1', 'ok')), moved('temp-1', 'failed', { isUncertain: true })];
  const state = happened([...failed, written(entry('temp-2', 'ok')), ...told]);
  // Each page of the chat has the message again.
  const found = (id: number) => copiesFound(WITH_OWEN, [own(id, 'ok')], INES);
  expect(found(8)(state).outbox).toMatchObject([{ id: 'temp-1', state: 'failed' }]);
  expect(found(7)(state).outbox).toEqual([]);
});

test.each([
  ['another own text', own(7, 'Later'), 'temp-1'],
  ["a colleague's message with the same words", message(7, { message: 'Hello' }), 'temp-1'],
  ['the same words of long ago', own(3, 'Hello'), 'temp-1'],
  ['the same words, written later on another device', own(11, 'Hello'), 'temp-1'],
  ['its own copy', own(7, 'Hello'), undefined],
])('%s leaves a failed message as it should', (_, arrival, left) => {
  const failed = entry('temp-1', 'Hello', { after: 5 });
  const uncertain = moved('temp-1', 'failed', { isUncertain: true });
  const state = happened([written(failed), uncertain, arrives(arrival)]);
  expect(state.outbox[0]?.id).toBe(left);
  expect(state.outbox[0]?.row.status).toBe(left && 'error');
});

test('a refused message is never taken for an old one with the same words, which comes with the page', () => {
  const refused = entry('temp-1', 'Hello', { after: undefined });
  const state = happened([written(refused), moved('temp-1', 'failed', {})]);
  expect(copiesFound(WITH_OWEN, [own(3, 'Hello')], INES)(state).outbox).toHaveLength(1);
});

test('what was not sent stands below the last message of then, whatever the clock of this computer says', () => {
  const rows = [message(5), message(6), message(9)];
  const failed = (id: string, after: number) => entry(id, id, { state: 'failed', after });
  const shown = withPending(rows, [failed('temp-1', 6), failed('temp-2', 6), failed('temp-3', 9)]);
  expect(shown.map(({ id }) => id)).toEqual(['5', '6', 'temp-1', 'temp-2', '9', 'temp-3']);
});

test('a request that fails after the copy has come leaves nothing to send again', () => {
  const changes = [
    written(entry('temp-1', 'Hello')),
    arrives(own(7, 'Hello')),
    moved('temp-1', 'failed', {}),
  ];
  expect(happened(changes).outbox).toEqual([]);
});

test('a message that is refused stays beside the same words, which came from another device meanwhile', () => {
  const refused = moved('temp-1', 'failed', { isUncertain: false });
  const state = happened([written(entry('temp-1', 'Hello')), arrives(own(7, 'Hello')), refused]);
  const shown = withPending(state.chats[0]?.timeline ?? [], state.outbox) as ChatMessage[];
  expect(shown.map((row) => [rowKeyOf(row), row.status])).toEqual([
    ['temp-1', 'error'],
    ['7', 'delivered'],
  ]);
});

test('messages stand in the order of the server, however they arrive', () => {
  const second = { created_at: message(6).created_at };
  const told = [message(5), message(6), message(7, second), message(8, second)].map(arrives);
  for (const order of inEveryOrder(told))
    expect(texts(happened(order))).toEqual(['Message 5', 'Message 6', 'Message 7', 'Message 8']);
});

test('a message stands once though its time is before that of an earlier one, and the last by time is shown', () => {
  const late = { created_at: message(9).created_at };
  const told = [message(5), message(6, late), message(7), message(6, late)];
  const start = { ...happened([]), conversations: [dm({ last_message_time: message(4).created_at })] };
  for (const order of inEveryOrder(told)) {
    const notices = order.map(({ id, created_at }) => notice(Number(id), { time: created_at }));
    const state = happened([...order.map(arrives), ...notices], start);
    expect(texts(state)).toEqual(['Message 5', 'Message 7', 'Message 6']);
    expect(state.conversations?.[0]).toMatchObject({ unreadCount: 3, lastMessageTime: late.created_at });
  }
});

test('a channel that was filled within one second is whole after it was loaded anew', () => {
  const created_at = '2026-03-02 09:00:00';
  const rows = (from: number, to: number) =>
    Array.from({ length: to - from + 1 }, (_, index) => serverMessage(from + index, { created_at }));
  const line = {
    type: 'system',
    message_type: 'group_created',
    message: 'Owen',
    actor: null,
    target_employee: null,
  };
  const timeline = [
    { ...mapSystemMessage({ ...line, id: 1, created_at }), id: 'system_local' },
    ...rows(1, 40).map((row) => transformMessage(row)),
  ];
  const page = { messages: rows(21, 41), hasMore: true, lines: [{ ...line, id: 1, created_at }] };
  const chat = { ...UNKNOWN_CHAT, latest: 'none', older: 'none', timeline } as const;
  const { older, timeline: now } = latestLoaded(chat, page, { groupId: 501 }, INES, 0);
  expect([older, now.length, now[0]?.type, now[1]?.id, now.at(-1)?.id]).toEqual([
    'none',
    42,
    'system',
    '1',
    '41',
  ]);
});

test('what is changed, taken back and read shows so, also when it is told of again', () => {
  const twice = (change: Change) => [change, change];
  const state = happened([
    ...[own(5, 'One'), own(6, 'Two'), message(7), own(8, 'Four')].map(arrives),
    ...twice(messageChanged(WITH_OWEN, '6', edited('Two!'))),
    ...twice(messageChanged(WITH_OWEN, '7', deleted)),
    messageChanged(WITH_OWEN, '7', edited('Not any more')),
  ]);
  expect(texts(state)).toEqual(['One', 'Two!', 'This message was deleted', 'Four']);
  const status = ({ chats }: ChatState) => chats[0]?.timeline.map((row) => 'status' in row && row.status);
  // Anyone who answers has read what was written before.
  expect(status(state)).toEqual(['read', 'read', 'delivered', 'delivered']);
  expect(status(happened([messageRead(WITH_OWEN, '8', INES)], state))?.at(-1)).toBe('read');
});

test('a message counts once, and only where the server has not counted it', () => {
  const list = (state: ChatState) => state.conversations?.map(({ name, unreadCount }) => [name, unreadCount]);
  const quiet = dm({ id: 104, name: 'Hana', last_message_time: '2026-03-02 09:06:30' });
  const start = { ...happened([]), conversations: [quiet, dm({ unread_count: 2 })] };
  for (const order of inEveryOrder([notice(4), notice(6), notice(7), notice(7)])) {
    const state = happened(order, start);
    expect(list(state)).toEqual([
      ['Owen', 4],
      ['Hana', undefined],
    ]);
    expect(state.conversations?.[0]?.lastMessageTime).toBe(message(7).created_at);
    expect(list(happened([chatRead(WITH_OWEN, INES), notice(7)], state))?.[0]).toEqual(['Owen', undefined]);
  }
});

test('what was not sent is found by its chat, also where it answers a message there', () => {
  const failed = entry('temp-1', 'Hello', { state: 'failed' });
  const { chat } = failed;
  const reply = entry('temp-2', 'Yes', { state: 'failed', chat: { ...chat, threadOf: '7' } });
  const elsewhere = entry('temp-3', 'No', { state: 'failed', chat: { groupId: 5 } });
  const ofTask = entry('temp-5', 'Done', { state: 'failed', chat: { groupId: 59, taskId: 9 } });
  const outbox = [failed, reply, elsewhere, entry('temp-4', 'On its way'), ofTask];
  expect(failedIn(outbox, chat)).toEqual([failed, reply]);
  expect(failedIn(outbox, { taskId: 9 })).toEqual([ofTask]);
});
