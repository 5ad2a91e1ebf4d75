import { beforeEach, expect, test, vi } from 'vitest';
import { fire, type WindowEvents } from '../../../core/events';
import { networkManager } from '../../../core/network';
import { INES as EMPLOYEE, Refused, type SentRequest, serve, signedIn } from '../../../core/session/fixtures';
import { createSession } from '../../../core/session/session';
import { leaveWorkspace } from '../../../core/window/leaving';
import { loadLatest } from '../loading';
import { deleteMessage } from '../message-changes';
import type { ServerChatMessage } from '../records/server';
import { transformMessage } from '../records/transform-message';
import { CHANNEL, INES, serverMessage, WITH_OWEN } from '../state/fixtures';
import { messageArrived } from '../state/messages';
import { withPending } from '../state/outbox';
import { applyChange, chatStore } from '../store';
import { deliver, openOutbox, resend, sendToChat } from '.';
import { followSent } from './sent';

/**
 * `vi.mock` is lifted above the imports, so a mock that its factory uses has to be made by
 * `vi.hoisted`, or it would not exist yet.
 */
const { toastError } = vi.hoisted(() => ({ toastError: vi.fn() }));
vi.mock('../../../core/toast', () => ({ toast: { error: toastError } }));
/**
 * Answers "no" unless told otherwise: where leaving has to ask, the workspace is not left.
 */
const { confirmDialog } = vi.hoisted(() => ({ confirmDialog: vi.fn(async () => false) }));
vi.mock('../../../core/controls', async (original) => ({ ...(await original<object>()), confirmDialog }));

const COMPANY = 1;
let sent: SentRequest[] = [];
/** What the server has, and how it answers the next sends. */
let stored: ServerChatMessage[] = [];
/**
 * Taken from the front, one for each send request; once empty, sends are accepted. A `Refused`
 * stores nothing. The three words all store the message: 'lost' then fails the request, 'slow'
 * answers after a second, 'wordless' answers without the message.
 */
let refusals: (Refused | 'lost' | 'slow' | 'wordless')[] = [];

/**
 * Numbers follow from what is stored: the first message gets 20, the next 21. Tests rely on these
 * numbers.
 */
function accept(body: { message?: string; group_id?: number; receiver_id?: number }) {
  const created_at = new Date().toISOString();
  const sender = { sender_id: INES, sender: { name: 'Ines' } };
  // The body comes last, so the text and the receiver of the request replace those of the fixture.
  const message = serverMessage(20 + stored.length, { ...sender, created_at, ...body });
  stored.push(message);
  return { status: true, data: message };
}

const enter = (company_id: number) =>
  createSession().setAuth(signedIn(company_id, { employee: { ...EMPLOYEE, id: INES, company_id } }));

/**
 * With 0 it still runs what is due now and lets promises go on, which is enough for a first
 * request to leave.
 */
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);

async function goOnline(online: boolean): Promise<void> {
  networkManager.state.setState(online);
  await pass(10);
}

/** The window is opened again: what it knew is gone, what it stored is not. */
async function restart(): Promise<void> {
  // The event has to come before `openOutbox`: first the window forgets, then it reads
  // localStorage, which is left alone here.
  fire('workspace:changed');
  openOutbox();
  await pass();
}

const write = (text: string, chat = WITH_OWEN as typeof WITH_OWEN | typeof CHANNEL) =>
  sendToChat(chat, { id: INES }, text);
/**
 * Lists attempts, not arrivals: a text that was refused twice and then taken appears three times.
 */
const texts = (path: string) =>
  sent.filter((request) => request.path === path).map(({ body }) => (body as { message: string }).message);
/**
 * A row that is on its way reads 'sent', one that waits for the network 'queued', and one that
 * failed 'error'.
 */
const rows = () => chatStore.getState().outbox.map(({ row }) => [row.message, row.status]);

