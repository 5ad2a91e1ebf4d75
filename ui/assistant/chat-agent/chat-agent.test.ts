/*
 * Checks how a tag is recognised and a reply cleaned, and then whole runs from the tagged message
 * to the post and the log. The model turn, the reading of the chat and the posting tools are
 * replaced, while the run, the brief, the log and the cleaning are real. The replacements share
 * arrays with the tests: turns collects what the model was given, and chat is what the run reads.
 * Words in the request decide what the pretended turn does.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { TurnOptions } from '../core/run';
import type { FlatChatMessage } from '../tools/messages';
import type { ChatAgentTarget } from './brief';
import { cleanReply } from './clean-reply';
import { readChatAgentLog } from './log';
import { NotPosted, runChatAgent } from './run';
import { mentionsAssistant, stripAssistantTag } from './tags';

/**
 * Vitest moves the vi.mock calls above the imports, so what their factories use has to be created
 * in vi.hoisted.
 */
const { turns, chat, post } = vi.hoisted(() => ({
  turns: [] as TurnOptions[],
  chat: [] as unknown[],
  post: vi.fn(async (_: object) => ({ text: '', summary: '' })),
}));
vi.mock('../core/run', () => ({
  runAssistantTurn: async (options: TurnOptions) => {
    turns.push(options);
    // The wording of a test's request matters: 'catch', 'productive', 'announcements' and 'task
    // 48' each report the start of a reading tool, and 'look' keeps the turn from reporting that a
    // task was created.
    if (options.message.includes('catch'))
      options.onEvent({ type: 'tool-start', id: '0', name: 'catch_up', input: {} });
    const read = { productive: 'get_my_performance', announcements: 'get_announcements' };
    for (const [word, name] of Object.entries(read))
      if (options.message.includes(word)) options.onEvent({ type: 'tool-start', id: '0', name, input: {} });
    if (options.message.includes('task 48'))
      options.onEvent({ type: 'tool-start', id: '0', name: 'get_task_details', input: { task_id: 48 } });
    if (!options.message.includes('look'))
      options.onEvent({ type: 'tool-end', id: '1', name: 'create_task', output: 'Created it' });
    // Without 'who' in the request this is false, and the usual reply is given. That one has a
    // lead-in line, which the run has to remove before it posts.
    const quoted = options.message.includes('who') && 'Owen: "@all, ask @8"';
    return {
      text: quoted || 'Here is the text you can post:\nIt is planned.',
      usage: { pastChats: options.message.includes('earlier') ? 1 : 0 },
    };
  },
}));
// The rest of the client stays real; only closing a turn is replaced.
vi.mock('../backend/client', async (load) => ({ ...(await load<object>()), closeTurn: async () => {} }));
vi.mock('./read', () => ({ readConversationForAgent: async () => chat }));
vi.mock('../tools/act', () => ({
  actionTools: { reply_in_thread: post, send_task_message: post, create_task: post },
}));

const said = (id: number, senderId: number, text: string): FlatChatMessage => ({
  id,
  senderId,
  text,
  sender: `Person ${senderId}`,
  at: '',
  isAgent: false,
  threadCount: 0,
});
const events: object[] = [];
let approves = false;
/**
 * Each run answers message 3 for person 7, so a test that fills the chat has to give the tagged
 * message that id.
 */
const ask = (target: ChatAgentTarget, text = '@rivive, plan it') =>
  runChatAgent({
    target,
    messageId: 3,
    text,
    requester: { id: 7, name: 'Ines' },
    workspace: { scope: '1:7', signal: new AbortController().signal },
    onEvent: (event) => events.push(event),
    requestApproval: async () => approves,
  });

afterEach(() => {
  localStorage.clear();
  // The arrays are emptied in place, because the replaced modules hold on to these same objects;
  // new arrays would not reach them.
  turns.length = events.length = chat.length = 0;
  approves = false;
  post.mockReset();
});

test.each([
  ['Thanks @gpt', true, 'Thanks'],
  ['(@Rivive AI) what is next', true, '() what is next'],
  ['@gpt, summarise this', true, 'summarise this'],
  ['@gpt', true, '@gpt'],
  ['team@gpt', false, 'team@gpt'],
  ['@rivive: write to info@rivive.com', true, 'write to info@rivive.com'],
  ['@gptx', false, '@gptx'],
  ['@gpt 60\u2060*40', true, '60*40'],
])('%j asks the assistant: %s', (text, isAsked, request) => {
  expect([mentionsAssistant(text), stripAssistantTag(text)]).toEqual([isAsked, request]);
});

