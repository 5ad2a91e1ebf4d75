/*
 * Checks what the model is given to read, from single blocks up to the whole prompt, and how
 * internal ids are taken out of its replies. Only the loading of employees, projects and tasks is
 * mocked. Facts, chats and settings go through their real modules, and localStorage is cleared
 * after each test so that nothing carries over. Every test runs with Tokyo as the employee's time
 * zone, which the expected dates depend on.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { fire } from '../../../core/events';
import { TIMEZONE_STORAGE_KEY } from '../../../core/time';
import { loadAssistantEntities } from '../../tools/entities';
import { saveAssistantChat } from '../chats';
import { loadMemoryFacts, saveMemoryFacts } from '../memory';
import { DEFAULT_ASSISTANT_SETTINGS, saveAssistantSettings } from '../settings';
import type { AssistantAttachment } from '../types';
import { buildPrompt, scrubInternalIds } from '.';
import { attachmentTokenEstimate, buildUserContent, type HistoryMessage, trimHistory } from './content';
import { buildProfileLines, buildSessionBlock, describeTenure } from './session';

// Vitest moves this above the imports, so the prompt's modules get the mock as well. It returns
// nothing until beforeEach gives it a value.
vi.mock('../../tools/entities', () => ({ loadAssistantEntities: vi.fn() }));

/**
 * At 4,000,000 bytes a PDF is estimated at 2000 tokens, above the minimum, so the sums below show
 * that its size counts.
 */
const attachment = (kind: AssistantAttachment['kind'], more: Partial<AssistantAttachment> = {}) => ({
  id: kind,
  name: `a.${kind}`,
  kind,
  mimeType: '',
  size: 4_000_000,
  ...more,
});
const say = (role: HistoryMessage['role'], content: string): HistoryMessage => ({ role, content });

beforeEach(() => {
  // The one task that a message about gauges can name, which is where the entityCount of 1 comes
  // from.
  const tasks = [{ id: 20, title: 'Ship gauges', assigneeIds: [], assigneeNames: [] }];
  vi.mocked(loadAssistantEntities).mockResolvedValue({
    employees: [],
    projects: [],
    tasks,
    isComplete: true,
  });
  // Stored as JSON, hence the quotes that stringify adds.
  localStorage.setItem(TIMEZONE_STORAGE_KEY, JSON.stringify('Asia/Tokyo'));
});
afterEach(() => localStorage.clear());

describe('internal ids leave a reply', () => {
  // An id in brackets goes together with the blanks before it, so none is left in front of a full
  // stop. A bare number such as 1042 goes with or without "#", while "#45" stays.
  test.each([
    ['Call the bank [task id 42].', 'Call the bank.'],
    ['Sent (message 123) to Ali  [internal id 7, project 3]', 'Sent to Ali'],
    ['Lunch [event id 5, meeting id 9] [reminder id 1766-ab12]', 'Lunch'],
    ['It is done, task_id: 7, for Ali', 'It is done, for Ali'],
    ['See task 1042 and task #45', 'See task and task #45'],
    ['Moved task #1042 to done for task 1042.', 'Moved task to done.'],
    ['Two  blanks', 'Two blanks'],
  ])('%s', (reply, cleaned) => {
    expect(scrubInternalIds(reply)).toBe(cleaned);
  });

  // Covers addresses in links, fenced code even while its fence is still open, inline code,
  // indentation, and the two blanks that break a line in Markdown.
  test.each([
    '- One\n  - Two\n    [x](https://a.b/?task_id=7)',
    'So:\n```python\nif x:\n    f(task_id=7,  y)\n```',
    '```python\ndef f(task_id=7):\n    return  1',
    'Set `task_id=7  ` there',
    'A line  \nbroken by two blanks',
  ])('and nothing else changes: %j', (reply) => {
    expect(scrubInternalIds(reply)).toBe(reply);
  });

  // The second argument is the employee's own text. 4711 and 1200 occur in it and stay, 8 doesn't
  // and goes. Without that text all three go.
  test('a number that the employee has written stays', () => {
    const reply = 'Project 4711 meets in event 1200 (task 8).';
    expect(scrubInternalIds(reply, 'Translate: Prosjekt 4711 i 1200')).toBe(
      'Project 4711 meets in event 1200.',
    );
    expect(scrubInternalIds(reply)).toBe('Project meets in event.');
  });

  // The indentation and the dash must survive, or the list would fall apart. A line that holds
  // nothing but an id becomes empty.
  test('a line that begins with one keeps its place', () => {
    expect(scrubInternalIds('Tasks:\n  - [task id 7] Call\n(task 8)')).toBe('Tasks:\n  - Call\n');
  });

  test('also while it is written', () => {
    const reply =
      'Moved task #1042.\n\n```\ntask_id=7\n\ntask_id=8\n```\n\nSee  (task 8), then [task id 9] stop';
    // Cleans every beginning of the reply in turn, as happens while it streams in. The last
    // result, that of the whole reply, must not depend on the calls before it.
    const shown = [...reply].map((_, end) => scrubInternalIds(reply.slice(0, end + 1))).at(-1);
    expect(shown).toBe('Moved task.\n\n```\ntask_id=7\n\ntask_id=8\n```\n\nSee, then stop');
    // A reply that doesn't continue the one before is cleaned from its own start.
    expect(scrubInternalIds('Another one  (task 8)')).toBe('Another one');
  });
});