beforeEach(async () => {
  vi.useFakeTimers();
  networkManager.destroy();
  networkManager.state.setState(true);
  for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  localStorage.clear();
  toastError.mockReset();
  [stored, refusals] = [[], []];
  const answer = () => {
    const refusal = refusals.shift();
    // Leaves before `accept`, so a refused message is nowhere on the server.
    if (refusal instanceof Refused) return refusal;
    // Stored before the answer is chosen: with 'lost' the server has the message although the
    // sender sees a failure.
    const accepted = accept(sent.at(-1)?.body as object);
    // The third argument of `setTimeout` is handed to `resolve`, so the answer arrives after 1000
    // ms.
    if (refusal === 'slow') return new Promise((resolve) => setTimeout(resolve, 1000, accepted));
    // The error that `fetch` gives when the connection breaks, as opposed to an answer with a bad
    // status.
    if (refusal === 'lost') throw new TypeError('Failed to fetch');
    return refusal === 'wordless' ? { status: true, data: { message: 'Sent' } } : accepted;
  };
  // The history of the direct chat is a function, so each load sees what is stored by then. That
  // of the channel is refused, which means a copy there can only come through `messageArrived`.
  sent = serve({
    '/chat/send': answer,
    '/chat/group/send': answer,
    '/chat/get-users-by-group/501': { data: [{ id: 103, name: 'Owen Treharne' }] },
    '/chat/messages/103': () => ({ data: { cursor_mode: true, messages: stored, has_more: false } }),
    '/chat/group/messages/501': () => new Refused(403),
  });
  createSession().setAuth(signedIn(COMPANY, { employee: { ...EMPLOYEE, id: INES, company_id: COMPANY } }));
  await restart();
});

test('messages go out in their order within a chat, and none waits for another chat', async () => {
  for (const text of ['One', 'Two', 'Three']) write(text);
  write('Elsewhere', CHANNEL);
  // Checked before any time passes: the rows are there as soon as `sendToChat` returns.
  expect(rows().map(([, status]) => status)).toEqual(['sent', 'sent', 'sent', 'sent']);
  await pass();
  // Only the first message of each chat has left: "Two" waits for the answer to "One", while
  // "Elsewhere" does not.
  expect(sent.slice(0, 2).map(({ path }) => path)).toEqual(['/chat/send', '/chat/group/send']);
  await pass(100);
  expect(texts('/chat/send')).toEqual(['One', 'Two', 'Three']);
  expect(rows()).toEqual([]);
});

test.each([
  ['once they are sent', ['One', 'Two'], [1, 0]],
  ['only where the employee wants it before that', ['One', 'Two', 'Three', 'Four'], [0, 1]],
])('the workspace of messages on a slow line is left %s', async (_, messages, expected) => {
  // Each answer takes a second and a chat sends one message at a time, so two messages need 2 s
  // and four need 4 s.
  refusals = messages.map(() => 'slow');
  for (const text of messages) write(text);
  const [leave, close] = [vi.fn(), vi.fn()];
  void leaveWorkspace(leave);
  const closing: WindowEvents['window:closing'] = {};
  fire('window:closing', closing);
  // `sent` is filled in by a listener while the event is fired; closing can wait for that promise.
  void closing.sent?.then(close);
  await pass(1500);
  expect([leave, close].map(({ mock }) => mock.calls.length)).toEqual([0, 0]);
  // Now at 3.5 s. Two messages are through, so the workspace is left without a question. Of four,
  // one is still out: the employee is asked, and the mocked "no" keeps the workspace. Closing goes
  // on in both cases.
  await pass(2000);
  expect([leave.mock.calls.length, confirmDialog.mock.calls.length]).toEqual(expected);
  expect(close).toHaveBeenCalledOnce();
  // Lets the fourth answer, due at 4 s, arrive before the test ends.
  await pass(1000);
});

test('what is written without a network waits for it, also through a restart', async () => {
  await goOnline(false);
  write('One');
  write('Two');
  await pass(10_000);
  await restart();
  expect([rows(), sent]).toEqual([
    [
      ['One', 'queued'],
      ['Two', 'queued'],
    ],
    [],
  ]);
  // Two outages make three attempts for "One", and "Two" leaves only after the last of them. No
  // toast appears, as the message gets through in the end.
  refusals = [new Refused(503), new Refused(503)];
  await goOnline(true);
  await pass(60_000);
  expect(texts('/chat/send')).toEqual(['One', 'One', 'One', 'Two']);
  expect([rows(), toastError.mock.calls]).toEqual([[], []]);
});

