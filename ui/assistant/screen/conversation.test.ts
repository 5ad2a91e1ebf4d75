/*
 * Drives the one shared `conversation` through its public methods and checks what it shows, what
 * it stores and what it hands to the model. The model turn, the title call, the loading of a chat
 * and the store for files are mocked, while chats and kept words go through the real code to
 * `localStorage`. A test sends something, picks up the recorded turn by its index, plays events
 * into it and ends or fails it by hand, so the moment of an answer is in the test's hands. The
 * conversation, the list of turns and the storage are shared between tests, which is why the hooks
 * reset them.
 */
import { fireEvent, screen, within } from '@testing-library/react';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { fire } from '../../core/events';
import { isKept, keepWriting } from '../../core/session/kept';
import { SESSION } from '../../core/storage/keys';
import {
  deleteAssistantChat,
  listAssistantChats,
  loadAssistantChatMessages,
  replaceAssistantChatIndex,
  saveAssistantChat,
} from '../core/chats';
import { waitingApprovals } from '../core/decisions';
import type { RunResult, TurnOptions } from '../core/run';
import type { AssistantMessage } from '../core/types';
import { attachmentKind, readAttachments } from './composer/attachments';
import { editName } from './composer/edits';
import { Writing } from './composer/writing';
import { conversation } from './conversation';
import { dateBucketLabel } from './history/groups';
import { begun, STARTER_PROMPTS } from './starters';
import { createState } from './state';

/**
 * A turn as the mock records it: the options that the conversation passed, with two handles that
 * settle its promise.
 */
interface Running extends TurnOptions {
  end(text: string): void;
  fail(reason: Error): void;
}
/**
 * Vitest lifts `vi.mock` above the imports, so whatever the factories use has to be lifted with
 * them. By default `nameChat` yields no title, and the conversation then leaves the name of the
 * chat alone.
 */
const { turns, nameChat, loadChat } = vi.hoisted(() => ({
  turns: [] as unknown[],
  nameChat: vi.fn(async (_question: string): Promise<string | undefined> => undefined),
  loadChat: vi.fn<(chatId: string) => Promise<AssistantMessage[]>>(),
}));
vi.mock('../backend/sync', async (load) => ({ ...(await load<object>()), loadAssistantChat: loadChat }));
vi.mock('../core/run', () => ({
  generateChatTitle: nameChat,
  // Stays pending until the test calls `end` or `fail`, or the signal aborts. A turn whose signal
  // has aborted beforehand rejects without being recorded, so an index counts the turns that
  // really began, not the messages that were sent.
  runAssistantTurn: async (options: TurnOptions) => {
    options.signal?.throwIfAborted();
    return new Promise<Partial<RunResult>>((resolve, reject) => {
      options.signal?.addEventListener('abort', () => reject(options.signal?.reason));
      const end = (text: string) => resolve({ text, usage: { ttftMs: 5 } as RunResult['usage'] });
      turns.push({ ...options, end, fail: reject });
    });
  },
}));
vi.mock('../backend/client', async (load) => ({ ...(await load<object>()), closeTurn: async () => {} }));

/**
 * Takes the place of the disk. A second `Writing` in the same test finds here what the first one
 * kept under the same key.
 */
const files = vi.hoisted(() => new Map<string, readonly File[]>());
vi.mock('../../core/storage/written-on-disk', () => ({
  keepFiles: async (key: string, kept: readonly File[]) => void files.set(key, kept),
  keptFiles: async (key: string) => files.get(key) ?? [],
}));

/**
 * Waits for the turn because a send first lets the earlier answer settle and an opening chat load
 * before it calls the model. Indexes count from 0 within a test.
 */
const turn = async (index: number): Promise<Running> => {
  await vi.waitFor(() => expect(turns.length).toBeGreaterThan(index));
  return turns[index] as Running;
};
/**
 * Reads the store afresh, since a state that was taken earlier doesn't change with it.
 */
const now = () => conversation.state.getState();
const shown = () =>
  now().messages.map(({ content, stopped }) => (stopped ? `${content} (stopped)` : content));

