/**
 * Names what the ids of a call mean. The model also sends names, but it may be wrong or have been lied to, and the employee
 * approves what the card says.
 */
import type { TaskMember } from '../../../tasks';
import { currentScope } from '../../core/scope';
import type { ToolInput } from '../../core/types';
import { readAssistantReminders } from '../../reminders/store';
import type { ActionTool } from '../catalogue';
import { type AssistantEntities, loadAssistantEntities } from '../entities';
import { loadMentions, namesOf } from '../mentions';
import { normalizeAssistantChatMessages, rememberShown, shownMessage } from '../messages';
import { when } from '../phrases';
import { stripHtmlToText } from '../values';
import { isEmpty, isId, listOf, textOf } from './arguments';
import type { Lookups } from './lookups';
import { taskChatMessages } from './records';

type Name = (args: ToolInput, look: Lookups) => unknown;
type Names = (string | undefined)[];

const hasId = (id: unknown) => (one: { id?: unknown }) => Number(one.id) === Number(id);

async function peopleNamed(ids: readonly unknown[]): Promise<Names> {
  if (ids.length === 0) return [];
  const nameIn = ({ employees }: AssistantEntities) => {
    const names = namesOf(employees);
    return ids.map((id) => names.get(Number(id)));
  };
  const names = nameIn(await loadAssistantEntities());
  // Somebody may have joined since the directory was read.
  return names.every(Boolean) ? names : nameIn(await loadAssistantEntities(true));
}

async function channelsNamed(ids: readonly unknown[], look: Lookups): Promise<Names> {
  if (ids.length === 0) return [];
  const { groups } = await look.chats();
  return ids.map((id) => when(stripHtmlToText(groups.find(hasId(id))?.name), (name) => `#${name}`));
}

async function labelsNamed(ids: readonly unknown[], look: Lookups): Promise<Names> {
  if (ids.length === 0) return [];
  const labels = await look.labels();
  return ids.map((id) => labels.find((label) => label.id === Number(id))?.name);
}

/** People and things without a name are still counted. */
async function orNumber(kind: string, ids: readonly unknown[], finding: Promise<Names>): Promise<string[]> {
  const names = await finding.catch((): Names => []);
  return ids.map((id, index) => names[index] || `${kind} ${id}`);
}

const person =
  (argument: string): Name =>
  async (args) =>
    isId(args[argument]) ? (await peopleNamed([args[argument]]))[0] : undefined;

const people =
  (argument: string): Name =>
  (args) =>
    orNumber('employee', listOf(args[argument]), peopleNamed(listOf(args[argument])));

const labels: Name = ({ label_ids }, look) =>
  orNumber('label', listOf(label_ids), labelsNamed(listOf(label_ids), look));

const task: Name = async ({ task_id }, look) => (await look.task(task_id)).title;
const project: Name = async ({ project_id }, look) =>
  isId(project_id) ? (await look.project(project_id)).project_name : undefined;

/** Anyone who has left the company can still be on a task or in a project. */
const oneOf =
  (members: (args: ToolInput, look: Lookups) => Promise<readonly TaskMember[] | undefined>): Name =>
  async (args, look) =>
    (await person('employee_id')(args, look)) ||
    (await members(args, look))?.find(({ employee_id }) => employee_id === Number(args.employee_id))?.name;

const newTaskProject: Name = async ({ project_id }, look) =>
  isId(project_id)
    ? (await look.projectsForTasks()).find((one) => one.project_id === Number(project_id))?.project_name
    : 'No project (only you)';

const trashed: Name = async ({ trash_id }, look) =>
  (await look.trash()).find(({ id }) => id === Number(trash_id))?.title;

const taskMessage: Name = async ({ task_id, message_id }, look) =>
  (await taskChatMessages(task_id, look)).find(hasId(message_id))?.message;

/** No request gives one message by its id: one that was not read yet is looked for in its chat, or by what it is to say. */
const chatMessage: Name = async ({ message_id, channel_id, person_id, message_preview }, look) => {
  const id = Number(message_id);
  const find = () => {
    if (isId(channel_id)) return look.messagesAround(id, { groupId: Number(channel_id) });
    if (isId(person_id)) return look.messagesAround(id, { partner: Number(person_id) });
    return look.messagesWith(textOf(message_preview).replace(/^["“]|(?:["”]|…|\.\.\.)+$/g, ''));
  };
  if (!shownMessage(id)) rememberShown(await normalizeAssistantChatMessages(await find()));
  return shownMessage(id);
};

const channel: Name = async ({ channel_id }, look) =>
  isId(channel_id) ? (await channelsNamed([channel_id], look))[0] : undefined;

