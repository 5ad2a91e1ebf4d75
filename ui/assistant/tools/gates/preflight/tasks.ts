/*
 * Holds the checks for tasks, their timers and the messages in their chats. ofTask and ofMessage
 * load the one thing an action is about and pass it to a rule; the timer, the search for unchanged
 * values and the one for duplicates read the employee's board. All lookups go through the shared
 * "look" of the call. The checks of a tool run in the order of their list and the first reason
 * ends the run, so questions of rights stand before those of content.
 */
import { type Task, toUiStatus } from '../../../../tasks';
import type { ToolInput } from '../../../core/types';
import { tellingWords, words } from '../../../core/words';
import { COLUMN_LABELS, tasksOn } from '../../board';
import type { ActionTool } from '../../catalogue';
import { type Row, row, when } from '../../phrases';
import { toolTimeMs } from '../../times';
import { firstArray, firstNumber, firstText, TASK_STATUS_LABELS, toTaskStatusKey } from '../../values';
import { isId, listOf, textOf, wasSent } from '../arguments';
import { CONFIRMATION_PATTERN } from '../intent';
import { normalizeForCompare, taskChatMessages } from '../records';
import { type Check, type CheckContext, isRecent } from './check';

/**
 * Limits the names in the sentence only; whether a project is known is decided on the full list.
 */
const LISTED_PROJECTS = 20;

const isSame = (one: unknown, other: unknown): boolean =>
  normalizeForCompare(one) === normalizeForCompare(other);

/** A check of the task itself, which is named by its ID and title. */
const ofTask =
  (check: (task: Task, name: string, args: ToolInput) => string | false | undefined): Check =>
  async (args, { look }) => {
    // If this rejects, the caller skips the check and goes on to the next one.
    const task = await look.task(args.task_id);
    const name = `${when(task.identifier, (key) => `${key} `)}"${firstText(task.title)}"`;
    return check(task, name, args) || undefined;
  };

/**
 * Only an explicit false refuses. Where the server says nothing about the right, the action goes
 * on.
 */
const mayEdit = ({ can_edit }: Task, name: string): string | false =>
  can_edit === false &&
  `The user can't edit ${name} (they're not a member of its project or assigned to it). Tell them.`;

/**
 * Compares with the task as the board has it. Title, description and priority count as new only if
 * they differ, letter case included. A time or project that was sent counts without comparison,
 * and so does any list of labels, even an empty one, which clears them.
 */
const changesSomething: Check = async (args, { look }) => {
  const task = tasksOn(await look.board()).find(({ id }) => id === Number(args.task_id));
  // Without the task on the board there is nothing to compare with, so the change is let through.
  if (!task) return undefined;
  const isNew =
    // "call ana" becomes "Call Ana".
    (wasSent(args.title) && textOf(args.title) !== task.title) ||
    (wasSent(args.description) && args.description !== task.description) ||
    (wasSent(args.priority) && args.priority !== task.task_priority) ||
    [args.start_time, args.end_time, args.project_id].some(wasSent) ||
    listOf(args.add_member_ids).length > 0 ||
    Array.isArray(args.label_ids);
  return isNew
    ? undefined
    : `That wouldn't change anything on "${task.title}" — it already has those values. Tell the user.`;
};

const timer: Check = async ({ task_id, action }, { look }) => {
  const board = tasksOn(await look.board());
  const task = board.find(({ id }) => id === Number(task_id));
  if (!task) return "That task isn't on the user's board. Find it with get_my_tasks.";
  const { title, tracker } = task;
  // A task that was never timed has no tracker; both flags are then undefined and count as false.
  const { is_running, is_paused } = tracker ?? {};
  // Before the look at other timers, so that starting a running timer is answered with its own
  // state.
  if (action === 'start' && is_running) return `The timer on "${title}" is already running. Tell the user.`;
  const other = board.find((one) => one !== task && one.tracker?.is_running);
  // Only one timer may run, so starting and resuming must wait. Pausing and completing are not
  // affected by the other one.
  if (other && (action === 'start' || action === 'resume'))
    return `Another timer is already running, on "${other.title}". Ask the user whether to pause that one first (then pause it and start this one, each with its own approval).`;
  if (action === 'pause' && !is_running)
    return `The timer on "${title}" isn't running, so it can't be paused. Tell the user.`;
  if (action === 'resume' && !is_paused)
    return `The timer on "${title}" isn't paused${is_running ? " — it's already running" : ''}. Tell the user.`;
  // A paused timer can be completed too; only a task without a tracker cannot.
  if (action === 'complete' && !tracker)
    return `"${title}" has no timer yet; start it first or move it to Done with set_task_status.`;
};