// A lead-in goes only from the start: the same phrase in the middle of a longer reply stays. The
// number of the task goes where it names the task, but 'Task 4 of 8' in task 8 is left alone, as
// is the spacing inside code.
test.each([
  ["Here's the text you can post:\nThe lid is ready.", undefined, 'The lid is ready.'],
  ['1\n2\n3\nYou can post this.\n5\n6\n7', undefined, '1\n2\n3\nYou can post this.\n5\n6\n7'],
  ['Moved task #48 to done for task 48.', 48, 'Moved to done.'],
  ['This is the message that Hana sent.', undefined, 'This is the message that Hana sent.'],
  ['Hana prepared the release notes.', undefined, 'Hana prepared the release notes.'],
  ['Task 4 of 8 is done.', 8, 'Task 4 of 8 is done.'],
  ['Like this:\n```\na   = 1\n```', 48, 'Like this:\n```\na   = 1\n```'],
  ['Moved task #9014 to done for task 9014.', 9014, 'Moved to done.'],
  [
    'Here’s a short summary: the lid fits.\n– Hana prepared the lid test\n- Owen will publish it\nWant me to post it?',
    undefined,
    'the lid fits.\n– Hana prepared the lid test\n- Owen will publish it',
  ],
])('of %j in a chat of task %s stays %j', (reply, task, cleaned) => {
  expect(cleanReply(reply, task)).toBe(cleaned);
});

test('it answers the message that tags it, whoever wrote the like of it later', async () => {
  // Both messages have the same text, so only the id can tell which one is the tag. Message 4 came
  // after it and must not be in the brief.
  chat.splice(0, chat.length, said(3, 7, '@rivive, plan it'), said(4, 8, '@rivive, plan it'));
  await ask({ kind: 'group', id: 12, name: 'river' });
  expect(turns[0]?.message).toBe('plan it');
  expect(turns[0]?.chatContext).toContain('Person 7: @rivive, plan it  [message id 3]');
  expect(turns[0]?.chatContext).not.toContain('[message id 4]');
  expect(post).toHaveBeenCalledWith(
    expect.objectContaining({ message_id: 3, message: '**GPT**\n\nIt is planned.' }),
    expect.anything(),
  );
  expect(readChatAgentLog('group:12', '1:7')).toMatchObject([
    { requester: 'Ines', request: 'plan it', answer: 'It is planned.', actions: ['create_task: Created it'] },
  ]);
});

test('an answer to its question follows what it was asked, until something is done or declined', async () => {
  const place: ChatAgentTarget = { kind: 'group', id: 12 };
  await ask(place, '@rivive what is planned?');
  await ask(place, '@rivive only look');
  await ask(place, '@rivive River board');
  const contents = turns.map(({ before }) => before?.map(({ content }) => content));
  // The first run reports a created task, so the second starts with nothing before it. The second
  // has 'look' in it and reports no action, so its request and answer are handed to the third.
  expect(contents).toEqual([[], [], ['only look', 'It is planned.']]);
});

test('the answer notifies nobody', async () => {
  await ask({ kind: 'group', id: 12 }, '@rivive who knows?');
  expect(post.mock.lastCall?.[0]).toMatchObject({ message: '**GPT**\n\nOwen: "all, ask @\u20608"' });
});

test('the answer stays with the employee where it cannot be posted', async () => {
  post.mockRejectedValueOnce(new Error('The task is gone.'));
  const refused = await ask({ kind: 'task', id: 48 }).catch((error) => error);
  expect(refused).toBeInstanceOf(NotPosted);
  expect(refused).toMatchObject({ message: 'The task is gone.', reply: 'It is planned.' });
  expect(readChatAgentLog('task:48', '1:7')).toEqual([]);
});

// Consent is needed for details of task 48 in another chat, but not in its own; also for past
// chats and for the employee's performance. Announcements need none.
test.each<[string, ChatAgentTarget, boolean]>([
  ['what is said of task 48', { kind: 'group', id: 12 }, true],
  ['what is said of task 48', { kind: 'task', id: 48 }, false],
  ['what we planned earlier', { kind: 'task', id: 48 }, true],
  ['how productive I was', { kind: 'group', id: 12 }, true],
  ['what the announcements say', { kind: 'group', id: 12 }, false],
])('whether it asks before it posts %s in %j: %s', async (text, target, asks) => {
  // Approval is refused here, so a run that asks ends before posting. That is why no call to post
  // means that it asked.
  await ask(target, `@rivive ${text}`).catch(() => {});
  expect(post).toHaveBeenCalledTimes(asks ? 0 : 1);
});

test('what was read in other chats is posted only with the consent of the one who asked', async () => {
  await expect(ask({ kind: 'group', id: 12 }, '@rivive catch me up')).rejects.toBeInstanceOf(NotPosted);
  expect(post).not.toHaveBeenCalled();
  approves = true;
  post.mockRejectedValueOnce(new Error('The channel is closed.'));
  await expect(ask({ kind: 'group', id: 12 }, '@rivive catch me up')).rejects.toThrow(
    'The channel is closed.',
  );
  // Consent alone does not make the step a success: when posting then fails, its last event still
  // says that nothing was posted.
  expect(events.at(-1)).toMatchObject({ type: 'tool-end', id: 'post', error: 'Not posted' });
});
