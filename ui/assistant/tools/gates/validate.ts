/** Says in one sentence what is wrong with the arguments of an action, so that the model can call again. */
import { CalendarDay } from '../../../core/time';
import type { ToolInput } from '../../core/types';
import type { ActionTool } from '../catalogue';
import { formatDisplayDateTime, parseDisplayDateTime } from '../times';
import { isEmpty, isId, listOf, textOf, wasSent } from './arguments';

/**
 * A day with an optional time, whose seconds are optional too: "2026-09-25", "2026-09-25 17:00"
 * and "2026-09-25T17:00:30" all match. It judges the shape alone, so "2026-02-30" matches here and
 * is left to CalendarDay in isDateOrEmpty.
 */
export const EXACT_DATE_FORM = /^\d{4}-\d{2}-\d{2}(?:[T ]\d{2}:\d{2}(?::\d{2})?)?$/;
/**
 * Unlike EXACT_DATE_FORM, this requires the time and refuses seconds.
 */
const MEETING_TIME_FORM = /^\d{4}-\d{2}-\d{2}[T ]\d{2}:\d{2}$/;
/**
 * One letter, then one to nine letters or digits: together the 2–10 characters that the message in
 * PROJECT_FORM states, so the two must change together.
 */
const KEY_FORM = /^[a-z][a-z0-9]{1,9}$/i;
const COLOUR_FORM = /^#[0-9a-f]{6}$/i;
/**
 * Whole words only: "you", "your", "yours" and the start of "you're" match, "young" does not.
 */
const SECOND_PERSON = /\byou(?:rs?)?\b/i;
const LONGEST_DESCRIPTION = 10_000;
const SHORTEST_SUMMARY = 20;
const TIMER_ACTIONS = ['start', 'pause', 'resume', 'complete'];
/**
 * An update that sends none of these is refused as having nothing to change, so a new editable
 * field must be added here too. A lead_name without lead_id doesn't count as a change.
 */
const PROJECT_CHANGES =
  'new_name key summary description status priority lead_id label_ids start_date end_date icon icon_color'.split(
    ' ',
  );

/** Also a day that no calendar has is no date. */
const isDateOrEmpty = (value: unknown, form: RegExp): boolean =>
  isEmpty(value) || (form.test(textOf(value)) && CalendarDay.parse(textOf(value).slice(0, 10)) !== null);

/** `message` is what the employee wrote. */
type Check = (args: ToolInput, tool: ActionTool, message: string) => string | false | undefined;

/**
 * Builds a check that gives the text when the argument is no id, and false when it is one.
 * validateToolArgs takes a falsy result as a pass.
 */
const needsId =
  (name: string, text: string): Check =>
  (args) =>
    !isId(args[name]) && text;
const needsText =
  (name: string, text: string): Check =>
  (args) =>
    isEmpty(args[name]) && text;

/**
 * An empty value passes, which keeps the field optional for the tools that have it.
 */
const exactDate =
  (name: string): Check =>
  (args) =>
    !isDateOrEmpty(args[name], EXACT_DATE_FORM) &&
    `${name} must be an exact date like 2026-09-25 or 2026-09-25 17:00, not "${args[name]}". Work out the date from today's date in the SESSION block and call the tool again.`;

/**
 * The pattern asks only for ten characters and leaves the rest to CalendarDay. "2026-09-25 17:00"
 * has sixteen and is refused, although exactDate would take it.
 */
const projectDate =
  (name: string): Check =>
  (args) =>
    !isDateOrEmpty(args[name], /^.{10}$/) && `${name} must be YYYY-MM-DD, not "${args[name]}".`;

function descriptionFits({ description }: ToolInput): string | false {
  // Spreading counts code points, so an emoji stored as two UTF-16 units counts once. Anything but
  // a string counts as 0 and passes.
  const length = typeof description === 'string' ? [...description].length : 0;
  return (
    length > LONGEST_DESCRIPTION &&
    `The description is ${length.toLocaleString()} characters; the limit is ${LONGEST_DESCRIPTION.toLocaleString()}. Shorten it and call the tool again.`
  );
}