const NO_WORDS: ReadonlySet<string> = new Set();

/** Whether a word of the message begins as a telling word of the project's name does. */
function isMentioned(project: string, message: string): boolean {
  const long = tellingWords(project, NO_WORDS, 2);
  // "QA" has no longer ones.
  const telling = long.length > 0 ? long : tellingWords(project, NO_WORDS, 0);
  // With "add a task for the launch" the word "launch" picks out "Launch Plan", while "Marketing"
  // stays unmentioned.
  return tellingWords(message, NO_WORDS, 0).some((word) => telling.some((own) => word.startsWith(own)));
}

/**
 * Words that show the employee knows about the first task; they switch off the question about a
 * duplicate.
 */
const WANTS_ANOTHER = words('another|second|anyway');

/**
 * Asks three things in order: whether the project is open to the employee, whether the employee
 * chose it, and whether the same task is there already. Each later question makes sense only once
 * the one before is settled.
 */
const newTask: Check = async ({ project_id, title }, { look, message }) => {
  // A personal task passes at once, so it is not compared with the board either.
  if (!isId(project_id)) return undefined;
  const projects = await look.projectsForTasks();
  const names = projects
    .slice(0, LISTED_PROJECTS)
    .map(({ project_name }) => project_name)
    .join(', ');
  const project = projects.find((one) => one.project_id === Number(project_id));
  // An empty list proves nothing about the project, so only a list that has others in it can rule
  // this one out.
  if (!project && projects.length > 0)
    return `The user can't add tasks to that project (it doesn't exist, is archived, or they're not a member). Ask which project, listing these by name: ${names} — or offer a personal task with no project.`;
  // The project counts as chosen if it is the only one, if the message confirms a proposal, or if
  // the message mentions it. The first line covers the empty list, where no project was found.
  const isChosen =
    !project ||
    projects.length === 1 ||
    CONFIRMATION_PATTERN.test(message) ||
    isMentioned(project.project_name ?? '', message);
  if (!isChosen)
    return `The user didn't say which project. Ask which one in a short natural question, listing these by name: ${names}.`;
  // Someone who confirms has already been asked, and asking again would go round in circles.
  if (CONFIRMATION_PATTERN.test(message) || WANTS_ANOTHER.test(message)) return undefined;
  // Finished tasks are left out: repeating something that is done is no duplicate.
  const { inProgress, todo } = await look.board();
  // Only the title is compared, so " OLD bill" meets "Old Bill" in any project. That is why the
  // sentence names the twin's own project and column.
  const twin = tasksOn({ inProgress, todo }).find((task) => isSame(task.title, title));
  if (!twin) return undefined;
  const where = when(twin.project_name, (name) => ` in ${name}`);
  return `An open task called "${twin.title}" already exists${where} (${COLUMN_LABELS[toUiStatus(twin)]}). Ask the user whether they really want a second one before creating it.`;
};

/**
 * The sender's id may stand in any of three places; the nested one is asked first.
 */
const senderOf = ({ sender, sender_id, employee_id }: Row): number | undefined =>
  firstNumber(row(sender).id, sender_id, employee_id);

