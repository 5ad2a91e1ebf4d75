/*
 * Checks the way from the words of a message to what the model is told: the intent and names found
 * in it, the block about the workspace built from them, and the excerpts of earlier chats. The
 * directory of people, projects and tasks is mocked, while chats and the signed-in employee go
 * through `localStorage`. Each test therefore starts with a fresh workspace entry and ends with
 * the storage cleared.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { loadAssistantEntities } from '../../tools/entities';
import { saveAssistantChat } from '../chats';
import type { AssistantMessage } from '../types';
import { detectIntent, extractNameCandidates, extractPersonNames } from './names';
import { PAST_CHAT_PATTERN, recallPastChats } from './past-chats';
import { buildWorkspaceContext } from './workspace';

vi.mock('../../tools/entities', () => ({ loadAssistantEntities: vi.fn() }));

/**
 * Each assignee is called Ali Raza here, whatever the id. For task 22, which belongs to employee
 * 1, the tests look at the title only.
 */
const task = (id: number, title: string, assigneeIds: number[] = []) => ({
  id,
  title,
  status: 'todo',
  projectId: 9,
  projectName: 'Calibration',
  assigneeIds,
  assigneeNames: assigneeIds.map(() => 'Ali Raza'),
});
/**
 * Two people called Owen make the first name alone ambiguous. Task 21 has nobody assigned, so it
 * can be found by its words only.
 */
const entities = {
  employees: [
    { id: 1, name: 'Ines Halvorsen', role: 'Lead' },
    { id: 2, name: 'Ali Raza' },
    { id: 3, name: 'Owen Bell' },
    { id: 4, name: 'Owen Treharne' },
  ],
  projects: [
    { id: 9, name: 'Calibration' },
    { id: 8, name: 'Home visits' },
  ],
  tasks: [task(20, 'Call the bank', [2]), task(21, 'Ship gauges'), task(22, 'Sort invoices', [1])],
  isComplete: true,
};

beforeEach(() => {
  // Set before each test because one of them makes the load fail, and that would last into the
  // next.
  vi.mocked(loadAssistantEntities).mockResolvedValue(entities);
  const workspace = { company: { id: 1, name: 'Tarnfield' }, employee: { id: 1, name: 'Ines Halvorsen' } };
  localStorage.setItem('current_workspace', JSON.stringify(workspace));
});
afterEach(() => localStorage.clear());

// "Forgive" holds the letters of "give" and must not count as an assignment. "Find the bug" needs
// both a word of asking and a word for a task.
test.each([
  ['Please hand it over to Hana', 'assign_task'],
  ['Put Owen on the survey', 'assign_task'],
  ['Add a task', 'create_task'],
  ['Mark it as done', 'change_status'],
  ['What is Ali working on?', 'query_workload'],
  ['Find the bug', 'query_task'],
  ['Thanks a lot!', 'none'],
  ['I forgive you', 'none'],
])('"%s" means %s', (message, intent) => {
  expect(detectIntent(message)).toBe(intent);
});

// The second column holds those surely meant as people, the third whatever may be a name. A full
// name is also split into its words, curly apostrophes count as straight ones, "There’s" is
// nobody, and "PDF" is no name because its second letter is a capital.
test.each([
  ['Assign it to Ali Raza and Owen', ['Ali Raza'], ['Ali Raza', 'Ali', 'Raza', 'Owen']],
  ['What’s on Owen’s list? There’s a lot', ['Owen'], ['Owen']],
  ['A note for Zoë Task, to me', ['Zoë'], ['Zoë', 'me']],
  ['Draft it with Photoshop on Monday', ['Photoshop'], ['Photoshop']],
  ['Send the PDF to the team', [], []],
])('whom "%s" names', (message, people, candidates) => {
  expect(extractPersonNames(message)).toEqual(people);
  expect(extractNameCandidates(message)).toEqual(candidates);
});

