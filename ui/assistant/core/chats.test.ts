import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { local } from '../../core/storage/local';
import {
  type AssistantChatMirror,
  chatPreviewOf,
  chatTitleFrom,
  deleteAssistantChat,
  listAssistantChats,
  loadAssistantChatMessages,
  newChatId,
  renameAssistantChat,
  replaceAssistantChatIndex,
  saveAssistantChat,
  setAssistantChatMirror,
} from './chats';
import type { AssistantMessage } from './types';

/**
 * The id decides the role: "a-1" is from the assistant, "u-1" from the user.
 */
const message = (id: string, content = id): AssistantMessage => ({
  id,
  role: id.startsWith('a') ? 'assistant' : 'user',
  content,
});
/**
 * By default the mirror holds every chat, so any may lose its messages here. Tests override holds
 * to protect one.
 */
const mirror = { save: vi.fn(), rename: vi.fn(), remove: vi.fn(), holds: vi.fn(() => true) };
const titles = () => listAssistantChats().map(({ title }) => title);
/** Keeps a chat as of that second. */
const saveAt = (second: number, id: string, ...messages: AssistantMessage[]) => {
  vi.setSystemTime(second * 1000);
  return saveAssistantChat(id, messages.length > 0 ? messages : [message('u-1', id)]);
};

beforeEach(() => {
  // Just Date is faked, so real timers go on running.
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.clearAllMocks();
  setAssistantChatMirror(mirror satisfies AssistantChatMirror);
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  localStorage.clear();
});

test.each([
  ['', 'New chat'],
  ['  Which\n gauges  drift? ', 'Which gauges drift?'],
  ['x'.repeat(48), 'x'.repeat(48)],
  ['x'.repeat(60), `${'x'.repeat(47)}…`],
  [`${'x'.repeat(46)}🌊🌊`, `${'x'.repeat(46)}…`],
])('a chat that begins with %j is called %j', (text, title) => {
  // A title has at most 48 characters: 60 become 47 and an ellipsis. In the last case a cut at 47
  // would split the first emoji, which takes two UTF-16 units, so it falls at 46.
  expect(chatTitleFrom(text)).toBe(title);
});

test('a chat is told by its last words, and keeps its title', () => {
  // The last message is blank, so the preview comes from the one before it, with its whitespace
  // collapsed.
  expect(chatPreviewOf([message('u-1', 'Hi\n there'), message('a-1', '  ')])).toBe('Hi there');
  saveAt(1, 'c1', message('u-1', 'Gauges'));
  const [before] = listAssistantChats();
  // The first message now reads "Other", yet the title stays "Gauges": it is made when the chat is
  // first saved.
  saveAt(2, 'c1', message('u-1', 'Other'), message('a-1', 'Two drift.'));
  expect(listAssistantChats()).toEqual([
    { ...before, preview: 'Two drift.', updatedAt: new Date(2000).toISOString() },
  ]);
  expect(mirror.save).toHaveBeenCalledTimes(2);
  // A chat without messages is refused, and the mirror does not hear of it.
  expect(saveAssistantChat('c2', [])).toBe(false);
  expect(mirror.save).toHaveBeenCalledTimes(2);
});

test('a new name goes to the mirror, an empty one nowhere', () => {
  saveAt(1, 'c1');
  renameAssistantChat('c1', '  ');
  renameAssistantChat('unknown', 'Name');
  expect(mirror.rename).not.toHaveBeenCalled();
  renameAssistantChat('c1', ' Drift ');
  expect(titles()).toEqual(['Drift']);
  expect(mirror.rename).toHaveBeenCalledWith('c1', 'Drift');
  deleteAssistantChat('c1');
  expect([titles(), loadAssistantChatMessages('c1')]).toEqual([[], []]);
});

test('of more than 100 chats the oldest leave this device, but none that is nowhere else', () => {
  setAssistantChatMirror(undefined);
  for (let n = 0; n < 101; n++) saveAt(n, `c${n}`);
  // Without a mirror the limit holds all the same: the 101st chat pushes out c0, the oldest, along
  // with its messages.
  expect(listAssistantChats()).toHaveLength(100);
  expect(loadAssistantChatMessages('c0')).toEqual([]);

  setAssistantChatMirror(mirror);
  // The mock was inferred as a function without parameters, hence the cast.
  mirror.holds.mockImplementation(((id: string) => id !== 'c1') as () => boolean);
  // c1 is now the oldest of 101 but is held nowhere else, so c2 gives up its messages in its
  // place.
  saveAt(200, 'new');
  saveAt(201, 'newer');
  expect(loadAssistantChatMessages('c1')).toHaveLength(1);
  expect(loadAssistantChatMessages('c2')).toEqual([]);
  // It stays in the list, marked as remote, because the mirror still has its messages.
  expect(listAssistantChats().find(({ id }) => id === 'c2')).toMatchObject({ remote: true });
});

