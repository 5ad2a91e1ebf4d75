/** The assistant's own tools read this company, in whichever form it speaks. */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { FORMS } from '../../dialect';
import { INES, type Visit, visitCompany } from './testing';

let visit: Visit;
let run: (tool: string, input?: object) => Promise<string>;

// Much of the interface is loaded with the tools.
beforeAll(async () => {
  visit = await visitCompany();
  // The token and the workspace must be in localStorage before the tools run, and visitCompany
  // must have made localStorage before either can be written.
  const { data } = await visit.post('/workspace/switch', { workspace_id: 12 }, visit.token);
  localStorage.setItem('authToken', data.token);
  localStorage.setItem('current_workspace', JSON.stringify({ company: { id: 12 }, employee: { id: 101 } }));
  const { runAssistantTool } = await import('../../../../ui/assistant/tools/dispatch');
  // The input is copied, so a tool that changes it cannot alter the entries of READS, which are
  // used again in each round.
  run = async (tool, input = {}) => (await runAssistantTool(tool, { ...input })).text;
}, 120_000);
// An empty dialect brings back the plain forms, so a test does not inherit those of the one
// before.
beforeEach(() => visit.controls.dialect({}));
afterAll(() => visit.company.stop());

/**
 * These calls should read without changing anything, as their texts are compared from round to
 * round. read_chat stands here twice, by channel and by person.
 */
const READS: [tool: string, input?: object][] = [
  ['get_my_tasks', { status: 'all' }],
  ['get_task_details', { task_id: 901 }],
  ['get_task_activity', { task_id: 901 }],
  ['list_task_chats'],
  ['read_task_chat', { task_id: 901 }],
  ['list_trash'],
  ['list_labels'],
  ['get_my_projects', { scope: 'company' }],
  ['get_project_details', { project_id: 41 }],
  ['get_project_tasks', { project_id: 41 }],
  ['get_my_attendance', { period: 'this_month' }],
  ['get_my_timesheet'],
  ['get_my_performance'],
  ['get_my_calendar'],
  ['get_announcements'],
  ['find_people'],
  ['list_chats'],
  ['read_chat', { channel_id: 501 }],
  ['read_chat', { person_id: 103 }],
  ['search_chat', { query: 'the' }],
  ['catch_up'],
];

/**
 * A rejected call becomes a text such as "Error: ...", so one failure does not end the round and
 * the filter in the test can find it.
 */
const readAll = () =>
  Promise.all(READS.map(async ([tool, input]) => `${tool}: ${await run(tool, input).catch(String)}`));

test('the tools read the same, in whichever form it is said', async () => {
  const plain = await readAll();
  expect(plain.filter((text) => /Error: |undefined|NaN/.test(text))).toEqual([]);
  // With each step everything is said in its next form.
  const steps = Math.max(...Object.values(FORMS).map(({ length }) => length));
  // Step 0 is the plain reading above. A name with fewer forms stays at its last one: with two
  // forms, step 3 takes the second again.
  for (let step = 1; step < steps; step++) {
    const forms = Object.entries(FORMS).map(([name, all]) => [name, all[step] ?? all.at(-1)]);
    await visit.controls.dialect({ forms: Object.fromEntries(forms) });
    expect(await readAll(), `step ${step}`).toEqual(plain);
  }
});

test('what the assistant reads of a chat stays unread', async () => {
  type Contacts = { data: Record<'contacts' | 'groups', { id: number; unread_count: number }[]> };
  const unread = async () => {
    const { data } = await visit.controls.as<Contacts>(INES, 'GET', '/chat/contacts');
    return [...data.contacts, ...data.groups].map(({ id, unread_count }) => [id, unread_count]);
  };
  const before = await unread();
  // Without an unread message at the start the comparison at the end would prove nothing.
  expect(before.some(([, count]) => count)).toBe(true);
  await run('catch_up');
  // The ids of people and groups are mixed here, so each is tried as both, and the kind that does
  // not fit may fail.
  for (const [id] of before) {
    await run('read_chat', { person_id: id }).catch(() => {});
    await run('read_chat', { channel_id: id, limit: 50 }).catch(() => {});
  }
  expect(await unread()).toEqual(before);
});

test('an event that ends on another day says on which', async () => {
  const events = [
    { title: 'Workshop', start_time: '2027-01-05 10:00:00', end_time: '2027-01-06 11:00:00' },
    { title: 'Late tea', start_time: '2027-01-05 23:00:00', end_time: '2027-01-06 00:00:00' },
  ];
  for (const event of events)
    await visit.controls.as(INES, 'POST', '/calendar/events', {
      ...event,
      event_type: 'event',
      timezone: 'UTC',
    });
  const calendar = await run('get_my_calendar', { start_date: '2027-01-05', end_date: '2027-01-05' });
  const times = events.map(({ title }) => calendar.match(`- (.*): "${title}"`)?.[1]);
  // Asking for the 5th alone brings both events. The workshop ends at 11:00 the next day and names
  // that day; the tea ends exactly at midnight, which still belongs to the evening, so the time is
  // enough.
  expect(times).toEqual(['Tue, Jan 5, 10:00 AM–Wed, Jan 6, 11:00 AM', 'Tue, Jan 5, 11:00 PM–12:00 AM']);
});
