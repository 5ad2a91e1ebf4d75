/**
 * What the employee reads before approving: the whole of what will be done. By then people, tasks and channels are named by
 * their ids, see `names.ts`.
 */
import { isolated, plainLines } from '../../../core/text';
import type { ToolInput } from '../../core/types';
import { cut } from '../../core/words';
import type { ActionTool } from '../catalogue';
import { formatToolTime, parseDisplayDateTime } from '../times';
import { TASK_STATUS_LABELS, toTaskStatusKey } from '../values';
import { isEmpty, isId, listOf, textOf, wasSent } from './arguments';

/** No title and no name may turn the words around it: the card could then be read as another one. */
const nameOf = (value: unknown): string => isolated(textOf(value));
const quoteForCard = (value: unknown): string => `"${nameOf(value)}"`;
/**
 * Gives an empty text for anything that is not a list, so callers can wrap it in `around` or
 * follow it with `||` to choose other words.
 */
const joinNames = (names: unknown): string => listOf(names).map(nameOf).join(', ');

/** `text` around a value that is there, else what stands for it. */
const around = (value: unknown, text: (value: string) => string, otherwise = ''): string =>
  isEmpty(value) ? otherwise : text(textOf(value));

/**
 * Leaves out empty parts. A card can therefore name each possible field in its fixed order, and a
 * field that yields `''` leaves no stray comma.
 */
const list = (parts: readonly string[]): string => parts.filter(Boolean).join(', ');
const changes = (parts: readonly string[]): string => list(parts) || 'no changes';

/**
 * A status that is not known is shown as it was sent, so that the employee sees it rather than a
 * gap.
 */
const statusLabel = (status: unknown): string => {
  const key = toTaskStatusKey(status);
  return key ? TASK_STATUS_LABELS[key] : textOf(status);
};
/** As the employee finds it afterwards: nothing is more than high. */
const priorityWord = (priority: string): string =>
  ({ moderate: 'medium', urgent: 'high' })[priority] ?? priority;
const taskOf = ({ task_title, task_id }: ToolInput): string =>
  around(task_title, quoteForCard, `task ${textOf(task_id)}`);
const projectOf = ({ project_name, project_id }: ToolInput): string =>
  around(project_name, quoteForCard, `project ${textOf(project_id)}`);
/**
 * Called only after `isId(lead_id)`, so the words with the number have a real id to show.
 */
const leadOf = ({ lead_id, lead_name }: ToolInput): string => nameOf(lead_name) || `employee ${lead_id}`;
/** So much of a message tells which one is meant. */
const PREVIEW = 200;
/**
 * Exactly 200 characters are quoted whole; from 201 on the text is cut and ends in `…`. The text
 * arrives trimmed through `around`, so its length is the one that `restOf` measures.
 */
const quoteMessage = (text: string): string =>
  quoteForCard(text.length > PREVIEW ? `${cut(text, PREVIEW)}…` : text);
const messageOf = ({ message_preview }: ToolInput, otherwise: string): string =>
  around(message_preview, quoteMessage, otherwise);
/** For others to read, all of it counts. */
const restOf = ({ message_preview }: ToolInput): string =>
  textOf(message_preview).length > PREVIEW ? `\n\nThe whole message:\n${textOf(message_preview)}` : '';
/**
 * Turns `2026-09-25 17:00` into `Fri, Sep 25, 5:00 PM`. What cannot be read as a time stays as it
 * was written.
 */
const timeOf = (value: unknown): string => {
  const instant = parseDisplayDateTime(textOf(value));
  return instant ? formatToolTime(instant) : textOf(value);
};
/**
 * Brings its own blank line and heading, so a card can append it without a check: for an empty
 * description nothing is added.
 */
const descriptionOf = ({ description }: ToolInput): string =>
  around(description, (text) => `\n\nDescription:\n${text}`);
/**
 * Backslashes and outer spaces are dropped, so lines that differ only in Markdown escapes or in
 * trailing spaces compare as equal.
 */
const linesOf = (text: unknown): string[] =>
  textOf(text)
    .split('\n')
    .map((line) => line.replaceAll('\\', '').trim());
/** What was there, perhaps by others, and would be lost unseen. */
function newDescription(args: ToolInput): string {
  const { description, description_before } = args;
  // A description that was not sent stays untouched, so nothing is lost. `null` goes on: it clears
  // the text, and each line of the old one is then listed as removed.
  if (!wasSent(description)) return '';
  const kept = linesOf(description);
  // Looks for each old line anywhere in the new text. A line that only moved is not listed, while
  // one with a single changed word is, in its old wording.
  const removed = linesOf(description_before).filter((line) => line && !kept.includes(line));
  return descriptionOf(args) + around(removed.join('\n'), (text) => `\n\nRemoved from it:\n${text}`);
}
const labelChange = ({ label_ids, label_names }: ToolInput): string => {
  // No list means that the labels are left alone, whereas an empty list takes them all away. The
  // two must stay apart, or an edit of something else would announce that the labels are cleared.
  if (!Array.isArray(label_ids)) return '';
  if (label_ids.length === 0) return 'clear the labels';
  return `labels → ${joinNames(label_names) || `${label_ids.length} labels`}`;
};
/** A value that can also be taken away. */
const change = (value: unknown, text: (value: string) => string, cleared: string): string =>
  wasSent(value) ? around(value, text, cleared) : '';
