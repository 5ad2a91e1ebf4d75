/*
 * Runs preflightAction against served answers and a fixed clock, and looks at what it returns and
 * what it writes into the arguments. The tables cover in turn actions held back for a reason,
 * actions whose subject cannot be named, actions that go on, and the text of the card that
 * describeAction makes afterwards. The last two tests go over all action tools at once and count
 * the requests. Each test calls answer first, because the lookups read from what it serves; the
 * session, zone and time come from beforeEach.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire } from '../../../../core/events';
import { type Answers, Refused, type SentRequest, serve } from '../../../../core/session/fixtures';
import { SESSION } from '../../../../core/storage/keys';
import { TIMEZONE_STORAGE_KEY } from '../../../../core/time';
import type { ToolInput } from '../../../core/types';
import { ACTION_TOOLS, ASSISTANT_TOOLS } from '../../catalogue';
import { formatChatLines, normalizeAssistantChatMessages } from '../../messages';
import { describeAction } from '../describe';
import { preflightAction } from '.';

/**
 * Set anew by each call of answer, so it holds the requests of the current test only. The last
 * test reads it.
 */
let sent: SentRequest[];
/**
 * The case's own answers are spread last and can replace the employees. Two people share the name
 * Omar Reyes, so that a card has to add the job title to tell them apart; Hana Kim needs none.
 */
const answer = (answers: Answers) => {
  sent = serve({
    '/company-employees': {
      data: [
        { id: 4, name: 'Hana Kim' },
        { id: 9, name: 'Omar Reyes', job_title: 'Driver' },
        { id: 10, name: 'Omar Reyes', job_title: 'Cook' },
      ],
    },
    ...answers,
  });
};