// Set again before each test, because some tests put their own loading in its place. By default a
// chat is loaded from what the device has stored.
beforeEach(() => {
  loadChat.mockImplementation(async (chatId) => loadAssistantChatMessages(chatId));
});
// The event goes out before the storage is cleared, so that what runs is told to stop first.
// `turns` is emptied in place because the mock pushes to this same array.
afterEach(() => {
  fire('workspace:changed');
  localStorage.clear();
  turns.length = 0;
});

// The second send aborts the first turn and waits until it has settled before it reads the
// messages. That is how 'Two of' gets into its history.
test('a message that is sent while an answer is written stops it, and follows what was said of it', async () => {
  void conversation.send('Which gauges drift?');
  const first = await turn(0);
  first.onEvent?.({ type: 'text', delta: 'Two of' });
  const second = conversation.send('And since when?');
  (await turn(1)).end('Since May.');
  await second;
  expect(shown()).toEqual(['Which gauges drift?', 'Two of (stopped)', 'And since when?', 'Since May.']);
  // The history ends before the new question, which goes to the model as `message` instead.
  expect((await turn(1)).history?.map(({ content }) => content)).toEqual(['Which gauges drift?', 'Two of']);
  expect(now()).toMatchObject({ isRunning: false, error: '' });
});

// The third send aborts the second while that still waits for the first to settle. The second then
// stores its question but begins no recorded turn, so index 1 is the third message although its
// answer speaks of the old ones.
test('of messages that follow each other at once none is lost', async () => {
  void conversation.send('Which gauges drift?');
  await turn(0);
  void conversation.send('The old ones?');
  const last = conversation.send('Or the new ones?');
  (await turn(1)).end('The old ones.');
  await last;
  expect(shown()).toEqual(['Which gauges drift?', 'The old ones?', 'Or the new ones?', 'The old ones.']);
});

// When the stopped answer is finished, its chat is no longer the open one: it is written to
// storage, but not to the screen. Two messages are stored, the question and the half answer.
test('another chat leaves what was written to the one that it belongs to', async () => {
  void conversation.send('Which gauges drift?');
  const { onEvent } = await turn(0);
  const { chatId } = now();
  onEvent?.({ type: 'text', delta: 'Two of' });
  conversation.startNew();
  await vi.waitFor(() => expect(loadAssistantChatMessages(chatId as string)).toHaveLength(2));
  expect(now()).toMatchObject({ chatId: null, messages: [], isRunning: false });
});

// Resetting the modules makes the import build a second conversation, as a new page would.
// `readChats` has to run before `goOn`, which opens a chat only if its title is in the list.
test('a page that is loaded anew goes on in the chat that was open', async () => {
  saveAssistantChat('old', [{ id: 'u-1', role: 'user', content: 'Which gauges drift?' }]);
  await conversation.open('old');
  fireEvent(window, new Event('pagehide'));
  vi.resetModules();
  const { conversation: again } = await import('./conversation');
  again.readChats();
  again.goOn();
  await vi.waitFor(() => expect(again.state.getState().messages).toHaveLength(1));
});

// The words are first kept without a chat. Opening 'old' changes the chat while the draft isn't
// empty, which makes `Writing` keep them once more, now with that chat's id.
test('a half-written message is gone on with in its chat, also once its tab was closed', async () => {
  saveAssistantChat('old', [{ id: 'u-1', role: 'user', content: 'Which gauges drift?' }]);
  conversation.writing.write({ text: 'And since' });
  await conversation.open('old');
  fire('workspace:changed');
  conversation.writing.goOn();
  conversation.readChats();
  conversation.goOn();
  // No waiting is needed: `open` sets the chat id before its first await.
  expect(now()).toMatchObject({ chatId: 'old', draft: { text: 'And since' } });
  // `goOn` uses up the remembered chat, so a later call doesn't pull the employee out of a new
  // one.
  conversation.startNew();
  conversation.goOn();
  expect(now().chatId).toBeNull();
});

// `open` isn't awaited here. The send waits for the loading itself and takes the messages as its
// base afterwards; taken earlier, the base would be empty and the stored question would be
// overwritten.
test('what is sent to a chat that is still being opened follows what was said in it', async () => {
  saveAssistantChat('old', [{ id: 'u-1', role: 'user', content: 'Which gauges drift?' }]);
  void conversation.open('old');
  const sent = conversation.send('And since when?');
  (await turn(0)).end('Since May.');
  await sent;
  expect(loadAssistantChatMessages('old').map(({ content }) => content)).toEqual([
    'Which gauges drift?',
    'And since when?',
    'Since May.',
  ]);
});