test('the session tells the days on the clocks of the employee', () => {
  const facts = {
    userName: 'Ines',
    companyName: 'Tarnfield',
    employeeId: 5,
    customInstructions: ' Be brief ',
  };
  // 16:00 UTC on Saturday is 01:00 on Sunday in Tokyo, so today is the 27th. The list names the
  // weekdays up to the next Sunday and so runs into the new year.
  const block = buildSessionBlock({ ...facts, now: new Date('2026-12-26T16:00:00Z') });
  expect(block).toContain('- Today: Sunday, December 27, 2026 (Asia/Tokyo)');
  expect(block).toContain(
    '- Dates: today = 2026-12-27, tomorrow = 2026-12-28, Tuesday = 2026-12-29, Wednesday = 2026-12-30, Thursday = 2026-12-31, Friday = 2027-01-01, Saturday = 2027-01-02, Sunday = 2027-01-03\n',
  );
  expect(block).toContain('- User: Ines, at Tarnfield\n- For "me" / "I" / "myself" in actions');
  // The instructions lose their outer blanks and come at the very end.
  expect(block.endsWith("\n\nThe user's custom instructions:\nBe brief")).toBe(true);
});

// Line breaks and repeated blanks in the name shrink to one. Neither the role nor the empty second
// shift gets a line.
test('the profile gives a line for whatever it has', () => {
  const employee = {
    name: ' Ines\n Halvorsen ',
    job_title: 'Lead',
    role: 'lead',
    email: 'ines@tarnfield.com',
  };
  const shifts = [{ start_time: '09:00', end_time: '17:00', time_zone: 'Asia/Tokyo', shift_type: 'Day' }, {}];
  localStorage.setItem('profileData', JSON.stringify({ employee, shifts }));
  expect(buildProfileLines()).toEqual([
    'Name: Ines Halvorsen',
    'Job title: Lead',
    'Work email: ines@tarnfield.com',
    'Working hours: 9:00 AM–5:00 PM (Day)',
  ]);
  // Unreadable data gives an empty profile and no error, so a prompt can still be built.
  localStorage.setItem('profileData', '{');
  expect(buildProfileLines()).toEqual([]);
});

// Counts calendar months and not days: November 30 is "1 month ago" after 26 days. The current
// month and a future one get no span, and a date that can't be read gives an empty text.
test.each([
  ['2026-12-01', 'joined December 2026'],
  ['2026-11-30T00:00:00Z', 'joined November 2026 (1 month ago)'],
  ['2024-12-31', 'joined December 2024 (2 years ago)'],
  ['March 5, 2026', 'joined March 2026 (9 months ago)'],
  ['2027-03-01', 'joined March 2027'],
  ['soon', ''],
])('who came on %s "%s"', (date, text) => {
  // Months count from 0 here, so 11 is December.
  expect(describeTenure(date, new Date(2026, 11, 26))).toBe(text);
});

test('a picture is seen with its message only, a text always', () => {
  const files = [attachment('text', { text: 'Notes' }), attachment('image', { dataUrl: 'data:,' })];
  const written = 'Look\n\n<file name="a.text">\nNotes\n</file>';
  expect(buildUserContent('Look', files, true)).toEqual([
    { type: 'input_text', text: written },
    { type: 'input_image', image_url: 'data:,', detail: 'auto' },
  ]);
  // Without isCurrent the result is one plain string, with the picture's note in place of the
  // picture.
  expect(buildUserContent('Look', files)).toBe(
    `${written}\n\n[Image "a.image" was attached to this message earlier and is no longer visible to you.]`,
  );
  expect(buildUserContent('', [attachment('pdf', { dataUrl: 'data:,' })], true)).toMatchObject([
    { text: '(See the attached files.)' },
    { type: 'input_file', filename: 'a.pdf' },
  ]);
  const all = [...files, attachment('pdf')];
  // For the current message 2 for "Notes", 1000 for the picture and 2000 for the PDF; later 2 and
  // twice 10 for the notes.
  expect([attachmentTokenEstimate(all, true), attachmentTokenEstimate(all)]).toEqual([3002, 22]);
});