// Each case gives its title, the message, the texts the block must hold and those it must not.
describe('what the model is told of the workspace', () => {
  test.each<[string, string, string[], string[]]>([
    ['nothing for a word of thanks', 'Thanks!', [], ['WORKSPACE']],
    [
      'ids of people, their tasks and where a task may go',
      'Assign the survey to Ali',
      [
        '  - You are talking to Ines Halvorsen at Tarnfield  [their internal id 1]',
        'People mentioned:\n  - Ali Raza  [internal id 2]',
        '  - "Call the bank" (status: todo, project: Calibration, assigned to: Ali Raza)  [internal id 20, project 9]',
        'Available projects:\n  - Calibration  [internal id 9]',
      ],
      ['\nProjects:', 'Not found'],
    ],
    [
      'who could be meant',
      'Give it to Owen',
      ['  - "Owen" could be: Owen Bell (id 3) or Owen Treharne (id 4)'],
      ['People mentioned'],
    ],
    [
      'who is unknown, but not every unknown word',
      'Assign Figma to Zelda',
      ['Not found in this workspace: Zelda. Say so'],
      ['Figma'],
    ],
    [
      'the employee themselves, and no project for "me"',
      'Assign it to me',
      ['  - Ines Halvorsen — Lead  [internal id 1]', '"Sort invoices"'],
      ['\nProjects:'],
    ],
    [
      'a project by its name',
      'Add a task in Home',
      ['Projects:\n  - Home visits  [internal id 8]'],
      ['Available'],
    ],
  ])('%s', async (_, message, told, untold) => {
    const { block } = await buildWorkspaceContext(message);
    for (const text of told) expect(block).toContain(text);
    for (const text of untold) expect(block).not.toContain(text);
  });

  // "Mark it as done" matches no title and names nobody, so the earlier text is searched and
  // "gauges" leads to task 21. When the load fails, the intent is still reported and only the
  // block is empty.
  test('the task that was spoken of before, and nothing when the directory cannot be loaded', async () => {
    const { tasks } = await buildWorkspaceContext('Mark it as done', 'Who ships the gauges?');
    expect(tasks.map(({ id }) => id)).toEqual([21]);
    vi.mocked(loadAssistantEntities).mockRejectedValue(new Error('Offline'));
    expect(await buildWorkspaceContext('Mark it as done')).toMatchObject({
      intent: 'change_status',
      block: '',
    });
  });
});

test('earlier chats are found by their words, the best first, and never the open one', () => {
  const say = (role: AssistantMessage['role'], content: string) => ({ id: content, role, content });
  // The texts take turns, beginning with the employee: even positions are theirs, odd ones the
  // assistant's.
  const chat = (id: string, ...texts: string[]) =>
    saveAssistantChat(
      id,
      texts.map((text, index) => say(index % 2 ? 'assistant' : 'user', text)),
    );
  chat('title-only', 'Gauges and drift');
  // The second save keeps the title made from the first, so the words asked for are left in the
  // title alone. With no message to quote, the chat must not be found.
  saveAssistantChat('title-only', [say('user', 'Hello')]);
  chat('two', 'Good morning', 'Hi', 'Why do they\n drift?', 'Gauges drift in the cold.', 'Thanks');
  chat('one', 'Gauges');
  chat('open', 'Why do gauges drift in winter?');
  const message = 'What did you say last time about why gauges drift?';
  // Checked apart, since `recallPastChats` does not look at the pattern itself.
  expect(PAST_CHAT_PATTERN.test(message)).toBe(true);
  // Both chats score 2: "two" has both words in one message, "one" has "Gauges" once in its
  // message and once in its title. The better single message decides, so "two" comes first. Its
  // best message is an answer, so the question before it is quoted too.
  expect(recallPastChats(message, 'open')).toEqual([
    expect.objectContaining({
      chatId: 'two',
      excerpt: 'User: Why do they drift?\nAssistant: Gauges drift in the cold.',
    }),
    expect.objectContaining({ chatId: 'one', excerpt: 'User: Gauges' }),
  ]);
  expect(recallPastChats('What did you say last time?')).toEqual([]);
});