// Stopping answers the open request with a refusal, while 'one' keeps the yes that it was given.
// Both cards still end as denied, since neither action had reported a start when the answer was
// stopped.
test('an action waits for the decision, and is declined when the answer is stopped', async () => {
  void conversation.send('Add two tasks');
  const { requestApproval, onEvent } = await turn(0);
  const step = (id: string) => ({ id, name: 'create_task', input: {}, preview: 'Create it' });
  for (const id of ['one', 'two']) onEvent?.({ type: 'tool-approval', ...step(id) });
  const decisions = ['one', 'two'].map((id) => requestApproval?.(step(id)));
  expect(waitingApprovals.getState()).toBe(2);
  conversation.decide('one', true);
  conversation.stop();
  expect(waitingApprovals.getState()).toBe(0);
  expect(await Promise.all(decisions)).toEqual([true, false]);
  await vi.waitFor(() => expect(now().isRunning).toBe(false));
  expect(loadAssistantChatMessages(now().chatId as string)[1]?.tools?.map(({ status }) => status)).toEqual([
    'denied',
    'denied',
  ]);
});

// `look` was running too, but goes from the message on stopping, while the two `create_task` steps
// stay. The screen shows them as running, whereas storage has them as errors: a page that is
// loaded later would never hear of their end.
test('stopping answers at once, and the card of what was approved tells its end when there is one', async () => {
  const sent = conversation.send('Add two tasks');
  const { onEvent } = await turn(0);
  const start = (id: string, name: string) => onEvent?.({ type: 'tool-start', id, name, input: {} });
  start('look', 'get_my_tasks');
  start('one', 'create_task');
  start('two', 'create_task');
  conversation.stop();
  await sent;
  const chatId = now().chatId as string;
  const shownSteps = () => now().messages[1]?.tools?.map(({ id, status }) => `${id} ${status}`);
  const kept = () => loadAssistantChatMessages(chatId)[1]?.tools?.map(({ status }) => status);
  expect([now().isRunning, shownSteps(), kept()]).toEqual([
    false,
    ['one running', 'two running'],
    ['error', 'error'],
  ]);
  // Comes after the answer was finished, so it no longer touches the reply of the turn. It looks
  // up the step in the chat and changes that one card.
  const end = (id: string) =>
    onEvent?.({
      type: 'tool-end',
      id,
      name: 'create_task',
      undo: { label: 'Undo', run: async () => 'Gone' },
    });
  end('one');
  expect([shownSteps(), kept()]).toEqual([
    ['one done', 'two running'],
    ['done', 'error'],
  ]);
  // `undo` notes its chat before it first waits, so `startNew` can't lead it astray. The end of
  // 'two' also finds its chat closed and changes the stored copy. Both changes have to land there:
  // 'undone' for the first, 'done' for the second.
  const undoing = conversation.undo('one');
  conversation.startNew();
  end('two');
  await undoing;
  expect(kept()).toEqual(['undone', 'done']);
});