// Each of these messages costs 5: one token of text and 4 for the message itself. Two make exactly
// 10 and fit, three make 15 and exceed 14. With a budget of -5 even an empty history is too much,
// so the loop must end when no message is left.
test.each<[string, HistoryMessage[], number, number]>([
  ['all fits', [say('user', 'abcd'), say('assistant', 'abcd')], 10, 0],
  ['a question goes with its answer', [say('user', 'a'), say('assistant', 'b'), say('user', 'c')], 14, 2],
  ['an answer at the start goes alone', [say('assistant', 'a'), say('user', 'b'), say('user', 'c')], 14, 1],
  ['no room at all', [say('user', 'a'), say('user', 'b')], -5, 2],
])('of the history: %s', (_, history, budget, dropped) => {
  expect(trimHistory(history, budget)).toEqual({ kept: history.slice(dropped), dropped });
});

describe('the whole input', () => {
  const history = [say('user', 'Who ships the gauges?'), say('assistant', 'Ali')];
  // The first nine characters are enough to tell the blocks apart and to check their order.
  const heads = async (...input: Parameters<typeof buildPrompt>) =>
    (await buildPrompt(...input)).messages.map((one) =>
      'content' in one ? String(one.content).slice(0, 9) : '',
    );

  test('comes in its order, and without what is remembered when memory is off', async () => {
    const times = { createdAt: '', updatedAt: '2026-12-01T00:00:00Z', useCount: 0 };
    saveMemoryFacts([
      { id: '1', scope: 'user', category: 'role', subject: 'title', value: 'Lead', origin: 'auto', ...times },
    ]);
    saveAssistantChat('old', [{ id: 'u-1', role: 'user', content: 'Gauges drift' }]);
    // The wording has to do three things: ask for a change of status, refer to an earlier chat,
    // and share words with both that chat and the mocked task.
    const message = 'Mark it as done, as we discussed for drift of gauges';
    const options = { mode: 'fast', chatContext: 'CHAT BRIEF' } as const;
    expect(await heads(history, message, options)).toEqual([
      'You are R',
      'SESSION\n-',
      'MEMORY — ',
      'Who ships',
      'Ali',
      'PAST CONV',
      'CHAT BRIE',
      'WORKSPACE',
      'RESPONSE ',
      'Mark it a',
    ]);
    const built = await buildPrompt(history, message, options);
    expect(built).toMatchObject({
      recalledFacts: 1,
      pastChats: 1,
      entityCount: 1,
      droppedTurns: 0,
      intent: 'change_status',
    });
    saveAssistantSettings({ ...DEFAULT_ASSISTANT_SETTINGS, memoryEnabled: false });
    // With memory off, the facts and the old chats are both missing, although this message refers
    // to them. There is no mode either, so its instructions are absent too.
    expect(await heads([], message)).toEqual(['You are R', 'SESSION\n-', 'WORKSPACE', 'Mark it a']);
    // Two prompts were built with memory on. The third, with memory off, must not count as a use.
    expect(loadMemoryFacts()[0]?.useCount).toBe(2);
  });

  test('leaves out old messages that have no room', async () => {
    // About 75,000 tokens each: one of them fits beside the rest, two don't. The first is followed
    // by another question and not by an answer, so it is dropped alone.
    const long = say('user', 'x'.repeat(300_000));
    expect(await buildPrompt([long, long, ...history], 'Thanks')).toMatchObject({ droppedTurns: 1 });
  });

  test('is nothing for the next company', async () => {
    // The workspace changes while the data is loading, and then the loading fails. The caller must
    // hear of the change and not of the loader's own error.
    vi.mocked(loadAssistantEntities).mockImplementation(async () => {
      fire('workspace:changed');
      throw new Error('Left');
    });
    await expect(buildPrompt([], 'Mark it as done')).rejects.toThrow('The workspace has changed');
  });
});