/**
 * Ids come first and names second, because namesMatchIds reads each pair by position.
 */
const PROJECT_PAIRS = [
  ['member_ids', 'member_names'],
  ['label_ids', 'label_names'],
];
const OTHER_PAIRS = [
  ['member_ids', 'assignee_names'],
  ['add_member_ids', 'add_assignee_names'],
  ['label_ids', 'label_names'],
];

function namesMatchIds(args: ToolInput, tool: ActionTool): string | undefined {
  const pairs = tool === 'create_project' || tool === 'add_project_members' ? PROJECT_PAIRS : OTHER_PAIRS;
  for (const [ids = '', names = ''] of pairs) {
    // Only the counts are compared; the order of the names is asked for in the message but not
    // checked. One id in member_ids with two assignee_names gives 1 against 2, and the first pair
    // that differs is the one reported.
    const [idCount, nameCount] = [listOf(args[ids]).length, listOf(args[names]).length];
    if (idCount !== nameCount)
      return `${names} has ${nameCount} name(s) but ${ids} has ${idCount} id(s). Look each one up (people with find_people, labels with list_labels) and pass the ids in ${ids} in the same order as ${names}, or drop the name.`;
  }
}

function meetingLength({ duration_minutes }: ToolInput): string | false {
  // A missing or null length becomes NaN, for which both comparisons below are false, so the
  // negated range refuses it. Turned round into "below 5 or above 480", the test would let NaN
  // through. A numeric string such as "30" passes, and the argument itself stays a string.
  const minutes = Number(duration_minutes ?? Number.NaN);
  return (
    !(minutes >= 5 && minutes <= 480) &&
    "duration_minutes must be between 5 and 480. Default to 30 if the user didn't say."
  );
}

function guestsMatchNames({ participant_ids, participant_names }: ToolInput): string | false {
  // Meetings have their own fields for people, which the pairs of namesMatchIds don't cover. A
  // meeting with neither guests nor names passes.
  const [ids, names] = [listOf(participant_ids).length, listOf(participant_names).length];
  return (
    ids !== names &&
    `participant_names has ${names} name(s) but participant_ids has ${ids} id(s). Look each person up with find_people.`
  );
}

/** A time that is counted from now becomes one on the clock. */
function reminderTime(args: ToolInput): string | undefined {
  // A missing in_minutes gives NaN, and zero or less is not used either; in these cases `at`
  // decides.
  const minutes = Number(args.in_minutes);
  if (Number.isFinite(minutes) && minutes > 0) {
    // Changes the caller's own arguments: 20 minutes adds 1,200,000 ms to now and replaces any
    // `at` that was sent as well.
    args.at = formatDisplayDateTime(Date.now() + minutes * 60_000);
    // With in_minutes gone, checking the same arguments again keeps the time already set instead
    // of counting from a later now.
    delete args.in_minutes;
  }
  const at = textOf(args.at);
  const instant = parseDisplayDateTime(at);
  if (!instant)
    return `Give either in_minutes (for "in 20 minutes") or at as "YYYY-MM-DD HH:MM" local time — not "${at}".`;
  if (Date.parse(instant) < Date.now())
    return `That time (${at}) is already past. Ask the user for a future time.`;
}

function destinationsNamed({ to_channel_ids, to_person_ids, to_names }: ToolInput): string | false {
  const targets = listOf(to_channel_ids).length + listOf(to_person_ids).length;
  // Must come before the count of names: no targets and no names would be equal, and pass.
  if (targets === 0) return 'Choose where to forward it: to_channel_ids and/or to_person_ids.';
  // Two channels and one person need three names. Only the number is checked, not the order.
  return (
    listOf(to_names).length !== targets &&
    'to_names must list every destination by name, in the same order (channels first, then people).'
  );
}

