/*
 * Table by table, the tests hold three gates to what they promise: whether a message asks for a
 * tool, how loose arguments are brought into form, and which calls are sent back with a text.
 * userAskedFor answers with a boolean, normalizeToolArgs rewrites the object it is given, and
 * validateToolArgs returns undefined for a call that may go on. The cases about reminders lean on
 * the clock and the time zone that are set before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { TIMEZONE_STORAGE_KEY } from '../../../core/time';
import type { ToolInput } from '../../core/types';
import { normalizeToolArgs, userAskedFor, validateToolArgs } from '.';

beforeEach(() => {
  localStorage.setItem(TIMEZONE_STORAGE_KEY, JSON.stringify('America/New_York'));
  // Only Date is faked, so real timers still run. 14:00:30Z is 10:00:30 in New York, four hours
  // behind UTC in September: "09:59" is therefore past, and twenty minutes from now is 10:20.
  vi.useFakeTimers({ now: new Date('2026-09-25T14:00:30Z'), toFake: ['Date'] });
});
afterEach(() => {
  vi.useRealTimers();
  localStorage.clear();
});

// Near misses stand beside the hits. "yesterday" begins with "yes" but lacks the word boundary
// after it, "reassign" doesn't begin with "assign", and the dot between "take" and "off" doesn't
// cross a line break. "please summarise my day" passes for create_task only as an agreement, since
// it opens with "please". get_my_tasks passes with any words because it has no patterns.
test.each([
  ['create_task', 'Add a task to call the bank', true],
  ['create_task', 'please summarise my day', true],
  ['delete_task', 'yes', true],
  ['delete_task', ' Go ahead.', true],
  ['delete_task', 'yesterday was long', false],
  ['delete_task', 'What are my tasks for today?', false],
  ['update_task', 'reassign nothing, just look', false],
  ['set_task_status', 'mark it in  progress', true],
  ['react_to_task_message', 'give it a 👍', true],
  ['react_to_task_message', 'what did he say?', false],
  ['remove_task_assignee', 'take Omar off that one', true],
  ['remove_task_assignee', 'take it\nthen switch off', false],
  ['check_in', "i'm in", true],
  ['check_in', 'I’m in', true],
  ['check_in', 'clock me in', true],
  ['check_in', 'check-in please', true],
  ['check_in', 'when did I check my inbox?', false],
  ['check_out', 'log off', true],
  ['check_out', 'wrapping up', true],
  ['end_break', 'my break is over', true],
  ['send_chat_message', 'Message Hana that I am late', true],
  ['send_chat_message', 'now message hana to join', true],
  ['send_chat_message', 'what was the last message from Hana?', false],
  ['send_chat_message', 'let Hana know', true],
  ['create_meeting', 'put a call in my calendar', true],
  ['create_meeting', 'a 1:1 with Hana', true],
  ['create_meeting', 'which meetings do I have?', false],
  ['rsvp_meeting', "I can't make it", true],
  ['set_reminder', 'dont let me forget', true],
  ['forward_message', 'send this to Hana', true],
  ['get_my_tasks', 'anything', true],
])('%s for "%s": %s', (tool, message, isAsked) => {
  expect(userAskedFor(tool, message)).toBe(isAsked);
});

// The last column is what must be left of the arguments. A priority stays when the message names
// it or agrees ("Yes, do that"), while "Please add a task" is not enough to keep "high". "urgent"
// stays for create_task but becomes "high" for update_task. Null also depends on the tool and
// field: update_project keeps it for priority and summary, update_task drops it for description.
test.each<[string, ToolInput, string, ToolInput]>([
  ['create_task', { priority: 'high', status: '', end_time: '' }, 'add a task', {}],
  [
    'create_task',
    { priority: 'urgent', status: 'In Progress' },
    'add an urgent task',
    { priority: 'urgent', status: 'in_progress' },
  ],
  ['update_task', { priority: 'urgent', description: null }, 'make it urgent', { priority: 'high' }],
  ['create_task', { priority: 'Medium' }, 'a task of medium priority', { priority: 'moderate' }],
  ['update_task', { priority: 'high' }, 'Yes, do that', { priority: 'high' }],
  ['create_task', { priority: 'high' }, 'Please add a task', {}],
  ['set_task_status', { status: 'Completed' }, '', { status: 'done' }],
  ['set_task_status', { status: 'archived' }, '', {}],
  ['create_task', { project_id: 0 }, 'add a task', {}],
  // The card would not show that all labels go.
  ['update_project', { label_ids: null, key: null }, '', {}],
  [
    'create_project',
    { key: 'eng', priority: 'medium', summary: '' },
    '',
    { key: 'ENG', priority: 'moderate' },
  ],
  [
    'update_project',
    { priority: null, summary: null, status: 'gone' },
    '',
    { priority: null, summary: null },
  ],
])('%s brings %j into form after "%s"', (tool, args, message, form) => {
  // The row's own object is changed in place, so rows must not share one.
  normalizeToolArgs(tool, args, message);
  // toEqual takes a key that is undefined for one that is absent, so either way of dropping an
  // argument passes.
  expect(args).toEqual(form);
});

/**
 * Must stay valid as it stands: the rows below spread it and spoil one field each, and the table
 * of calls that go on passes it unchanged.
 */
