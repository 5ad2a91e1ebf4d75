/*
 * Checks the sentences that an employee reads before approving an action. Each row of the table
 * gives a tool, its input and the complete card, compared as exact text, so a change of wording or
 * of order shows up here. A last test goes through the whole catalogue with empty input.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { TIMEZONE_STORAGE_KEY } from '../../../core/time';
import type { ToolInput } from '../../core/types';
import { ACTION_TOOLS } from '../catalogue';
import { describeAction } from '.';

// Meeting times are formatted in the stored zone. Without a fixed one the expected `5:00 PM` would
// depend on the machine.
beforeEach(() => localStorage.setItem(TIMEZONE_STORAGE_KEY, JSON.stringify('America/New_York')));
afterEach(() => localStorage.clear());

const task = { task_id: 7, task_title: 'Call the bank' };
/**
 * 999 characters, well over the 200 that a preview shows. The same text is expected whole in a
 * description and cut in a forwarded message, where the whole follows below.
 */
const long = 'word '.repeat(200).trim();

// In the row about the keys, `2\*3` and `2*3` count as the same line and the two trailing spaces
// do not matter, so only `At 9` and `Ask Omar` are listed as removed. A `null` differs from a
// missing field: it clears a summary, a lead or a date, while a missing one is not mentioned.
test.each<[string, ToolInput, string]>([
  [
    'create_task',
    { title: 'Call', project_name: 'No project (only you)' },
    'Create task "Call", as a personal task (only you)',
  ],
  [
    'create_task',
    {
      title: 'Call',
      project_id: 3,
      project_name: 'Launch',
      assignee_names: ['Hana', 'Omar'],
      priority: 'high',
      status: 'in_progress',
      label_names: ['Bug'],
      start_time: '2026-09-24',
      end_time: '2026-09-25',
      description: long,
    },
    `Create task "Call", in Launch, assigned to Hana, Omar, high priority, status In progress, labels Bug, start 2026-09-24, due 2026-09-25\n\nDescription:\n${long}`,
  ],
  // The title would turn what follows it.
  [
    'create_task',
    { title: 'Call\u202e', priority: 'urgent' },
    'Create task "\u2068Call\u202e\u2069", as a personal task (only you), high priority',
  ],
  ['update_task', { ...task, label_ids: [] }, 'Edit "Call the bank": clear the labels'],
  ['update_task', task, 'Edit "Call the bank": no changes'],
  [
    'update_task',
    { task_id: 7, description: 'New', project_id: null },
    'Edit task 7: update the description, make it a personal task (only you)\n\nDescription:\nNew',
  ],
  [
    'update_task',
    {
      ...task,
      description: 'At 10  \nBring 2*3 keys',
      description_before: 'At 9\nBring 2\\*3 keys\n\nAsk Omar',
    },
    'Edit "Call the bank": update the description\n\nDescription:\nAt 10  \nBring 2*3 keys\n\nRemoved from it:\nAt 9\nAsk Omar',
  ],
  ['update_task', { ...task, project_id: 4 }, 'Edit "Call the bank": move to project 4 (it gets a new ID)'],
  [
    'save_daily_summary',
    { summary: 'Fixed it.', summary_before: '<p>Read <b>all</b></p><ul><li>Tea &amp; milk</li></ul>' },
    "Save today's daily summary:\n\nFixed it.\n\nIt replaces what you have saved:\n\nRead all\nTea & milk",
  ],
  ['set_task_status', { ...task, status: 'done' }, 'Set "Call the bank" to Done (for everyone on it)'],
  [
    'react_to_task_message',
    { ...task, message_id: 3, emoji: '👍' },
    'React 👍 to message 3 in the "Call the bank" chat',
  ],
  ['task_timer', { ...task, action: 'complete' }, 'Mark complete and stop the timer on "Call the bank"'],
  [
    'create_project',
    { project_name: 'Launch', key: 'LP', priority: 'moderate' },
    'Create project "Launch" (key LP), medium priority, open to everyone in the company',
  ],
  [
    'update_project',
    {
      project_id: 3,
      project_name: 'Launch',
      summary: null,
      lead_id: null,
      end_date: null,
      description: null,
    },
    'Edit project "Launch": clear the summary, no lead, target → none, clear the description',
  ],
  [
    'add_project_members',
    { project_name: 'Launch', member_ids: [1, 2] },
    'Add 2 people to "Launch" (they\'ll see every task in it)',
  ],
  ['archive_project', { project_name: 'Launch' }, 'Archive "Launch" (no new tasks; everything is kept)'],
  ['archive_project', { project_name: 'Launch', archive: false }, 'Unarchive "Launch"'],
  [
    'send_chat_message',
    { channel_id: 5, channel_name: '#general', message: 'Hi' },
    'Send to #general, as you:\nHi',
  ],
  // What the name says does not count where the message goes elsewhere.
  [
    'send_chat_message',
    { channel_name: 'general', person_id: 4, person_name: 'Hana', message: 'Hi' },
    'Send to Hana, as you:\nHi',
  ],
  [
    'create_meeting',
    { title: 'Plan', date_time: '2026-09-25 17:00', duration_minutes: 30, participant_names: ['Hana'] },
    'Schedule "Plan" on Fri, Sep 25, 5:00 PM for 30 min with Hana (Google Meet)',
  ],
  [
    'forward_message',
    { message_preview: 'Lunch?', to_names: ['general', 'Hana'], caption: 'See' },
    'Forward "Lunch?" to general, Hana, with: "See"',
  ],
  [
    'forward_message',
    { message_preview: long, to_names: ['Hana'] },
    `Forward "${long.slice(0, 200)}…" to Hana\n\nThe whole message:\n${long}`,
  ],
  ['cancel_meeting', {}, 'Cancel the meeting for everyone invited'],
])('%s with %j says what it does', (tool, args, text) => {
  expect(describeAction(tool, args)).toBe(text);
});

// An input without any fields must still give a readable sentence. The last part of the pattern
// catches a bare tool name such as `create_task`, which is what comes back for a tool that has no
// card.
test('every action has a card, whatever the model left out', () => {
  for (const tool of ACTION_TOOLS) expect(describeAction(tool, {})).not.toMatch(/undefined|null|^\w+_\w+$/);
});