test('a colleague hears of a message in which the field did not know their name yet, once also if the answer was lost', async () => {
  refusals = ['lost'];
  write('Ask @owen treharne, not `@Owen`', CHANNEL);
  // The names are replaced by code that is imported on demand, and advancing the clock alone does
  // not wait for an import.
  await vi.waitFor(() => expect(texts('/chat/group/send')).toEqual(['Ask @103, not `@Owen`']));
  const message = transformMessage(stored[0] as ServerChatMessage);
  applyChange(messageArrived({ chat: CHANNEL, message, me: INES }));
  await pass(10_000);
  expect(rows()).toEqual([]);
});

test('a message to nobody says that it was not sent', async () => {
  // The id names no partner, so `post` throws before it makes a request, and `sent` stays empty.
  write('Hello', { conversationId: 'dm_101_' });
  await pass(10_000);
  expect([rows(), sent]).toEqual([[['Hello', 'error']], []]);
  expect(toastError).toHaveBeenCalledTimes(1);
});

test('a refused message can be deleted, for good', async () => {
  refusals = [new Refused(403)];
  write('Sent by mistake');
  await pass();
  expect(rows()).toEqual([['Sent by mistake', 'error']]);
  await deleteMessage(WITH_OWEN, chatStore.getState().outbox[0]?.id ?? '');
  expect(rows()).toEqual([]);
  // Shows that the entry has left the storage too; otherwise the restart would bring it back.
  await restart();
  expect(rows()).toEqual([]);
});

test('a refused message says why, outlives a restart and goes out by "Retry"', async () => {
  refusals = [new Refused(422, { errors: { message: ['Too long.'], group: ['Closed.'] } })];
  write('One');
  await pass(100);
  expect(toastError.mock.calls).toEqual([['Failed to send message', 'Too long.; Closed.']]);
  await restart();
  expect(rows()).toEqual([['One', 'error']]);
  resend(chatStore.getState().outbox[0]?.id ?? '');
  await pass(100);
  expect([rows(), stored.length]).toEqual([[], 1]);
  await restart();
  expect(rows()).toEqual([]);
});

test.each([
  ['goes out with the next one', 1, []],
  ['is left to the employee where that ends with it as well', 2, [['One', 'error']]],
])('a message that meets the end of the session %s', async (_, times, left) => {
  // Each 401 uses up one session. After one, the next sign-in sends the message; after two, it is
  // left as an error, and the second round of the loop shows that no further attempt follows.
  refusals = Array(times).fill(new Refused(401));
  write('One');
  await pass(2000);
  for (const _ of 'ab') {
    enter(COMPANY);
    await restart();
    await pass(10_000);
  }
  // `2 - times` gives one stored message after one 401 and none after two.
  expect([rows(), stored.length, refusals]).toEqual([left, 2 - times, []]);
});

test('a message that may have been heard is looked for before it is sent again', async () => {
  const known = transformMessage(serverMessage(5));
  applyChange(messageArrived({ chat: WITH_OWEN, message: known, me: INES }));
  refusals = ['lost'];
  write('One');
  await pass(100);
  expect(rows()).toEqual([['One', 'error']]);
  // The server already has the message, so "Retry" has to find that copy. A second request would
  // make `stored` two long.
  resend(chatStore.getState().outbox[0]?.id ?? '');
  await pass(10_000);
  expect([rows(), stored.length]).toEqual([[], 1]);
});

test('a message of which only the answer was lost is not called a failure once it has arrived', async () => {
  refusals = ['lost', 'lost'];
  write('One');
  await pass(100);
  // The copy comes after the row has turned to 'error' but before the employee is told, so the
  // toast is never shown.
  applyChange(
    messageArrived({ chat: WITH_OWEN, message: transformMessage(stored[0] as ServerChatMessage), me: INES }),
  );
  await pass(10_000);
  expect([rows(), toastError.mock.calls]).toEqual([[], []]);
  // The counterpart: no copy of "Two" arrives, so its failure is reported after all.
  write('Two');
  await pass(10_000);
  expect(toastError).toHaveBeenCalledTimes(1);
});

test('a message without an answer stays unsent beside the same words, which were written on another device', async () => {
  refusals = [new Refused(500)];
  write('ok');
  await pass(10_000);
  // Put on the server without a request, as if another device had written it. Were it taken for
  // the failed message, the row would vanish and "Retry" would have nothing to send.
  accept({ message: 'ok', receiver_id: 103 });
  await loadLatest(WITH_OWEN);
  expect(rows()).toEqual([['ok', 'error']]);
  resend(chatStore.getState().outbox[0]?.id ?? '');
  await pass(10_000);
  expect([rows(), stored.length]).toEqual([[], 2]);
});