/**
 * Says only that the text changes, since `newDescription` puts the text itself at the end of the
 * card.
 */
const descriptionChange = ({ description }: ToolInput): string =>
  change(description, () => 'update the description', 'clear the description');

const TIMER_WORDS: Record<string, string> = {
  start: 'Start the timer on',
  pause: 'Pause the timer on',
  resume: 'Resume the timer on',
  complete: 'Mark complete and stop the timer on',
};
const ANSWER_WORDS: Record<string, string> = {
  accepted: 'Accept',
  declined: 'Decline',
  tentative: 'Answer maybe to',
};

/** Where the message goes: a channel comes before a person. */
function destination({ channel_id, channel_name, person_name }: ToolInput): string {
  // Only a usable channel id makes this a channel. With `channel_name: 'general'` but only a
  // `person_id`, the card names the person, as that is where the message goes.
  if (!isId(channel_id)) return nameOf(person_name) || 'this person';
  // A `#` that is already there is taken off first, so `general` and `#general` both read
  // `#general`.
  return around(channel_name, (name) => isolated(`#${name.replace(/^#/, '')}`), 'this channel');
}

/**
 * Shared by saving and by checking out, as both replace the saved summary. That one is kept as
 * HTML, so it is turned into plain lines before it is shown.
 */
const summaryOf = ({ summary, summary_before }: ToolInput): string =>
  textOf(summary) +
  around(summary_before, (saved) => `\n\nIt replaces what you have saved:\n\n${plainLines(saved)}`);

/**
 * The type asks for a card for each action, so a new one in the catalogue does not compile without
 * its words here. Each card has to cope with missing fields.
 */