// Follows one chat through four cases: a message from elsewhere between answers, one during an
// answer, a copy that has left the device, and a chat that was deleted.
test('what is said in another window is followed, and nothing of either is lost', async () => {
  const first = conversation.send('Add a task');
  const { onEvent, end } = await turn(0);
  onEvent?.({ type: 'tool-start', id: 'one', name: 'create_task', input: {} });
  onEvent?.({
    type: 'tool-end',
    id: 'one',
    name: 'create_task',
    undo: { label: 'Undo', run: async () => '' },
  });
  end('It is there.');
  await first;
  const chatId = now().chatId as string;
  const key = Object.keys(localStorage).find((name) => name.endsWith(`:${chatId}`)) ?? '';
  // Browsers send `storage` to the other windows and not to the one that wrote, so the test has to
  // send it itself.
  const tell = () => window.dispatchEvent(new StorageEvent('storage', { key, storageArea: localStorage }));
  const sayElsewhere = (id: string, content: string) => {
    saveAssistantChat(chatId, [...loadAssistantChatMessages(chatId), { id, role: 'user', content }]);
    tell();
  };
  sayElsewhere('u-1', 'And one for Hana');
  expect(shown()).toEqual(['Add a task', 'It is there.', 'And one for Hana']);
  // The way to undo must outlast the exchange of the shown messages for the stored ones.
  expect(now().messages[1]?.tools?.[0]?.undoLabel).toBe('Undo');
  const second = conversation.send('Which are due?');
  const { end: endSecond } = await turn(1);
  // While an answer is being written, the question that it belongs to is moved behind whatever
  // came in. That is why 'Thanks' stands before 'Which are due?' although it was said later.
  sayElsewhere('u-2', 'Thanks');
  endSecond('None.');
  await second;
  const all = ['Add a task', 'It is there.', 'And one for Hana', 'Thanks', 'Which are due?', 'None.'];
  expect([shown(), loadAssistantChatMessages(chatId).map(({ content }) => content)]).toEqual([all, all]);
  // Another window has made room on the device.
  localStorage.removeItem(key);
  // The chat is still in the list, so an empty copy counts as cleared for space and the screen
  // keeps its messages. Once the chat has left the list as well, `follow` closes it.
  tell();
  expect(shown()).toEqual(all);
  deleteAssistantChat(chatId);
  conversation.follow(chatId);
  expect(now()).toMatchObject({ chatId: null, messages: [], chats: [] });
});

// `remove` waits for the stopped answer to settle before it deletes. The other way round, the last
// save of that answer would bring the chat back.
test('a chat that is deleted while its answer is written stays deleted', async () => {
  const first = conversation.send('Which gauges drift?');
  (await turn(0)).end('Two.');
  await first;
  const chatId = now().chatId as string;
  void conversation.send('Since when?');
  (await turn(1)).onEvent?.({ type: 'text', delta: 'Since' });
  await conversation.remove(chatId);
  expect(now()).toMatchObject({ chats: [], chatId: null, isRunning: false });
  expect(loadAssistantChatMessages(chatId)).toEqual([]);
});

// The answer is drawn and stored anew from what the turn holds. A vote therefore has to reach the
// turn's messages and an undo its steps, or the next word would wipe them out.
test('what the employee votes and takes back while an answer is written stays so', async () => {
  const first = conversation.send('Which gauges drift?');
  (await turn(0)).end('Two.');
  await first;
  const second = conversation.send('Add a task for each');
  const { onEvent, end } = await turn(1);
  const step = { id: 'one', name: 'create_task' };
  onEvent?.({ type: 'tool-start', ...step, input: {} });
  onEvent?.({ type: 'tool-end', ...step, undo: { label: 'Delete task', run: async () => 'Deleted' } });
  // The card is drawn with the next animation frame, and `undo` changes the step in the messages
  // that are shown. Index 3 is the second answer, after two questions and one answer.
  await vi.waitFor(() => expect(now().messages[3]?.tools?.[0]?.undoLabel).toBe('Delete task'));
  conversation.vote(now().messages[1]?.id as string, 'up');
  await conversation.undo('one');
  onEvent?.({ type: 'text', delta: 'I have' });
  end('I have added one.');
  await second;
  // Checks the screen and the storage alike, since the last save is built from the turn as well.
  for (const messages of [now().messages, loadAssistantChatMessages(now().chatId as string)]) {
    expect(messages[1]?.vote).toBe('up');
    expect(messages[3]?.tools?.[0]).toMatchObject({ status: 'undone', summary: 'Deleted' });
  }
});

// `take` empties the field at once, so the next words begin a new draft while the files are read.
// The drafts then go out one after another, in the order in which they were taken.
test('what is written while files are read or a chat is loading is a message of its own', async () => {
  saveAssistantChat('old', [{ id: 'u-1', role: 'user', content: 'Which gauges drift?' }]);
  void conversation.open('old');
  conversation.writing.write({ text: 'What is this?', files: [new File(['x'], 'a.md')] });
  void conversation.sendDraft();
  expect(now().draft).toMatchObject({ text: '', files: [] });
  conversation.writing.write({ text: 'And since when?' });
  const last = conversation.sendDraft();
  conversation.writing.write({ text: 'Tell' });
  // The second message may stop the first before or after its turn has begun. A turn that never
  // began isn't recorded, so the second may have index 0 or 1, and its text tells which.
  const { message, end } = await turn(turns.length ? 1 : 0);
  const answered = message === 'And since when?' ? { end } : await turn(1);
  answered.end('Since May.');
  await last;
  expect(shown()).toEqual(['Which gauges drift?', 'What is this?', 'And since when?', 'Since May.']);
  expect(now().draft.text).toBe('Tell');
});