const TASK_ID = needsId(
  'task_id',
  'task_id is missing. Look it up with get_my_tasks or list_task_chats first.',
);
const PROJECT_ID = needsId('project_id', 'project_id is missing. Look it up with get_my_projects first.');
const EMPLOYEE_ID = needsId(
  'employee_id',
  'employee_id is missing. Get it from get_project_details / get_task_details or find_people.',
);
const CHAT_MESSAGE_ID = needsId(
  'message_id',
  'message_id is missing. Find the message with read_chat or search_chat first.',
);
/**
 * The same argument as in CHAT_MESSAGE_ID, but task chats are read with another tool, so the
 * advice differs.
 */
const TASK_MESSAGE_ID = needsId('message_id', 'message_id is missing. Find it with read_task_chat first.');
const MESSAGE = needsText('message', 'The message text is empty.');
/**
 * Shared by creating and updating, so each check lets an empty field pass. The forms of both dates
 * are checked before they are compared: as YYYY-MM-DD they sort as text in the order of time, and
 * "2026-09-25" comes before "2026-10-01". Both on the same day is allowed.
 */
const PROJECT_FORM: Check[] = [
  ({ key }) =>
    !isEmpty(key) &&
    !KEY_FORM.test(String(key)) &&
    `The key "${key}" is invalid: 2–10 letters or numbers, starting with a letter (e.g. ENG).`,
  projectDate('start_date'),
  projectDate('end_date'),
  ({ start_date, end_date }) =>
    !isEmpty(start_date) &&
    !isEmpty(end_date) &&
    String(end_date) < String(start_date) &&
    "The target date (end_date) can't be before the start date.",
];
/**
 * Only undefined and null mean that no lead was sent; any other lead_id needs a name beside it.
 */
const LEAD_NAMED: Check = ({ lead_id, lead_name }) =>
  lead_id !== undefined &&
  lead_id !== null &&
  isEmpty(lead_name) &&
  "Pass lead_name (the person's name from find_people) with lead_id, for the approval card.";
/** What the employee has dictated may well thank somebody. */
const speaksToUser = (summary: string, message: string): boolean =>
  summary
    .split(/(?<=[.!?])\s+|\n/)
    .map((sentence) => sentence.replace(/^[\s*•-]+/, '').trim())
    .some((sentence) => SECOND_PERSON.test(sentence) && !message.includes(sentence));
/**
 * The length is judged first, so a text of 19 characters is asked for anew before its wording
 * matters. A sentence with "you" is accepted only if the employee's message contains it word for
 * word: a dictated "Thank you, Hana." stays, while "You finished the report." of the model's own
 * is refused.
 */
const SUMMARY: Check[] = [
  ({ summary }) =>
    textOf(summary).length < SHORTEST_SUMMARY &&
    "Write the daily summary first (draft it from get_my_tasks, get_my_attendance and today's task chats), then pass it in summary.",
  ({ summary }, _, message) =>
    speaksToUser(textOf(summary), message) &&
    'The daily summary must be written by the user in the first person ("I finished…", "I\'m working on…"), without "you". Rewrite it and call the tool again.',
];

/**
 * The order within a list decides which fault the model hears of first. A tool without an entry
 * gets only the checks common to all. In set_reminder the text is checked before reminderTime, so
 * a reminder without text is refused with its arguments unchanged.
 */