test('a message that is refused while its chat loads is not taken for an earlier one with its words', async () => {
  accept({ message: 'ok', receiver_id: 103 });
  refusals = [new Refused(500)];
  // Not awaited, so that the load, which brings the earlier "ok", is still under way when the new
  // one is written and refused.
  void loadLatest(WITH_OWEN);
  write('ok');
  await pass(100);
  expect(rows()).toEqual([['ok', 'error']]);
});

test('nothing goes out for another company, and what was not sent is still there after a week', async () => {
  refusals = [new Refused(403)];
  write('One');
  await pass(100);
  enter(2);
  await restart();
  expect(rows()).toEqual([]);
  enter(COMPANY);
  await restart();
  vi.setSystemTime(Date.now() + 7 * 86_400_000);
  await restart();
  expect(rows()).toEqual([['One', 'error']]);
});

test('a message of another window leaves this one when that has sent it', async () => {
  await goOnline(false);
  write('One');
  const [entry] = chatStore.getState().outbox;
  const key = Object.keys(localStorage).find((name) => name.endsWith(entry?.id ?? '')) ?? '';
  // A browser sends `storage` events only to the other windows, so the test dispatches them itself
  // to play one.
  const tell = (newValue: string | null) =>
    window.dispatchEvent(new StorageEvent('storage', { key, newValue, storageArea: localStorage }));
  const message = serverMessage(9, { sender_id: INES, message: 'One' });
  // By the time this window hears of it, the other has sent and forgotten it.
  localStorage.removeItem(key);
  tell(JSON.stringify({ ...entry, state: 'sending' }));
  // Hearing of an entry must not write it back, or it would return to the storage after its sender
  // had removed it.
  expect(localStorage.getItem(key)).toBeNull();
  // Its copy has come there, and not here yet.
  tell(JSON.stringify({ ...entry, state: 'sending', deliveredAs: '9' }));
  const { outbox } = chatStore.getState();
  // `deliveredAs` alone does not hide the row: message 9 is not in this timeline yet, and the text
  // would disappear for a moment.
  expect(withPending([], outbox)).toMatchObject([{ message: 'One' }]);
  tell(JSON.stringify({ entry, message }));
  tell(null);
  expect(rows()).toEqual([]);
  // The copy keeps the id of the entry as its row key, so it takes the place of the pending row.
  expect(chatStore.getState().chats[0]?.timeline).toMatchObject([{ id: '9', rowKey: entry?.id }]);
});

test('a message of which another window has found the copy stays here until that has come', async () => {
  await loadLatest(WITH_OWEN);
  refusals = ['lost'];
  write('One');
  await pass(100);
  // Collects how many rows the chat shows at every change of the store. A 0 would mean that the
  // entry went before its copy came.
  const lengths = new Set<number>();
  const stop = chatStore.subscribe(({ chats, outbox }) => {
    lengths.add(withPending(chats[0]?.timeline ?? [], outbox).length);
  });
  const key = Object.keys(localStorage).find((name) => name.includes('message_')) ?? '';
  localStorage.removeItem(key);
  window.dispatchEvent(new StorageEvent('storage', { key, newValue: null, storageArea: localStorage }));
  await pass(100);
  stop();
  expect([rows(), chatStore.getState().chats[0]?.timeline]).toMatchObject([[], [{ message: 'One' }]]);
  expect(lengths).not.toContain(0);
});

test('a message is told of also where the server does not say what it made of it', async () => {
  const told: object[] = [];
  const stop = followSent((message) => told.push(message));
  refusals = ['wordless'];
  write('Hello');
  await pass(20_000);
  // The answer held no number, so 20 can only come from the copy in the chat's history.
  expect([told, rows()]).toEqual([[{ chat: WITH_OWEN, messageId: 20, text: 'Hello' }], []]);
  stop();
});