// A space goes in only where there is text that doesn't end in white space: 'Which gauges' gets
// one, an empty field and a line break get none.
test('what was dictated follows what is written by then, also where no field shows it', () => {
  const { write, say } = conversation.writing;
  for (const text of ['', 'Which gauges', 'Which gauges\n']) {
    write({ text });
    say('are silent?');
    expect(now().draft.text).toBe(`${text}${text.endsWith('s') ? ' ' : ''}are silent?`);
  }
});

// Sending to a chat that couldn't be loaded tries to load it once more. If that fails, the draft
// goes back into the field and no turn begins; if it succeeds, the loaded messages come before the
// question.
test('a chat that cannot be loaded says so, and takes a message only once it is there', async () => {
  let isThere = false;
  loadChat.mockImplementation(async () => {
    if (!isThere) throw new Error('Offline');
    return [{ id: 'u-1', role: 'user', content: 'Which gauges drift?' }];
  });
  await conversation.open('far');
  expect(now()).toMatchObject({ isMissing: true, isLoading: false });
  conversation.writing.write({ text: 'And since when?' });
  await conversation.sendDraft();
  expect([now().draft.text, turns]).toEqual(['And since when?', []]);
  isThere = true;
  const sent = conversation.sendDraft();
  (await turn(0)).end('Since May.');
  await sent;
  expect(shown()).toEqual(['Which gauges drift?', 'And since when?', 'Since May.']);
});

// A name is asked for when a question has nothing before it, which also holds for the first
// question after an edit. The mock is shared by the tests, so it is reset at the end of this one.
test('a chat is named anew with its first question, unless the employee has found a name for it', async () => {
  nameChat.mockImplementation(async (question) => `About ${question}`);
  onTestFinished(() => void nameChat.mockReset());
  // Waits, because the naming goes on after the answer has ended and isn't part of what `send`
  // waits for.
  const titled = (title: string) =>
    vi.waitFor(() => expect(listAssistantChats().map((chat) => chat.title)).toEqual([title]));
  const ask = async (index: number, text: string) => {
    if (index === 0) void conversation.send(text);
    else conversation.edit(now().messages[0]?.id as string, text);
    (await turn(index)).end('Two.');
  };
  await ask(0, 'boats');
  await titled('About boats');
  await ask(1, 'jackets');
  await titled('About jackets');

  const [chat] = listAssistantChats();
  // A name given by the employee sets a mark on the chat. The list is then written back and read
  // again, so the mark has to survive that too before 'ropes' is asked.
  conversation.rename(chat?.id as string, 'Prices 2027');
  replaceAssistantChatIndex(listAssistantChats());
  conversation.readChats();
  await ask(2, 'ropes');
  await vi.waitFor(() => expect(shown()).toEqual(['ropes', 'Two.']));
  expect(nameChat.mock.calls.map(([question]) => question)).not.toContain('ropes');
  await titled('Prices 2027');
});

// `catchUp` ignores what the loading returns and reads the chat from storage afterwards. The mock
// therefore has to store the longer chat itself, or 'Thanks' would not appear.
test('what was said on another device is there when the employee comes back', async () => {
  const first = conversation.send('Which gauges drift?');
  (await turn(0)).end('Two.');
  await first;
  const chatId = now().chatId as string;
  loadChat.mockImplementation(async () => {
    const messages = [
      ...loadAssistantChatMessages(chatId),
      { id: 'u-9', role: 'user' as const, content: 'Thanks' },
    ];
    saveAssistantChat(chatId, messages, { mirror: false });
    return messages;
  });
  await conversation.catchUp();
  expect(shown()).toEqual(['Which gauges drift?', 'Two.', 'Thanks']);
});