const meeting = { title: 'Plan', date_time: '2026-09-28 10:00', duration_minutes: 30 };

// Each row should fail for the reason in its text alone. "2026-02-30" has the right shape but is
// no day of the calendar. The long description counts as 10,001 characters although its length in
// JavaScript is 20,002, as each emoji takes two UTF-16 units.
test.each<[string, ToolInput, string]>([
  ['create_task', { title: 'A', end_time: 'Friday' }, 'end_time must be an exact date'],
  ['create_task', { title: 'A', end_time: '2026-02-30' }, 'end_time must be an exact date'],
  ['create_task', { title: ' ' }, 'needs a title'],
  ['create_task', { title: 'A', project_id: 'GF' }, 'project_id is missing'],
  ['create_task', { title: 'A', member_ids: [4], assignee_names: ['Hana'] }, "can't have other assignees"],
  [
    'create_task',
    { title: 'A', project_id: 2, member_ids: [4] },
    'assignee_names has 0 name(s) but member_ids has 1 id(s)',
  ],
  [
    'create_task',
    { title: 'A', description: '👍'.repeat(10_001) },
    'The description is 10,001 characters; the limit is 10,000.',
  ],
  ['update_task', { task_id: 'PRJ-12' }, 'task_id is missing'],
  ['delete_task', { task_id: null }, 'task_id is missing'],
  ['set_task_status', { task_id: 7 }, 'status must be'],
  ['task_timer', { task_id: 7, action: 'stop' }, 'action must be'],
  ['create_project', { project_name: 'A', key: '1AB' }, 'The key "1AB" is invalid'],
  ['create_project', { project_name: 'A', key: 'E' }, 'The key "E" is invalid'],
  [
    'create_project',
    { project_name: 'A', start_date: '2026-09-02', end_date: '2026-09-01' },
    "can't be before",
  ],
  ['update_project', { project_id: 3, project_name: 'A' }, 'nothing to change'],
  ['update_project', { project_id: 3, lead_id: 4 }, 'Pass lead_name'],
  ['create_label', { name: 'Bug', color: 'red' }, 'hex colour'],
  ['send_chat_message', { channel_id: 0, person_id: null, message: 'Hi' }, 'Give channel_id'],
  ['create_meeting', { ...meeting, date_time: 'tomorrow' }, 'date_time must be "YYYY-MM-DD HH:MM"'],
  ['create_meeting', { ...meeting, duration_minutes: 4 }, 'between 5 and 480'],
  ['create_meeting', { ...meeting, participant_ids: [4] }, 'participant_names has 0'],
  ['set_reminder', { text: 'Call', at: '2026-09-25 09:59' }, 'already past'],
  ['set_reminder', { text: 'Call', at: 'soon' }, 'not "soon"'],
  ['forward_message', { message_id: 1, to_channel_ids: [2] }, 'to_names must list'],
  ['check_out', { summary: 'Finished it.' }, 'Write the daily summary first'],
  ['check_out', { summary: 'Today I finished the report and reviewed your notes' }, 'in the first person'],
])('%s with %j is sent back: %s', (tool, args, text) => {
  // toContain also fails on undefined, so a call that is wrongly let through can't pass here.
  expect(validateToolArgs(tool, args)).toContain(text);
});

// These sit right at the limits: exactly 10,000 emoji, and three names for two channels plus one
// person.
test.each<[string, ToolInput]>([
  ['create_task', { title: 'A', description: '👍'.repeat(10_000), end_time: '2026-09-25 17:00' }],
  ['update_project', { project_id: 3, summary: null }],
  ['create_meeting', meeting],
  [
    'forward_message',
    { message_id: 1, to_channel_ids: [2, 3], to_person_ids: [4], to_names: ['a', 'b', 'c'] },
  ],
  ['check_in', {}],
])('%s with %j goes on', (tool, args) => {
  expect(validateToolArgs(tool, args)).toBeUndefined();
});

test('a summary that somebody has dictated keeps their "you"', () => {
  const args = { summary: '- Sent the thank-you cards.\n- Called Ana.' };
  // The message holds the same sentences without dashes or line breaks, so the match has to look
  // past the list's layout.
  expect(validateToolArgs('check_out', args, 'Check me out: Sent the thank-you cards. Called Ana.')).toBe(
    undefined,
  );
  // Same arguments, but the message no longer contains the summary: only the third parameter turns
  // the answer round.
  expect(validateToolArgs('check_out', args, 'Check me out')).toContain('in the first person');
});

test('a reminder in twenty minutes becomes one on the clock, whatever else was said', () => {
  const args = { text: 'Call', in_minutes: 20, at: '2030-01-01 10:00' };
  expect(validateToolArgs('set_reminder', args)).toBeUndefined();
  // Validation has rewritten the arguments as well: in_minutes wins over the date in 2030 and is
  // gone, and 10:20:30 is cut to the minute.
  expect(args).toEqual({ text: 'Call', at: '2026-09-25 10:20' });
});