/** Where both are given, it is the channel. */
const chat: Name = (args, look) => (isId(args.channel_id) ? channel : person('person_id'))(args, look);

const destinations: Name = async ({ to_channel_ids, to_person_ids }, look) => {
  const [channels, colleagues] = [listOf(to_channel_ids), listOf(to_person_ids)];
  return [
    ...(await orNumber('channel', channels, channelsNamed(channels, look))),
    ...(await orNumber('employee', colleagues, peopleNamed(colleagues))),
  ];
};

/** Where both are given, it is the meeting. */
const invitation: Name = async ({ meeting_id, event_id }, look) =>
  (await (isId(meeting_id) ? look.meeting(meeting_id) : look.event(event_id))).title;

const reminder: Name = ({ reminder_id }) =>
  readAssistantReminders(currentScope().scope).find(({ id }) => id === reminder_id)?.text;

/** Anyone who is mentioned in what the employee approves is mentioned by what is sent, and nobody else. */
const message: Name = async (args) => (await loadMentions()).settle(textOf(args.message));
const caption: Name = async (args) => (await loadMentions()).silence(textOf(args.caption));

/** What a new description is to replace: `keepOthers` compares it once the employee has approved. */
const description =
  (find: (args: ToolInput, look: Lookups) => Promise<{ description?: string }>): Name =>
  async (args, look) =>
    args.description === undefined ? undefined : (await find(args, look)).description;

/** What a new summary is to replace. */
const SUMMARY = { summary_before: (_: ToolInput, look: Lookups) => look.savedSummary() };
const TASK = { task_title: task };
const PROJECT = { project_name: project };

const NAMES: Partial<Record<ActionTool, Record<string, Name>>> = {
  create_task: { project_name: newTaskProject, assignee_names: people('member_ids'), label_names: labels },
  update_task: {
    ...TASK,
    add_assignee_names: people('add_member_ids'),
    label_names: labels,
    to_project_name: project,
    description_before: description(({ task_id }, look) => look.task(task_id)),
  },
  set_task_status: TASK,
  send_task_message: { ...TASK, message },
  edit_task_message: { ...TASK, message, message_preview: taskMessage },
  react_to_task_message: { ...TASK, message_preview: taskMessage },
  task_timer: TASK,
  delete_task: TASK,
  restore_task: { task_title: trashed },
  remove_task_assignee: {
    ...TASK,
    person_name: oneOf(async ({ task_id }, look) => (await look.task(task_id)).assigned_members),
  },
  create_project: { lead_name: person('lead_id'), member_names: people('member_ids'), label_names: labels },
  update_project: {
    ...PROJECT,
    lead_name: person('lead_id'),
    label_names: labels,
    description_before: description(({ project_id }, look) => look.project(project_id)),
  },
  add_project_members: { ...PROJECT, member_names: people('member_ids') },
  remove_project_member: {
    ...PROJECT,
    person_name: oneOf(async ({ project_id }, look) => (await look.project(project_id)).members),
  },
  archive_project: PROJECT,
  send_chat_message: { message, channel_name: channel, person_name: person('person_id') },
  pin_chat_message: { message_preview: chatMessage, chat_name: chat },
  reply_in_thread: { message, message_preview: chatMessage },
  forward_message: { caption, message_preview: chatMessage, to_names: destinations },
  create_meeting: { participant_names: people('participant_ids') },
  rsvp_meeting: { title: invitation },
  cancel_meeting: { title: invitation },
  cancel_reminder: { text: reminder },
  save_daily_summary: SUMMARY,
  check_out: SUMMARY,
};

const NAME_OF_ID: Record<string, string> = {
  task_id: 'task_title',
  trash_id: 'task_title',
  project_id: 'project_name',
  employee_id: 'person_name',
  person_id: 'person_name',
  channel_id: 'channel_name',
  message_id: 'message_preview',
  meeting_id: 'title',
};

/** Whether the card could not say whom or what an id means. */
export const isUnnamed = (tool: string, args: ToolInput): boolean =>
  Object.entries(NAME_OF_ID).some(
    ([id, name]) => isId(args[id]) && name in (NAMES[tool as ActionTool] ?? {}) && isEmpty(args[name]),
  );

/** What cannot be named loses the name that the model gave it. */
export async function nameByIds(tool: string, args: ToolInput, look: Lookups): Promise<void> {
  const names = Object.entries(NAMES[tool as ActionTool] ?? {});
  await Promise.all(
    names.map(async ([argument, find]) => {
      const name = await Promise.resolve(find(args, look)).catch(() => undefined);
      if (isEmpty(name)) delete args[argument];
      else args[argument] = name;
    }),
  );
}