const CHECKS: Partial<Record<ActionTool, Check[]>> = {
  create_task: [
    needsText('title', 'create_task needs a title.'),
    (args, ...given) => wasSent(args.project_id) && PROJECT_ID(args, ...given),
    ({ project_id, member_ids }) =>
      !isId(project_id) &&
      listOf(member_ids).length > 0 &&
      "A personal task (no project) can't have other assignees. Ask the user which project it belongs to, or drop the assignees.",
  ],
  update_task: [TASK_ID],
  set_task_status: [
    TASK_ID,
    ({ status }) => !status && 'status must be "todo", "in_progress", "done" or "canceled".',
  ],
  send_task_message: [TASK_ID, MESSAGE],
  edit_task_message: [TASK_ID, MESSAGE, TASK_MESSAGE_ID],
  react_to_task_message: [TASK_ID, TASK_MESSAGE_ID, needsText('emoji', 'Pick an emoji.')],
  task_timer: [
    TASK_ID,
    ({ action }) =>
      !TIMER_ACTIONS.includes(action as string) && 'action must be "start", "pause", "resume" or "complete".',
  ],
  delete_task: [TASK_ID],
  restore_task: [needsId('trash_id', 'trash_id is missing. Find it with list_trash.')],
  remove_task_assignee: [TASK_ID, EMPLOYEE_ID],
  create_project: [
    needsText('project_name', 'create_project needs a project_name.'),
    ...PROJECT_FORM,
    LEAD_NAMED,
  ],
  update_project: [
    ...PROJECT_FORM,
    PROJECT_ID,
    (args) => !PROJECT_CHANGES.some((name) => wasSent(args[name])) && 'update_project has nothing to change.',
    LEAD_NAMED,
  ],
  add_project_members: [
    PROJECT_ID,
    ({ member_ids }) =>
      listOf(member_ids).length === 0 && 'member_ids is empty. Look people up with find_people.',
  ],
  remove_project_member: [PROJECT_ID, EMPLOYEE_ID],
  archive_project: [PROJECT_ID],
  create_label: [
    needsText('name', 'Give the label a name.'),
    ({ color }) =>
      !COLOUR_FORM.test(String(color)) &&
      'color must be a hex colour like "#8B5CF6" (see the palette from list_labels).',
  ],
  send_chat_message: [
    ({ channel_id, person_id }) =>
      !isId(channel_id) &&
      !isId(person_id) &&
      'Give channel_id (from list_chats) or person_id (from find_people or list_chats).',
    MESSAGE,
  ],
  create_meeting: [
    ({ date_time }) =>
      (isEmpty(date_time) || !isDateOrEmpty(date_time, MEETING_TIME_FORM)) &&
      `date_time must be "YYYY-MM-DD HH:MM" in the user's local time, not "${date_time ?? ''}". Use the Dates line in SESSION.`,
    meetingLength,
    guestsMatchNames,
  ],
  rsvp_meeting: [
    ({ meeting_id, event_id }) =>
      !isId(meeting_id) && !isId(event_id) && 'Give meeting_id or event_id from get_my_calendar.',
  ],
  cancel_meeting: [needsId('meeting_id', 'Give the meeting_id from get_my_calendar.')],
  set_reminder: [needsText('text', 'Say what the reminder is for (text).'), reminderTime],
  cancel_reminder: [needsText('reminder_id', 'Find the reminder_id with list_reminders first.')],
  pin_chat_message: [
    CHAT_MESSAGE_ID,
    ({ channel_id, person_id }) =>
      !isId(channel_id) &&
      !isId(person_id) &&
      'Give the channel_id or person_id of the conversation the message is in.',
  ],
  reply_in_thread: [CHAT_MESSAGE_ID, needsText('message', 'The reply text is empty.')],
  forward_message: [CHAT_MESSAGE_ID, destinationsNamed],
  save_daily_summary: SUMMARY,
  check_out: SUMMARY,
};

/** Nothing when the call can go on. */
export function validateToolArgs(tool: string, args: ToolInput, message = ''): string | undefined {
  const own = CHECKS[tool as ActionTool] ?? [];
  // Dates are checked ahead of the tool's own rules; the length of the description and the paired
  // names come last.
  const checks = [exactDate('start_time'), exactDate('end_time'), ...own, descriptionFits, namesMatchIds];
  // Stops at the first fault, so the model gets one thing to correct per call. Later checks don't
  // run then, including any that would change the arguments.
  for (const check of checks) {
    const fault = check(args, tool as ActionTool, message);
    if (fault) return fault;
  }
}