// The draft remembers the visit in which it was sent. `startNew` begins another one before the
// file has been read, so the draft is given back to the field instead of being sent.
test('a message whose files are still being read goes to no other chat, and is not lost', async () => {
  conversation.writing.write({ text: 'What is this?', files: [new File(['x'], 'a.md')] });
  void conversation.open('old');
  const sending = conversation.sendDraft();
  conversation.startNew();
  await sending;
  expect(now().draft.text).toBe('What is this?');
  expect(turns).toEqual([]);
});

// Looks at what a new page would find at three moments: before the chat has the question, once it
// has it, and after the answer.
test('at no moment would a message be lost with the page, nor stand there twice', async () => {
  /** What another page would begin with. */
  const found = () => {
    // A state and a `Writing` of its own begin empty and read what is kept, without touching the
    // conversation under test.
    const state = createState();
    new Writing(state).goOn();
    return [state.getState().draft.text, listAssistantChats().map(({ title }) => title)];
  };
  conversation.writing.write({ text: 'What is this?', files: [new File(['x'], 'a.md')] });
  const sent = conversation.sendDraft();
  conversation.writing.write({ text: 'And' });
  // The message on its way and the new words are kept apart, and are joined in the order of
  // writing when they are read back. The chat doesn't exist yet, so the list is empty.
  expect(found()).toEqual(['What is this?\n\nAnd', []]);
  await turn(0);
  // The question is stored in the chat first and dropped from the kept words right after, with no
  // await between the two steps. The other order would leave a moment in which neither had it.
  expect(found()).toEqual(['And', ['What is this?']]);
  (await turn(0)).end('A note.');
  await sent;
  expect(found()).toEqual(['And', ['What is this?']]);
});

// A file without any text has to count as something written, or the first case would find nothing.
test('files that wait are there again when the page is, with the text or alone, until they are sent', async () => {
  const found = async () => {
    const state = createState();
    new Writing(state).goOn();
    // The files come back through a few promises after the text, and these turns of the microtask
    // queue let them settle.
    for (let tick = 0; tick < 9; tick++) await Promise.resolve();
    return [state.getState().draft.text, state.getState().draft.files.map(({ name }) => name)];
  };
  const [plan, log] = ['plan.md', 'log.txt'].map((name) => new File(['x'], name)) as [File, File];
  conversation.writing.write({ files: [plan] });
  expect(await found()).toEqual(['', ['plan.md']]);
  conversation.writing.write({ text: 'What is this?', files: [plan, log] });
  expect(await found()).toEqual(['What is this?', ['plan.md', 'log.txt']]);
  void conversation.sendDraft();
  conversation.writing.write({ text: 'And' });
  // Files of a message on its way stay kept until its chat has the message, as its words do.
  expect(await found()).toEqual(['What is this?\n\nAnd', ['plan.md', 'log.txt']]);
  await turn(0);
  expect(await found()).toEqual(['And', []]);
});

// 'Explain: ' runs on into what was written, while a complete sentence goes above it with an empty
// line between. A starter prompt that is already in the field is replaced, so choosing twice
// doesn't pile them up.
test.each([
  ['', 'Explain: ', 'Explain: '],
  ['a valve', 'Explain: ', 'Explain: a valve'],
  ['the valves', 'Plan my week.', 'Plan my week.\n\nthe valves'],
  [`${STARTER_PROMPTS[0]?.prompt}\n\na valve`, 'Explain: ', 'Explain: a valve'],
])('a prompt keeps what was written: "%s" and "%s"', (written, prompt, text) => {
  expect(begun(prompt, written)).toBe(text);
});

// Leaving the page stops the answer. The approval is requested without the event that would draw a
// card, so the reply is empty and is left out: one message is stored, the question.
test('a question that waits for a decision is kept when the page ends', async () => {
  void conversation.send('Add a task');
  const { requestApproval } = await turn(0);
  void requestApproval?.({ id: 'one', name: 'create_task', input: {}, preview: 'Create it' });
  const chatId = now().chatId as string;
  fireEvent(window, new Event('pagehide'));
  // Nothing but what is ready at once still runs.
  for (let tick = 0; tick < 50; tick++) await Promise.resolve();
  expect(loadAssistantChatMessages(chatId)).toMatchObject([{ content: 'Add a task' }]);
});