test('long chats leave room for what is written elsewhere, but for the one in use and what is nowhere else', () => {
  // Five chats of a million characters each are more than may stay, although they are far fewer
  // than 100.
  const long = message('u-1', 'x'.repeat(1_000_000));
  mirror.holds.mockImplementation(((id: string) => id !== 'unsent') as () => boolean);
  for (const [second, id] of ['unsent', 'old', 'older', 'new', 'newest'].entries()) saveAt(second, id, long);
  const here = () => listAssistantChats().filter(({ remote }) => !remote);
  // "unsent" is the oldest and stays because the mirror does not hold it. "old" and "older" make
  // way.
  expect(here().map(({ id }) => id)).toEqual(['newest', 'new', 'unsent']);
  // Saved again, "old" is the chat in use, so its own messages must not be the ones that leave.
  saveAssistantChat('old', [long], { mirror: false });
  expect(loadAssistantChatMessages('old')).toHaveLength(1);
  // clearAllMocks forgets the calls but not the implementation, so the default is put back for the
  // tests that follow.
  mirror.holds.mockReset().mockReturnValue(true);
});

test('a chat makes room for itself where the device is full already', () => {
  saveAt(1, 'c1');
  // Refuses one write as a full device would. The save has to try again and still report success,
  // with c1 left in the list.
  vi.spyOn(local, 'setJson').mockReturnValueOnce(false);
  expect([saveAt(2, 'c2'), titles()]).toEqual([true, ['c2', 'c1']]);
});

test("the server's list replaces the one here, but for chats that it does not have yet", () => {
  for (const id of ['gone', 'unsent', 'both']) saveAt(1, id);
  const times = { createdAt: '2026-01-01', updatedAt: '2026-01-02' };
  const listed = [
    { id: 'both', ...times },
    { id: 'far', title: 'Far', preview: 'Away', ...times },
  ];
  // "gone" is neither listed nor kept, so it disappears with its messages, while isKept saves
  // "unsent".
  replaceAssistantChatIndex(listed, { isKept: ({ id }) => id === 'unsent' });
  // "both" was listed without title or preview: the title here survives, the preview becomes
  // empty. "far" is marked remote, as its messages are not on this device.
  expect(listAssistantChats()).toEqual([
    { id: 'both', title: 'both', preview: '', ...times },
    { id: 'far', title: 'Far', preview: 'Away', ...times, remote: true },
    expect.objectContaining({ id: 'unsent', preview: 'unsent' }),
  ]);
  expect(loadAssistantChatMessages('gone')).toEqual([]);
  expect(loadAssistantChatMessages('unsent')).toHaveLength(1);
  // Saving its messages here removes the mark and, as the latest change, puts it first.
  saveAt(3, 'far');
  expect(listAssistantChats()[0]).not.toHaveProperty('remote');
});

test('the one chat of an earlier version is moved, and stays until it is kept anew', () => {
  const legacy = JSON.stringify({ messages: [message('u-1', 'Old question'), message('a-1')] });
  localStorage.setItem('rivive.gpt.conversation', legacy);
  // While no write succeeds, the old key must stay, or the conversation would be lost.
  const full = vi.spyOn(local, 'setJson').mockReturnValue(false);
  expect(titles()).toEqual([]);
  expect(localStorage.getItem('rivive.gpt.conversation')).toBe(legacy);
  full.mockRestore();
  expect(titles()).toEqual(['Old question']);
  // Listing again must not move it a second time.
  expect(titles()).toHaveLength(1);
  expect(localStorage.getItem('rivive.gpt.conversation')).toBeNull();
  // What cannot be parsed is removed without making a chat, so it is not tried again each time.
  localStorage.setItem('rivive.gpt.conversation', 'Not JSON');
  expect(titles()).toHaveLength(1);
  expect(localStorage.getItem('rivive.gpt.conversation')).toBeNull();
});

test('two chats of one moment have their own ids, and another company sees neither', () => {
  // The clock stands still, so the time alone cannot tell the two ids apart.
  vi.setSystemTime(1000);
  expect(newChatId()).not.toBe(newChatId());
  saveAt(1, 'c1');
  // Changes the current scope. The chat saved before stays under "none:anon", the scope without a
  // workspace.
  localStorage.setItem('current_workspace', JSON.stringify({ company: { id: 2 }, employee: { id: 3 } }));
  expect([listAssistantChats(), loadAssistantChatMessages('c1')]).toEqual([[], []]);
  // What ends late is kept where it began, and not sent to the other company.
  saveAssistantChat('c1', [message('u-1'), message('a-1')], { scope: 'none:anon' });
  // The one call is from the save before the switch. The late one names a scope that is no longer
  // current, so it is kept on the device alone.
  expect(mirror.save).toHaveBeenCalledOnce();
  expect(loadAssistantChatMessages('c1', 'none:anon')).toHaveLength(2);
});