test('a message that the server has taken counts as sent also where its chat cannot be had', async () => {
  refusals = ['wordless'];
  write('Hello', CHANNEL);
  await pass(100);
  const message = transformMessage(stored[0] as ServerChatMessage);
  applyChange(messageArrived({ chat: CHANNEL, message, me: INES }));
  await pass(20_000);
  // One request, although neither the answer nor the history shows the message: an accepted send
  // is not repeated.
  expect([texts('/chat/group/send'), rows()]).toEqual([['Hello'], []]);
});

test('a message is told of when the server has it: also after a refusal or an outage, and never if it is given up', async () => {
  const told: object[] = [];
  const stop = followSent((message) => told.push(message));
  refusals = [new Refused(403), new Refused(403)];
  write('Given up');
  write('Again');
  await pass(100);
  const [first, second] = chatStore.getState().outbox;
  await deleteMessage(WITH_OWEN, first?.id ?? '');
  // A refusal is not reported to followers, nor is the deletion that gives the message up.
  expect(told).toEqual([]);
  resend(second?.id ?? '');
  await pass(100);
  await goOnline(false);
  write('Later', CHANNEL);
  await pass(10_000);
  expect(told).toEqual([{ chat: WITH_OWEN, messageId: 20, text: 'Again' }]);
  await goOnline(true);
  await pass(100);
  expect(told.slice(1)).toEqual([{ chat: CHANNEL, messageId: 21, text: 'Later' }]);
  stop();
});

test.each([
  ['gone', [{ chat: WITH_OWEN, messageId: 20, text: 'Later' }]],
  ['open', []],
])(
  'a message of a page that is %s is told of here accordingly, also if nobody listens yet',
  async (page, expected) => {
    // Plays the Web Locks API: `null` says that the lock is held, so the page named 'open' counts
    // as alive and any other as gone.
    const request = async (name: string, _: object, answer: (lock: object | null) => boolean) =>
      answer(name === 'open' ? null : {});
    vi.stubGlobal('navigator', { ...navigator, locks: { request } });
    await goOnline(false);
    write('Later');
    const [key = ''] = Object.keys(localStorage).filter((name) => name.includes('message_'));
    const entry = JSON.parse(localStorage.getItem(key) ?? '');
    // The window forgets its entry first, then the stored one gets another page, and `openOutbox`
    // reads it as that page's message.
    fire('workspace:changed');
    localStorage.setItem(key, JSON.stringify({ ...entry, page }));
    openOutbox();
    await goOnline(true);
    await pass(10_000);
    const told: object[] = [];
    // Subscribes after the delivery and leaves at once, so only what was kept for a first listener
    // can be told.
    followSent((message) => told.push(message))();
    expect([texts('/chat/send'), told]).toEqual([['Later'], expected]);
    vi.unstubAllGlobals();
  },
);

test('what the assistant sends arrives once, also where the answer was lost, and no tag in it is answered', async () => {
  const told: object[] = [];
  const stop = followSent((message) => told.push(message));
  refusals = ['lost'];
  const first = deliver(WITH_OWEN, '@rivive is ready');
  expect(rows()).toEqual([['@rivive is ready', 'sent']]);
  await pass(10_000);
  expect([await first, rows(), stored.length]).toEqual([20, [], 1]);

  refusals = [new Refused(403, { message: 'The channel is closed.' })];
  // The expectation is attached before time passes, so the rejection has a handler when it comes.
  const refused = expect(deliver(CHANNEL, 'Ready')).rejects.toThrow('The channel is closed.');
  await pass(100);
  await refused;
  expect(rows()).toEqual([['Ready', 'error']]);
  // The same words to the same chat pick up the failed entry: one row, one stored message. `told`
  // stays empty, as followers do not hear of what the assistant sends.
  const again = deliver(CHANNEL, 'Ready');
  await pass(100);
  expect([await again, rows(), stored.length, told]).toEqual([21, [], 2, []]);
  stop();
});

test('a message that the end of the network has met goes out with its return', async () => {
  refusals = ['lost'];
  write('On my way');
  await pass();
  // The network ends after the request was lost but before the message is given up, so the row
  // goes back to 'queued' and not to 'error'.
  await goOnline(false);
  expect(rows()).toEqual([['On my way', 'queued']]);
  await goOnline(true);
  await pass(10_000);
  expect([rows(), stored.map(({ message }) => message)]).toEqual([[], ['On my way']]);
});