// The stopped answer is still saved after the session has gone. With the mark of expiry the
// question stays; after signing out that late save must write nothing, or the cleared chat would
// be back.
test.each([
  ['is kept when the session ends by itself', () => localStorage.setItem(SESSION.hasExpired, 'true'), 1],
  ['goes with whoever signs out', () => localStorage.clear(), 0],
])('a question that was being answered %s', async (_, end, count) => {
  const sent = conversation.send('Add a task');
  await turn(0);
  const chatId = now().chatId as string;
  end();
  fire('workspace:changed');
  await sent;
  expect(loadAssistantChatMessages(chatId)).toHaveLength(count);
});

// The time is taken once, at the first text. A step with a preview means that the employee was
// asked, and then no time is given. The finished message has to agree with the one shown while
// writing.
test('how long the assistant thought is told with its first words, without the time to decide', async () => {
  for (const [index, isAsked] of [false, true].entries()) {
    const sent = conversation.send('Add a task');
    const { onEvent, end } = await turn(index);
    const step = { id: 'one', name: 'create_task', input: {}, preview: 'Create it' };
    if (isAsked) onEvent?.({ type: 'tool-approval', ...step });
    onEvent?.({ type: 'text', delta: 'It' });
    await vi.waitFor(() => expect(now().messages.at(-1)?.content).toBe('It'));
    const thought = isAsked ? undefined : expect.any(Number);
    expect(now().messages.at(-1)?.thoughtMs).toEqual(thought);
    end('It is there.');
    await sent;
    expect(now().messages.at(-1)?.thoughtMs).toEqual(thought);
  }
});

// An empty text is treated as a failure, and a reply with neither text nor steps adds no message.
// The question is left standing alone, ready for another try.
test('an answer without a word is told as none, and can be asked for again', async () => {
  const sent = conversation.send('Which gauges drift?');
  (await turn(0)).end('');
  await sent;
  expect(shown()).toEqual(['Which gauges drift?']);
  expect(now().error).toBe('Rivive had no answer. Please try again.');
});

// A failure after the first words marks the answer as stopped, just as the employee's own stop
// does, but here an error is told too. The mark is stored, so reopening shows it.
test('half an answer is known as such also when the chat is opened again', async () => {
  const sent = conversation.send('Which gauges drift?');
  const { onEvent, fail } = await turn(0);
  onEvent?.({ type: 'text', delta: 'Two of' });
  fail(new Error('It broke off.'));
  await sent;
  expect(now().error).toBe('It broke off.');
  const chatId = now().chatId as string;
  conversation.startNew();
  await conversation.open(chatId);
  expect(shown()).toEqual(['Which gauges drift?', 'Two of (stopped)']);
});

// Editing the first message passes an empty history. That isn't the same as passing none, which
// would take all the messages shown as the base.
test('an edited question is answered anew, without what came after it', async () => {
  const first = conversation.send('Which gauges drift?');
  (await turn(0)).end('Two.');
  await first;
  conversation.edit(now().messages[0]?.id as string, 'Which gauges are silent?');
  (await turn(1)).end('None.');
  await vi.waitFor(() => expect(shown()).toEqual(['Which gauges are silent?', 'None.']));
  expect((await turn(1)).history).toEqual([]);
});

// After 'a-1' comes 'u-2', which the employee wrote, so both ways have to ask first. Cancelling
// must leave the messages as they are and begin no turn.
test.each([
  ['an answer is asked for again', () => conversation.retry('a-1')],
  [
    'a question is edited',
    async () => {
      if (await conversation.mayAnswerAnew('u-1')) conversation.edit('u-1', 'Which gauges drift?');
    },
  ],
])('what the employee has written below goes only once they agree, where %s', async (_, answerAnew) => {
  const say = (id: string, content: string): AssistantMessage => ({
    id,
    role: id.startsWith('u') ? 'user' : 'assistant',
    content,
  });
  const messages = [say('u-1', 'Which gauges drift?'), say('a-1', 'Two.'), say('u-2', 'A long brief')];
  conversation.state.setState({ chatId: 'old', messages });
  const answer = async (name: string) => {
    // Not awaited yet: it ends only after the dialog that the next line clicks has been answered.
    const asking = answerAnew();
    fireEvent.click(within(await screen.findByRole('alertdialog')).getByRole('button', { name }));
    await asking;
  };
  await answer('Cancel');
  expect([now().messages, turns]).toEqual([messages, []]);
  await answer('Answer again');
  (await turn(0)).end('None.');
  await vi.waitFor(() => expect(shown()).toEqual(['Which gauges drift?', 'None.']));
});