beforeEach(() => {
  // Only Date is faked, so promises and timers run as usual while the time stands still. 14:00 UTC
  // is 10:00 AM in New York and 16:00 in Oslo.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-09-25T14:00:00Z') });
  localStorage.setItem('authToken', '1|first');
  // The zone is stored as JSON, quotes included, unlike the plain token above.
  localStorage.setItem(TIMEZONE_STORAGE_KEY, JSON.stringify('America/New_York'));
  // Employee 3 is the user in all cases: messages, reactions and answers to invitations with this
  // id are the user's own. The shift has another zone than the employee, so a mix-up of the two
  // shows in the clock times.
  const profile = { employee: { id: 3 }, shifts: [{ time_zone: 'Europe/Oslo' }] };
  localStorage.setItem(SESSION.profileData, JSON.stringify(profile));
});
afterEach(() => {
  // Everything that beforeEach and answer set up is taken back here, so that no case leans on the
  // state of the one before.
  fire('workspace:changed');
  localStorage.clear();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const day = (data: object): Answers => ({ '/current-summary': { data } });
/**
 * The time is on the clock of the shift: 15:10 in Oslo is 13:10 UTC, which the first case expects
 * as 9:10 AM in New York.
 */
const working = day({ is_checkedout: false, is_break: false, check_in: '2026-09-25 15:10' });
/**
 * Differs from the next one in check_in alone. With is_checkedout true, a missing check_in means
 * not checked in yet, while a given one means that the day is over.
 */
const atHome = day({ is_checkedout: true, check_in: null });
const gone = day({ is_checkedout: true, check_in: '2026-09-25 09:00' });

const board = (...todo: object[]): Answers => ({
  '/tasks/board': { data: { todo, done: [{ id: 8, title: 'Old' }] } },
});
const running = { tracker_id: 1, is_running: true, is_paused: false };
/**
 * A paused timer is not running either, which is why pausing it a second time is refused.
 */
const paused = { tracker_id: 2, is_running: false, is_paused: true };
/**
 * Carries no rights at all. The task checks refuse only where a right is explicitly false, so the
 * bare task may be edited and deleted.
 */
const task = (more: object): Answers => ({
  '/tasks/7': { data: { id: 7, title: 'Call', identifier: 'PRJ-7', ...more } },
});
/**
 * Here the right has to be given, because ofProject refuses whenever can_manage is not truthy.
 */
const project = (more: object): Answers => ({
  '/projects/5': { data: { project_id: 5, project_name: 'Launch', can_manage: true, ...more } },
});
/**
 * Ids count from 1 in the order of the names: with "Launch Plan" and "Marketing", project 2 is
 * Marketing and project 9 does not exist.
 */
const projects = (...names: string[]): Answers => ({
  '/get-projects': { data: names.map((project_name, index) => ({ project_id: index + 1, project_name })) },
});
/**
 * Written by the user five minutes before the fixed time. Markup and the double space are there so
 * that "on it" matches only if both, and the capital letter, are ignored in the comparison.
 */
const taskChat = (more: object): Answers => ({
  '/tasks/7/chat/messages': {
    data: {
      messages: [
        { id: 1, message: '<p>On  it</p>', sender: { id: 3 }, created_at: '2026-09-25 13:55:00', ...more },
      ],
    },
  },
});
/**
 * The time is UTC without saying so: 13:55 lies five minutes back and counts as a repeat, 13:45
 * lies fifteen minutes back and does not.
 */
const said = (created_at: string, message = 'Lunch?'): Answers => ({
  '/chat/messages/4': { data: { messages: [{ id: 1, sender_id: 3, message, created_at }] } },
});
/**
 * What the search finds need not be what was asked for: one case looks for message 34 and gets 35,
 * which must not pass for it.
 */
const found = (id: number, message: string): Answers => ({
  '/chat/search': { data: { messages: [{ id, message }] } },
});
/**
 * Midnight UTC on the 26th is 8:00 PM on the 25th in New York, so the event lies on another day
 * for the server than for the employee. The event has id 6 and its meeting id 60, so a check that
 * confuses the two finds nothing.
 */
const event = (more: object): Answers => ({
  '/calendar/events': {
    data: [
      {
        id: 6,
        title: 'Sync',
        start_time: '2026-09-26 00:00:00',
        end_time: '2026-09-26 01:00:00',
        meeting: { id: 60 },
        ...more,
      },
    ],
  },
});
/**
 * Runs from 8:30 to 9:00 PM in New York, which is the second half of the event above.
 */
const evening = { title: 'Plan', date_time: '2026-09-25 20:30', duration_minutes: 30 };

// The reason is a piece of the expected sentence, chosen so that it tells the branch. The last
// entry is what the employee wrote; it matters to create_task, where "add a task for the launch"
// does not choose project 2, Marketing. The project with a twin is named in the message, as the
// question about the project would otherwise come first. In the case with the refused task, the
// check of the task rejects and is passed over, and the next check still finds the priority
// unchanged.
test.each<[tool: string, args: ToolInput, answers: Answers, reason: string, message?: string]>([
  // The clock of the shift is not the employee's.
  ['check_in', {}, working, 'already checked in (status: Working, since 9:10 AM)'],
  ['check_in', {}, gone, 'already checked out today'],
  ['start_break', {}, atHome, 'current status is "not checked in"'],
  ['end_break', {}, working, 'isn\'t on a break (status: "Working")'],
  ['check_out', {}, gone, 'isn\'t checked in (status: "Checked out")'],

  ['task_timer', { task_id: 7, action: 'start' }, board(), "isn't on the user's board"],
  [
    'task_timer',
    { task_id: 7, action: 'start' },
    board({ id: 7, title: 'Call' }, { id: 8, title: 'Bill', tracker: running }),
    'already running, on "Bill"',
  ],
  [
    'task_timer',
    { task_id: 7, action: 'resume' },
    board({ id: 7, title: 'Call', tracker: running }),
    `isn't paused — it's already running.`,
  ],
  [
    'task_timer',
    { task_id: 7, action: 'pause' },
    board({ id: 7, title: 'Call', tracker: paused }),
    "so it can't be paused",
  ],
  [
    'task_timer',
    { task_id: 7, action: 'complete' },
    board({ id: 7, title: 'Call', tracker: null }),
    'has no timer yet',
  ],

  [
    'set_task_status',
    { task_id: 7, status: 'done' },
    task({ status: 'completed' }),
    'PRJ-7 "Call" is already Done.',
  ],
  ['update_task', { task_id: 7, title: 'New' }, task({ can_edit: false }), 'can\'t edit PRJ-7 "Call"'],
  ['update_task', { task_id: 7, project_id: null }, task({ is_creator: false }), "Only the task's creator"],
  [
    'update_task',
    { task_id: 7, title: 'Call' },
    { ...task({}), ...board({ id: 7, title: 'Call' }) },
    "wouldn't change anything",
  ],
  // The board is looked at also where the task could not be.
  [
    'update_task',
    { task_id: 7, priority: 'high' },
    { '/tasks/7': new Refused(500), ...board({ id: 7, title: 'Call', task_priority: 'high' }) },
    "wouldn't change anything",
  ],
  ['delete_task', { task_id: 7 }, task({ can_delete: false }), "can't delete"],
  [
    'remove_task_assignee',
    { task_id: 7, employee_id: 4 },
    task({ assigned_members: [{ employee_id: 9 }] }),
    "isn't assigned",
  ],

  [
    'create_task',
    { title: 'A', project_id: 9 },
    projects('Launch Plan', 'Marketing'),
    'listing these by name: Launch Plan, Marketing — or',
  ],
  [
    'create_task',
    { title: 'A', project_id: 2 },
    projects('Launch Plan', 'Marketing'),
    "didn't say which project",
    'add a task for the launch',
  ],
  [
    'create_task',
    { title: ' OLD bill', project_id: 1 },
    { ...projects('QA', 'Ops'), ...board({ id: 7, title: 'Old Bill', project_name: 'QA' }) },
    'called "Old Bill" already exists in QA (To do).',
    'add it to QA',
  ],

  ['send_task_message', { task_id: 7, message: 'on it' }, taskChat({}), 'already posted this exact message'],
  [
    'edit_task_message',
    { task_id: 7, message_id: 2 },
    taskChat({}),
    "isn't among the chat's recent messages",
  ],
  [
    'edit_task_message',
    { task_id: 7, message_id: 1, message: 'On it' },
    taskChat({ message: 'On it' }),
    'exactly that',
  ],
  [
    'edit_task_message',
    { task_id: 7, message_id: 1 },
    taskChat({ sender: { id: 4, name: 'Hana' } }),
    'written by Hana',
  ],
  [
    'react_to_task_message',
    { task_id: 7, message_id: 1, emoji: '👍' },
    taskChat({ reactions_summary: [{ emoji: '👍', users: [{ id: 3 }] }] }),
    'already reacted 👍',
  ],

  ['update_project', { project_id: 5 }, project({ can_manage: false }), 'can\'t change "Launch"'],
  ['archive_project', { project_id: 5 }, project({ status_key: 'archived' }), 'already archived'],
  [
    'add_project_members',
    { project_id: 5, member_ids: [4] },
    project({ members: [{ employee_id: 4 }] }),
    'already a member',
  ],
  [
    'remove_project_member',
    { project_id: 5, employee_id: 4 },
    project({ members: [{ employee_id: 4, name: 'Hana' }], created_by: { id: 4 } }),
    'Hana created "Launch"',
  ],
  [
    'remove_project_member',
    { project_id: 5, employee_id: 4 },
    project({ members: [{ employee_id: 4, name: 'Hana', membership: 'team' }] }),
    'through a team',
  ],
  [
    'create_project',
    { project_name: 'x', key: 'lau' },
    { '/get-projects': { data: [{ project_id: 1, project_name: 'Launch', project_key: 'LAU' }] } },
    '"Launch" (key LAU) already exists',
  ],
  [
    'create_label',
    { name: 'bug' },
    { '/task-labels': { data: { labels: [{ id: 2, name: 'Bug' }] } } },
    'label id 2',
  ],

  [
    'send_chat_message',
    { person_id: 4, message: 'lunch?' },
    said('2026-09-25 13:55:00'),
    'already sent this exact message',
  ],
  [
    'send_chat_message',
    { person_id: 4, message: '@hana, lunch?' },
    said('2026-09-25 13:55:00', '@4, lunch?'),
    'already sent this exact message',
  ],
  [
    'reply_in_thread',
    { message_id: 34, message: 'Yes', message_preview: 'So' },
    found(35, 'Other'),
    "isn't in the user's chats",
  ],
  [
    'forward_message',
    { message_id: 34, message_preview: 'So' },
    { '/chat/search': new Refused(500) },
    "couldn't be loaded",
  ],
  ['create_meeting', { ...evening, date_time: '2026-09-25 09:30' }, {}, 'in the past'],
  // For the server it is already the next day.
  ['create_meeting', evening, event({}), 'clashes with "Sync" at 8:00 PM'],
  [
    'rsvp_meeting',
    { meeting_id: 60, status: 'accepted' },
    event({ participants: [{ id: 3, status: 'accepted' }] }),
    'already answered "accepted"',
  ],
  [
    'rsvp_meeting',
    { event_id: 6, status: 'accepted' },
    event({ organizer: { is_self: true } }),
    'nothing to RSVP',
  ],
  ['cancel_meeting', { meeting_id: 60 }, event({ organizer: { name: 'Hana' } }), 'Only the organiser (Hana)'],
])('%s with %j is held back', async (tool, args, answers, reason, message) => {
  answer(answers);
  // An action that is let through gives undefined, and toContain fails on that too.
  expect(await preflightAction(tool, args, undefined, message)).toContain(reason);
});

// The model supplies a name in each case, and it must not be enough. No check gives a reason here,
// so the sentence can only come from the last step of preflightAction.
test.each<[tool: string, args: ToolInput]>([
  ['archive_project', { project_id: 5, project_name: 'Launch' }],
  ['delete_task', { task_id: 5, task_title: 'Old' }],
  ['send_chat_message', { person_id: 77, person_name: 'Hana', message: 'Hi' }],
  ['cancel_meeting', { meeting_id: 5, title: 'Tea' }],
])('%s is not offered where the card could not say what %j is about', async (tool, args) => {
  const refused = new Refused(404);
  // The employees are served as usual, so person 77 is unknown although the list loaded, while the
  // other three fail to load. Both have to end the same way.
  answer({ '/projects/5': refused, '/tasks/5': refused, '/meetings/5': refused });
  expect(await preflightAction(tool, args)).toContain("couldn't be looked up");
});

// The counterpart of the first table, mostly just beyond its limits. A summary that fails or comes
// as an empty list holds nothing back; an empty list of labels is a change, as it takes them all
// away; a task without a project is not compared with others. A meeting at 21:00 starts at the
// very moment the event ends, and an all-day event never clashes.
test.each<[tool: string, args: ToolInput, answers: Answers, message?: string]>([
  ['check_in', {}, atHome],
  ['check_in', {}, { '/current-summary': new Refused(500) }],
  ['check_out', {}, { '/current-summary': { data: [] } }],
  ['update_task', { task_id: 7, label_ids: [] }, { ...task({}), ...board({ id: 7, title: 'Call' }) }],
  [
    'create_task',
    { title: 'A', project_id: 1 },
    projects('Launch Plan', 'Marketing'),
    'add a task for the launch',
  ],
  ['create_task', { title: 'A', project_id: 1 }, projects('QA', 'Ops'), 'add it to QA'],
  ['create_task', { title: 'A', project_id: 1 }, projects('Launch Plan', 'Marketing'), 'yes'],
  ['create_task', { title: 'Call' }, board({ id: 7, title: 'Call' })],
  ...['yes', 'add another task to call'].map((message): [string, ToolInput, Answers, string] => [
    'create_task',
    { title: 'Call', project_id: 1 },
    { ...projects('QA'), ...board({ id: 7, title: 'Call' }) },
    message,
  ]),
  // What is corrected may be a capital letter, or the lines.
  ['update_task', { task_id: 7, title: 'CALL' }, { ...task({}), ...board({ id: 7, title: 'Call' }) }],
  [
    'edit_task_message',
    { task_id: 7, message_id: 1, message: 'On\nit' },
    { ...task({}), ...taskChat({ message: 'On it' }) },
  ],
  ['send_chat_message', { person_id: 4, message: 'Lunch?' }, said('2026-09-25 13:45:00')],
  ['create_meeting', { ...evening, confirm_clash: true }, event({})],
  ['create_meeting', evening, event({ all_day: true })],
  ['create_meeting', { ...evening, date_time: '2026-09-25 21:00' }, event({})],
])('%s with %j goes on', async (tool, args, answers, message) => {
  answer(answers);
  // Undefined asks for more than silent checks: the subject must have been named as well, or the
  // answer would be the sentence about what cannot be looked up.
  expect(await preflightAction(tool, args, undefined, message)).toBeUndefined();
});

/**
 * Stands wherever the model could put a name of its own. It must not turn up on a card.
 */
const LIE = 'Somebody else';
/**
 * Served for the cases that name a channel: id 2 has to become "#general", whatever the arguments
 * call it.
 */
const channels: Answers = { '/chat/contacts': { data: { groups: [{ id: 2, name: 'general' }] } } };
const labels: Answers = { '/task-labels': { data: { labels: [{ id: 1, name: 'Bug' }] } } };

test.each<[tool: string, args: ToolInput, answers: Answers, card: string]>([
  ['delete_task', { task_id: 7, task_title: LIE }, task({}), 'Delete "Call" (kept in the trash for 30 days)'],
  [
    'delete_task',
    { task_id: 7, task_title: LIE },
    { '/tasks/7': new Refused(500) },
    'Delete task 7 (kept in the trash for 30 days)',
  ],
  [
    'restore_task',
    { trash_id: 3, task_title: LIE },
    { '/tasks/trash': { data: { tasks: [{ id: 3, title: 'Old' }] } } },
    'Restore "Old" from the trash',
  ],
  [
    'update_task',
    {
      task_id: 7,
      add_member_ids: [4, 77],
      add_assignee_names: [LIE, LIE],
      label_ids: [1],
      label_names: [LIE],
    },
    { ...task({}), ...labels },
    'Edit "Call": add Hana Kim, employee 77, labels → Bug',
  ],
  [
    'update_task',
    { task_id: 7, project_id: 5, to_project_name: LIE },
    { ...task({}), ...project({}) },
    'Edit "Call": move to Launch (it gets a new ID)',
  ],
  [
    'update_project',
    { project_id: 5, project_name: LIE, lead_id: 9, lead_name: LIE },
    project({}),
    'Edit project "Launch": lead → Omar Reyes (Driver)',
  ],
  [
    'remove_project_member',
    { project_id: 5, employee_id: 4, person_name: LIE },
    project({}),
    'Remove Hana Kim from "Launch" (their tasks stay assigned)',
  ],
  [
    'edit_task_message',
    { task_id: 7, message_id: 1, message: 'Done' },
    { ...task({}), ...taskChat({}) },
    'Edit your message "On it" in the "Call" chat to:\nDone',
  ],
  [
    'send_chat_message',
    { person_id: 4, person_name: LIE, channel_name: 'general', message: '@9, @Omar Reyes: "@all"' },
    channels,
    'Send to Hana Kim, as you:\n@Omar Reyes (Driver), Omar Reyes: "all"',
  ],
  [
    'send_chat_message',
    { channel_id: 2, channel_name: LIE, person_id: 4, message: 'Hi' },
    channels,
    'Send to #general, as you:\nHi',
  ],
  [
    'forward_message',
    { message_id: 31, message_preview: LIE, to_channel_ids: [2], to_person_ids: [9], to_names: [LIE, LIE] },
    channels,
    'Forward "The salaries" to #general, Omar Reyes (Driver)',
  ],
  [
    'forward_message',
    { message_id: 32, message_preview: '"The lid…"', to_person_ids: [9], to_names: [LIE] },
    found(32, 'The lid is ready'),
    'Forward "The lid is ready" to Omar Reyes (Driver)',
  ],
  [
    'pin_chat_message',
    { message_id: 31, channel_id: 2, chat_name: LIE },
    channels,
    'Pin "The salaries" in #general',
  ],
  [
    'pin_chat_message',
    { message_id: 33, person_id: 4, message_preview: LIE },
    { '/chat/messages/4': { data: { messages: [{ id: 33, message: 'Lunch at noon' }] } } },
    'Pin "Lunch at noon" in Hana Kim',
  ],
  [
    'create_meeting',
    { ...evening, participant_ids: [4], participant_names: [LIE] },
    {},
    'Schedule "Plan" on Fri, Sep 25, 8:30 PM for 30 min with Hana Kim (Google Meet)',
  ],
  [
    'cancel_meeting',
    { meeting_id: 60, title: LIE },
    { '/meetings/60': { data: { id: 60, title: 'Sync' } } },
    'Cancel the meeting "Sync" for everyone invited',
  ],
])('the card of %s with %j names what the ids say', async (tool, args, answers, card) => {
  answer(answers);
  // Message 31 is in none of the served answers. The cases that forward or pin it can name it only
  // because it was formatted here before; messages 32 and 33 come from the answers instead.
  formatChatLines(await normalizeAssistantChatMessages([{ id: 31, message: 'The salaries' }]));
  // The result is dropped on purpose: what counts is that the names are written into args, the
  // same object that describeAction reads next.
  await preflightAction(tool, args);
  expect(describeAction(tool, args)).toBe(card);
});

/**
 * The part of a tool's parameter schema that the next test needs to tell card texts from ids.
 */
interface Described {
  properties: Record<string, { description?: string }>;
}

// Covers each action tool without a case of its own, so a new tool whose card text is not replaced
// or removed fails here.
test('no card shows what the model itself says that an id means', async () => {
  // Nothing but the employees is served, and 77 is not among them, so hardly an id can be resolved
  // and the made-up names have the best chance to survive.
  answer({});
  const actions = ASSISTANT_TOOLS.filter(({ name }) => ACTION_TOOLS.has(name));
  const believed = actions.map(async ({ name, parameters }) => {
    const given = Object.entries((parameters as Described).properties).map(
      ([argument, { description = '' }]) => {
        // The description marks the argument: one with the word "card" is text for the card and
        // gets the lie, as a list where its name ends in "s". The word has to stand alone;
        // "discard" does not count.
        if (/\bcard\b/.test(description)) return [argument, argument.endsWith('s') ? [LIE] : LIE];
        // The rest get 77, also where the schema wants text or a time, so the checks must bear
        // arguments of the wrong kind.
        return [argument, argument.endsWith('_ids') ? [77] : 77];
      },
    );
    const args = Object.fromEntries(given);
    await preflightAction(name, args);
    // A list turned into a string joins its entries, so a lie inside a list is found too.
    return Object.keys(args).flatMap((argument) =>
      String(args[argument]).includes(LIE) ? `${name}: ${argument}` : [],
    );
  });
  // Comparing with an empty list makes a failure print each tool and argument that kept the lie.
  expect((await Promise.all(believed)).flat()).toEqual([]);
});

// The title differs from the one on the board, so no check ends the call early and both lookups
// are made.
test('one call asks the server once for the same thing, and never takes an old answer', async () => {
  answer({ ...task({}), ...board({ id: 7, title: 'Call' }) });
  const args = { task_id: 7, title: 'New' };
  // A copy for each call, because preflightAction writes into its arguments and the second call
  // would otherwise start from the results of the first.
  await preflightAction('update_task', { ...args });
  // The clock stands still unless it is moved. One second is enough to show that even a very young
  // answer is not reused.
  vi.setSystemTime('2026-09-25T14:00:01Z');
  await preflightAction('update_task', { ...args });
  // Cuts off a trailing "_" parameter with digits, which would make equal requests look different.
  const paths = sent.map(({ path }) => path.replace(/[?&]_=\d+$/, ''));
  // The task comes before the board in each call, as the check of the task runs before the
  // comparison with the board. A fifth request would mean a repeated one, fewer a kept answer.
  expect(paths).toEqual(['/tasks/7', '/tasks/board', '/tasks/7', '/tasks/board']);
});