const CARDS: Record<ActionTool, (args: ToolInput) => string> = {
  create_task: (args) =>
    list([
      `Create task ${quoteForCard(args.title)}`,
      isId(args.project_id)
        ? `in ${nameOf(args.project_name) || `project ${args.project_id}`}`
        : 'as a personal task (only you)',
      around(joinNames(args.assignee_names), (names) => `assigned to ${names}`),
      around(args.priority, (priority) => `${priorityWord(priority)} priority`),
      args.status === 'todo' ? '' : around(args.status, (status) => `status ${statusLabel(status)}`),
      around(joinNames(args.label_names), (names) => `labels ${names}`),
      around(args.start_time, (time) => `start ${time}`),
      around(args.end_time, (time) => `due ${time}`),
    ]) + descriptionOf(args),
  // Fields in `around` cannot be cleared, so `null` there adds nothing. `project_id` goes through
  // `change`, because `null` is a request of its own: it makes the task personal. The name of the
  // target is `to_project_name`.
  update_task: (args) =>
    `Edit ${taskOf(args)}: ${changes([
      around(args.title, (title) => `title → ${quoteForCard(title)}`),
      descriptionChange(args),
      around(args.priority, (priority) => `priority → ${priorityWord(priority)}`),
      around(args.start_time, (time) => `start → ${time}`),
      around(args.end_time, (time) => `due → ${time}`),
      around(joinNames(args.add_assignee_names), (names) => `add ${names}`),
      labelChange(args),
      change(
        args.project_id,
        (id) => `move to ${nameOf(args.to_project_name) || `project ${id}`} (it gets a new ID)`,
        'make it a personal task (only you)',
      ),
    ])}${newDescription(args)}`,
  set_task_status: (args) => `Set ${taskOf(args)} to ${statusLabel(args.status)} (for everyone on it)`,
  send_task_message: (args) => `Send to the ${taskOf(args)} chat, as you:\n${textOf(args.message)}`,
  // The space after the quote is part of the optional piece, so without a preview the sentence
  // closes up with no double space.
  edit_task_message: (args) =>
    `Edit your message ${around(args.message_preview, (text) => `${quoteMessage(text)} `)}in the ${taskOf(args)} chat to:\n${textOf(args.message)}`,
  // The chat is named only if the task's title is known, and the message falls back to its id, as
  // in `message 3`.
  react_to_task_message: (args) =>
    `React ${textOf(args.emoji)} to ${messageOf(args, `message ${textOf(args.message_id)}`)}${around(
      args.task_title,
      (title) => ` in the ${quoteForCard(title)} chat`,
    )}`,
  task_timer: (args) => `${TIMER_WORDS[textOf(args.action)] ?? textOf(args.action)} ${taskOf(args)}`,
  delete_task: (args) => `Delete ${taskOf(args)} (kept in the trash for 30 days)`,
  restore_task: ({ task_title }) => `Restore ${around(task_title, quoteForCard, 'the task')} from the trash`,
  remove_task_assignee: (args) => `Remove ${nameOf(args.person_name) || 'this person'} from ${taskOf(args)}`,

  // With no members named the card says that the project is open to everyone, because leaving this
  // out would hide who can see it.
  create_project: (args) =>
    list([
      `Create project ${quoteForCard(args.project_name)}${around(args.key, (key) => ` (key ${key})`)}`,
      around(args.summary, (summary) => `— ${isolated(summary)}`),
      around(args.status, (status) => `status ${statusLabel(status)}`),
      around(args.priority, (priority) => `${priorityWord(priority)} priority`),
      isId(args.lead_id) ? `lead ${leadOf(args)}` : '',
      around(joinNames(args.member_names), (names) => `members ${names}`, 'open to everyone in the company'),
      around(joinNames(args.label_names), (names) => `labels ${names}`),
      around(args.start_date, (date) => `start ${date}`),
      around(args.end_date, (date) => `target ${date}`),
    ]) + descriptionOf(args),
  // `project_name` is the name that the project has now and `new_name` the one it will get. A lead
  // that was sent but is no usable id reads `no lead`, the same as `null`.
  update_project: (args) =>
    `Edit project ${around(args.project_name, quoteForCard, textOf(args.project_id))}: ${changes([
      around(args.new_name, (name) => `name → ${quoteForCard(name)}`),
      around(args.key, (key) => `key → ${key} (all task IDs change)`),
      change(args.summary, (summary) => `summary → ${quoteForCard(summary)}`, 'clear the summary'),
      around(args.status, (status) => `status → ${statusLabel(status)}`),
      change(args.priority, (priority) => `priority → ${priorityWord(priority)}`, 'clear the priority'),
      change(args.lead_id, () => (isId(args.lead_id) ? `lead → ${leadOf(args)}` : 'no lead'), 'no lead'),
      labelChange(args),
      change(args.start_date, (date) => `start → ${date}`, 'start → none'),
      change(args.end_date, (date) => `target → ${date}`, 'target → none'),
      wasSent(args.icon ?? args.icon_color) ? 'new icon' : '',
      descriptionChange(args),
    ])}${newDescription(args)}`,
  // Without names the number of ids is given, so `[1, 2]` reads `2 people`.
  add_project_members: (args) =>
    `Add ${joinNames(args.member_names) || `${listOf(args.member_ids).length} people`} to ${projectOf(args)} (they'll see every task in it)`,
  remove_project_member: (args) =>
    `Remove ${nameOf(args.person_name) || 'this person'} from ${projectOf(args)} (their tasks stay assigned)`,
  // Only a literal `false` unarchives; a missing value means archiving.
  archive_project: (args) =>
    args.archive === false
      ? `Unarchive ${projectOf(args)}`
      : `Archive ${projectOf(args)} (no new tasks; everything is kept)`,
  create_label: ({ name, color }) => `Create the label ${quoteForCard(name)} (${textOf(color)})`,

  check_in: () => 'Check you in for today (starts activity tracking)',
  start_break: () => 'Start a break',
  end_break: () => 'End your break and get back to work',
  save_daily_summary: (args) => `Save today's daily summary:\n\n${summaryOf(args)}`,
  check_out: (args) => `Submit this daily summary and check out (stops tracking):\n\n${summaryOf(args)}`,

  send_chat_message: (args) => `Send to ${destination(args)}, as you:\n${textOf(args.message)}`,
  pin_chat_message: (args) =>
    `Pin ${messageOf(args, 'this message')}${around(args.chat_name, (name) => ` in ${isolated(name)}`)}`,
  reply_in_thread: (args) =>
    `Reply in the thread on ${messageOf(args, 'that message')}, as you:\n${textOf(args.message)}`,
  // The quote may be cut at 200 characters, but others will get the whole message, so `restOf`
  // adds it in full where it is longer.
  forward_message: (args) =>
    `Forward ${messageOf(args, 'the message')} to ${joinNames(args.to_names) || 'the selected chats'}${around(
      args.caption,
      (caption) => `, with: ${quoteForCard(caption)}`,
    )}${restOf(args)}`,

  // Any platform but `zoom` reads as Google Meet, also when none was sent.
  create_meeting: (args) =>
    `Schedule ${quoteForCard(args.title)} on ${timeOf(args.date_time)} for ${textOf(args.duration_minutes)} min${around(
      joinNames(args.participant_names),
      (names) => ` with ${names}`,
    )} (${args.platform === 'zoom' ? 'Zoom' : 'Google Meet'})${descriptionOf(args)}`,
  rsvp_meeting: ({ status, title }) =>
    `${ANSWER_WORDS[textOf(status)] ?? textOf(status)} ${around(title, quoteForCard, 'the invite')}`,
  cancel_meeting: ({ title }) =>
    `Cancel the meeting ${around(title, (text) => `${quoteForCard(text)} `)}for everyone invited`,
  set_reminder: ({ at, text }) => `Remind you on ${timeOf(at)}: ${quoteForCard(text)}`,
  cancel_reminder: ({ text }) => `Remove the reminder${around(text, (said) => ` ${quoteForCard(said)}`)}`,
};

/**
 * Own keys only, so a name such as `toString` finds no card. A tool without one gives back its
 * bare name.
 */
export const describeAction = (tool: string, args: ToolInput): string =>
  Object.hasOwn(CARDS, tool) ? CARDS[tool as ActionTool](args) : tool;