// Nothing comes after 'u-1', so no dialog has to be answered. The unfinished edit would lose its
// message, and is therefore moved below the words in the field and no longer kept under its own
// name.
test('what was being changed in a message that is answered anew goes on in the field', async () => {
  const messages = [{ id: 'u-1', role: 'user' as const, content: 'Which gauges drift?' }];
  conversation.state.setState({ chatId: 'old', messages });
  conversation.writing.write({ text: 'Thanks' });
  keepWriting(editName('u-1')).write({ written: 'Which gauges are silent since May?' });
  void conversation.retry('u-1');
  await turn(0);
  expect(now().draft.text).toBe('Thanks\n\nWhich gauges are silent since May?');
  expect(isKept(editName('u-1'))).toBe(false);
});

// The model gets the trimmed text with the pasted part below it, while `ownWords` holds just what
// was typed. A refused file doesn't hold up the rest; its note is shown while the answer is on its
// way.
test('files that cannot be read are named, and the rest is sent', async () => {
  conversation.writing.write({
    text: ' Look ',
    pasted: ['a log'],
    files: [new File(['x'], 'a.exe'), new File(['y'], 'b.md')],
  });
  void conversation.sendDraft();
  const { message, ownWords, attachments } = await turn(0);
  expect([message, ownWords]).toEqual(['Look\n\na log', 'Look']);
  expect(attachments).toMatchObject([{ name: 'b.md', kind: 'text', text: 'y' }]);
  expect(now().error).toContain("a.exe: this file type isn't supported yet");
  expect(now().draft).toMatchObject({ text: '', files: [] });
});

// Without a type the name decides, and the case of the ending doesn't matter. An SVG is refused
// although its type begins with `image/`.
test.each([
  ['Dockerfile', '', 'text'],
  ['.gitignore', '', 'text'],
  ['plan.PDF', '', 'pdf'],
  ['logo.svg', 'image/svg+xml', undefined],
  ['face.webp', 'image/webp', 'image'],
  ['set.zip', 'application/zip', undefined],
])('%s of the type %j is taken as %s', (name, type, kind) => {
  expect(attachmentKind(new File([], name, { type }))).toBe(kind);
});

// The cut to five comes before the check of the size. 'long.txt' is 1 KB over the limit and still
// uses up the second place, so four files are read and the sixth doesn't move up.
test('five files are read at most, and none that is too large', async () => {
  const files = ['1', '2', '3', '4', '5', '6'].map((name) => new File(['x'], `${name}.txt`));
  files[1] = new File([new Uint8Array(513 * 1024)], 'long.txt');
  const { attachments, errors } = await readAttachments(files);
  expect(attachments.map(({ name }) => name)).toEqual(['1.txt', '3.txt', '4.txt', '5.txt']);
  expect(errors).toEqual([
    'You can attach up to 5 files at a time; the rest were skipped.',
    'long.txt is larger than 512 KB. Paste the relevant part instead.',
  ]);
});

/**
 * The groups go by calendar days, not by spans of 24 hours: 13:00 on the day before is 23 hours
 * ago and still 'Yesterday'. Midnight seven days back is the last moment of 'Previous 7 days'; one
 * minute earlier falls into the next group. Months count from 0.
 */
const NOON = new Date(2026, 5, 15, 12).getTime();
test.each([
  [new Date(2026, 5, 15, 0, 0), 'Today'],
  [new Date(2026, 5, 14, 13, 0), 'Yesterday'],
  [new Date(2026, 5, 8, 0, 0), 'Previous 7 days'],
  [new Date(2026, 5, 7, 23, 59), 'Previous 30 days'],
  [new Date(2026, 4, 1), 'Older'],
])('a chat of %s is listed under "%s"', (date, label) => {
  expect(dateBucketLabel(date.toISOString(), NOON)).toBe(label);
});