const newMessage: Check = async ({ task_id, message }, { look, me }) => {
  const messages = await taskChatMessages(task_id, look);
  // Without a known own id, the same text from any sender counts as a repeat.
  const isRepeated = messages.some(
    (one) =>
      (me === undefined || senderOf(one) === me) &&
      isSame(one.message, message) &&
      isRecent(toolTimeMs(firstText(one.created_at))),
  );
  return isRepeated
    ? 'The user already posted this exact message in that chat in the last 10 minutes. Tell them instead of posting it again.'
    : undefined;
};

/** A check of a message that has to be there. */
const ofMessage =
  (check: (message: Row, args: Row, context: CheckContext) => string | undefined): Check =>
  async (args, context) => {
    const messages = await taskChatMessages(args.task_id, context.look);
    const message = messages.find(({ id }) => Number(id) === Number(args.message_id));
    if (message) return check(message, args, context);
    // Unlike a chat that fails to load, a loaded chat without the message holds the action back.
    return "That message isn't among the chat's recent messages. Read the chat again with read_task_chat and use a current message id.";
  };

/**
 * Knows two forms: a ready flag, or a list of people in which the own id has to be found.
 */
const isOwnReaction = (reaction: Row, me: number): boolean =>
  reaction.reacted_by_me === true ||
  firstArray<Row>(reaction.users, reaction.employees).some(
    ({ id, employee_id, user_id }) => firstNumber(id, employee_id, user_id) === me,
  );

/**
 * For update_task the right to edit comes first. A project_id of null makes the task personal,
 * which is left to an admin or the creator; a missing project_id is not null and asks for neither.
 */
export const taskChecks: Partial<Record<ActionTool, Check[]>> = {
  create_task: [newTask],
  update_task: [
    ofTask(
      (task, name, { project_id }) =>
        mayEdit(task, name) ||
        (project_id === null &&
          !task.is_admin &&
          !task.is_creator &&
          `Only the task's creator can make ${name} a personal task. Tell the user.`),
    ),
    changesSomething,
  ],
  set_task_status: [
    ofTask((task, name, { status }) => {
      // Brought to the same keys as the argument, so that a stored "completed" is recognised as
      // "done". An unknown status gives no key and is not compared.
      const now = toTaskStatusKey(task.status_key);
      if (now && now === status)
        return `${name} is already ${TASK_STATUS_LABELS[now]}. Tell the user; nothing to change.`;
      return mayEdit(task, name);
    }),
  ],
  delete_task: [
    ofTask(({ can_delete }, name) => can_delete === false && `The user can't delete ${name}. Tell them.`),
  ],
  remove_task_assignee: [
    ofTask(({ can_manage_members, assigned_members }, name, { employee_id }) => {
      if (can_manage_members === false) return `The user can't change who's on ${name}. Tell them.`;
      const isOnIt = assigned_members?.some((member) => member.employee_id === Number(employee_id));
      return !isOnIt && `That person isn't assigned to ${name}. Tell the user.`;
    }),
  ],
  task_timer: [timer],
  send_task_message: [newMessage],
  edit_task_message: [
    ofMessage((message, args, { me }) => {
      // With the own id unknown, authorship cannot be judged and the edit goes on.
      if (me !== undefined && senderOf(message) !== me)
        return `That message was written by ${firstText(row(message.sender).name) || 'someone else'}, and only the user's own messages can be edited. Tell them.`;
      // Compared without evening out case or lines, since those may be just what is corrected:
      // "On" and "it" on two lines is a change to "On it".
      if (textOf(message.written) === textOf(args.message))
        return 'The message already says exactly that. Tell the user; nothing to change.';
    }),
  ],
  react_to_task_message: [
    ofMessage(({ reactions_summary, reactions }, { emoji }, { me }) => {
      const given = firstArray<Row>(reactions_summary, reactions).find((one) => one.emoji === emoji);
      // Others may have given the same emoji; only the user's own reaction holds this back.
      if (me !== undefined && given && isOwnReaction(given, me))
        return `The user already reacted ${emoji} to that message. Tell them.`;
    }),
  ],
};
