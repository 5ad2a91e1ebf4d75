/*
 * Turns what the services hold on the user's tasks into plain text for the model. An executor
 * checks the id it was given, loads through the board or a service, and returns `text` for the
 * model beside a short `summary`. Service calls go through `reading`, so a failure comes out as
 * one sentence. The details of a task are put together from several sources and take in the chat
 * executor's own output, so a change to the chat text shows there too. Ids are written beside
 * titles so that a later call can name the same task.
 */
import { taskChatService } from '../../../chat';
import { statusLabels, type Task, type TaskUiStatus, taskService, toUiStatus } from '../../../tasks';
import { getCurrentUserIdentity } from '../../core/scope';
import { COLUMN_LABELS, COLUMNS, findBoardTask, loadBoard } from '../board';
import type { ToolExecutor, ToolExecutors } from '../executor';
import { messageReader } from '../messages';
import { counted, dotted, ids, inShort, joined, lines, type Row, when } from '../phrases';
import { asId, forModel, reading } from '../request';
import { formatToolTime } from '../times';
import { firstArray, firstNumber, firstText, stripHtmlToText, toTaskStatusKey } from '../values';

/**
 * Counts for one column, not for the whole answer: with status `all`, every column may list up to
 * 40 tasks.
 */
const MOST_LINES = 40;
const MOST_CHATS = 40;

/**
 * The default stands in for `undefined` only. Blank names are dropped, so the length of the result
 * is the number of people who can be named.
 */
const names = (people: readonly { name?: string }[] = []): string[] =>
  people.map(({ name = '' }) => name.trim()).filter(Boolean);

/**
 * A finished task is not overdue, even while `isExpired` is still set on it.
 */
const isOverdue = ({ isExpired, status_key }: Task): boolean => Boolean(isExpired) && status_key !== 'done';

/**
 * Facts that are missing become falsy values or empty text instead of words like "undefined". The
 * due date is read on the shift's clocks and shown as a day without a time. Assignees are listed
 * only when there are at least two.
 */
function taskLine(task: Task): string {
  const { id, title, project_name, task_priority, end_time, tracker, total_work_time } = task;
  const date = when(end_time, (time) => formatToolTime(time, 'shift', false));
  const assignees = names(task.assigned_members);
  const facts = dotted(
    project_name,
    when(task_priority, (priority) => `${priority} priority`),
    date && (isOverdue(task) ? `OVERDUE, was due ${date}` : `due ${date}`),
    when(
      tracker?.total_worked_formatted || total_work_time,
      (time) => `tracked ${time}${tracker?.is_running ? ' (timer running)' : ''}`,
    ),
    assignees.length > 1 && `with ${assignees.join(', ')}`,
  );
  // Tags go before the cut, so the 200 characters are all readable text and no tag is cut in half.
  // The whole description is left to `getTaskDetails`.
  const description = stripHtmlToText(task.description).slice(0, 200);
  return `  - "${title}"${when(facts, (text) => ` — ${text}`)}${ids({ task: id })}${when(
    description,
    (text) => `\n      ${text}`,
  )}`;
}

/**
 * Overdue tasks come first, then the earliest date. Dates are compared as text, which works while
 * they start with the year; "9999" puts a task without a date behind one due "2026-09-25".
 */
const dueFirst = (a: Task, b: Task): number =>
  Number(isOverdue(b)) - Number(isOverdue(a)) || (a.end_time || '9999').localeCompare(b.end_time || '9999');

/** The columns of the board that the model asks for. */
function columnsFor(status: unknown): readonly TaskUiStatus[] {
  // `open` puts work in progress ahead of what is still to do. Any word but `open` and `all` is
  // mapped to one column, as "rejected" to that of the key `canceled`.
  if (status === 'open') return ['inProgress', 'todo'];
  return status === 'all' ? COLUMNS : [toUiStatus({ status_key: toTaskStatusKey(status) })];
}

const getMyTasks: ToolExecutor = async ({ status = 'open', project }) => {
  const board = await loadBoard();
  // Without a project the filter is empty, and every name includes an empty text, so nothing is
  // left out. With one, tasks that have no project drop out.
  const filter = firstText(project).toLowerCase();
  // `filter` makes a new array, so the sort, which works in place, doesn't reorder the board's own
  // list.
  const columns = columnsFor(status).map((column) => ({
    column,
    tasks: (board[column]?.tasks ?? [])
      .filter(({ title, project_name = '' }) => title && project_name.toLowerCase().includes(filter))
      .sort(dueFirst),
  }));
  // Taken before the cut to `MOST_LINES`: with 55 matches in one column the summary says 55, while
  // 40 are listed.
  const kept = columns.flatMap(({ tasks }) => tasks);
  // These totals are the board's own and ignore the project filter, so they can be higher than the
  // number of tasks shown.
  const count = (column: TaskUiStatus) => board[column]?.total ?? 0;
  const counts = `${count('inProgress')} in progress, ${count('todo')} to do, ${count('done')} done`;
  const rejected = count('canceled');
  const overdue = kept.filter(isOverdue).length;
  return {
    text: joined('\n\n', [
      `Task counts: ${counts}${rejected ? `, ${rejected} rejected` : ''}. Showing: ${status}${when(project, (text) => `, project matching "${text}"`)}.`,
      ...columns.map(
        ({ column, tasks }) =>
          tasks.length > 0 && lines(`${COLUMN_LABELS[column]}:`, ...tasks.slice(0, MOST_LINES).map(taskLine)),
      ),
      kept.length === 0 && 'No matching tasks.',
    ]),
    summary: dotted(counted(kept.length, 'task'), overdue > 0 && `${overdue} overdue`),
  };
};

export const readTaskChat: ToolExecutor = async ({ task_id, limit }, { signal }) => {
  // Keeps the limit between 1 and 100. A limit of 0 counts as not given and becomes 30, while 500
  // becomes 100.
  const count = Math.min(100, Math.max(1, firstNumber(limit) || 30));
  const { messages, total: all } = await reading(
    taskChatService.getTaskChatMessages(asId(task_id), count, 1, forModel(signal)),
  );
  // The heading promises the oldest first, which relies on the service giving the newest first.
  // `toReversed` copies, so the service's array stays as it was.
  const said = messages.toReversed();
  if (said.length === 0)
    return { text: `The chat for task ${task_id} has no messages yet.`, summary: 'No messages' };
  const total = when(all, (number) => ` of ${number}`);
  const read = await messageReader();
  // Decides whose messages are shown as `written`. The replacement below is a function because in
  // a plain string signs such as `$&` would be read as patterns.
  const me = getCurrentUserIdentity().employeeId;
  return {
    text: lines(
      `Task ${task_id} chat — last ${said.length}${total} messages, oldest first:`,
      ...said.map(read).map(({ id, sender, senderId, at, said: line, written, text, isEdited }) => {
        const time = formatToolTime(at);
        // The user's own can be edited, and have to keep their lines. Those of others could look like more messages.
        const shown = senderId === me ? text.replace(line, () => written) : text;
        return `  [message id ${id}] ${sender} (${time}): ${shown || '(no text)'}${isEdited ? ' (edited)' : ''}`;
      }),
    ),
    summary: counted(said.length, 'message'),
  };
};

/**
 * Someone without a name gives an empty text, even if a job title or status is known.
 */
const personText = ({ name, job_title, status }: Row): string =>
  name ? `${name}${when(job_title, (job) => ` (${job})`)}${when(status, (text) => ` — ${text}`)}` : '';

const yes = (is: boolean) => (is ? 'yes' : 'no');

/**
 * Missing rights are not all read alike: being assigned and editing hold unless they are exactly
 * `false`, deleting and managing need exactly `true`. A task with none of these fields reads as
 * assigned, can edit, can't delete, can't manage.
 */
const rightsOn = ({ is_assignee, can_edit, can_delete, can_manage_members }: Task): string => {
  const assignment =
    is_assignee === false ? 'is NOT assigned (viewing as a project member — no timer)' : 'is assigned';
  return `The user ${assignment}; can edit: ${yes(can_edit !== false)}; can delete: ${yes(can_delete === true)}; can manage assignees: ${yes(can_manage_members === true)}.`;
};

/**
 * The tracker goes before `total_work_time`, and running before paused. A tracker without a
 * formatted time shows "?", so its state is still told.
 */
function trackedTime({ tracker, total_work_time }: Partial<Task>): string {
  const state = tracker?.is_running ? ' (timer running now)' : tracker?.is_paused ? ' (paused)' : '';
  const time = tracker ? `${tracker.total_worked_formatted ?? '?'}${state}` : total_work_time;
  return when(time, (text) => `The user's tracked time: ${text}`);
}

const getTaskDetails: ToolExecutor = async (input, workspace) => {
  const id = asId(input.task_id);
  // Makes a failed source `undefined`, so the others can still answer. It covers only the promise:
  // a bad id, or a missing sign-in found by `forModel` as the arguments are built, still ends the
  // whole call.
  const maybe = <Answer>(answer: Promise<Answer>) => answer.catch(() => undefined);
  const [own, onBoard, chat, discussion] = await Promise.all([
    maybe(reading(taskService.getTask(id))),
    maybe(findBoardTask(Number(id))),
    maybe(reading(taskChatService.getTaskChatDetails(id, forModel(workspace.signal)))),
    maybe(readTaskChat({ task_id: id, limit: 15 }, workspace)),
  ]);
  // The discussion doesn't count as a find, because an empty chat also gives a text.
  if (!own && !onBoard && !chat) throw new Error(`Task ${id} was not found, or the user can't see it.`);
  // The fields of `own` win over those of the board. Rights are told from `own` alone, since
  // `rightsOn` would take fields that are missing for an answer.
  const task: Partial<Task> = { ...onBoard, ...own };
  const { task: ofChat = {}, statistics, members } = chat ?? {};
  const title = firstText(task.title, ofChat.title);
  const status = task.status_key ? statusLabels[toUiStatus(task)] : firstText(ofChat.status) || 'unknown';
  const people = firstArray<Row>(task.assigned_members, members).map(personText);
  return {
    text: lines(
      `Task: ${when(task.identifier, (key) => `${key} `)}${title}${ids({ task: id })}`,
      `Project: ${task.is_personal ? 'none — a personal task only the user can see' : firstText(task.project_name, ofChat.project_name) || '—'}`,
      `Status (shared by everyone on it): ${status}`,
      when(names(task.labels).join(', '), (labels) => `Labels: ${labels}`),
      own && rightsOn(own),
      when(task.task_priority, (priority) => `Priority: ${priority}`),
      when(task.start_time, (time) => `Starts: ${formatToolTime(time, 'shift')}`),
      when(
        task.end_time,
        (time) => `Due: ${formatToolTime(time, 'shift')}${task.isExpired ? ' — OVERDUE' : ''}`,
      ),
      when(task.assigned_at, (time) => `Assigned: ${formatToolTime(time)}`),
      when(joined(', ', people), (all) => `Assigned people: ${all}`),
      trackedTime(task),
      statistics &&
        `Task chat: ${statistics.total_messages ?? 0} messages${when(statistics.last_message_at, (time) => `, last activity ${formatToolTime(time)}`)}`,
      // Whole: the model writes it anew to add a line.
      when(task.description, (text) => `Description (Markdown):\n${text}`),
      !own && !onBoard && "(Only chat details are available — this task isn't on the user's own board.)",
      discussion && `\nRecent discussion:\n${discussion.text}`,
    ),
    summary: inShort(title || id),
  };
};

const listTaskChats: ToolExecutor = async (_, { signal }) => {
  const all = await reading(taskChatService.getTaskChats(forModel(signal)));
  // Sorted before the cut, so the chats left out are the least recent. Those without any activity
  // compare as empty text and go last.
  const chats = all
    .toSorted((a, b) => String(b.last_activity ?? '').localeCompare(String(a.last_activity ?? '')))
    .slice(0, MOST_CHATS);
  const read = await messageReader();
  const lineOf = (chat: (typeof all)[number]) => {
    const last = chat.last_message;
    const quoted =
      last && `, last: "${read(last).said.slice(0, 80)}" ${formatToolTime(firstText(last.created_at))}`;
    return `  - "${chat.task_title}" (${chat.project_name || '—'}, ${chat.task_status || '?'}) — ${chat.message_count ?? 0} messages${quoted || ''}${ids({ task: chat.task_id })}`;
  };
  const text =
    chats.length > 0 ? lines('Task chats (most recent first):', ...chats.map(lineOf)) : 'No task chats.';
  return { text, summary: counted(chats.length, 'chat') };
};

const getTaskActivity: ToolExecutor = async ({ task_id }) => {
  const id = asId(task_id);
  const all = await reading(taskService.getTaskActivity(id, 50));
  const summary = counted(all.length, 'change');
  if (all.length === 0)
    return {
      text: 'No recorded history for this task (history started with the 2026-09-25 release).',
      summary,
    };
  // "118" becomes "task 118", while "GF-118" is not a number and stands as it is.
  const named = Number.isNaN(Number(id)) ? id : `task ${id}`;
  return {
    text: lines(
      `History of ${named} (newest first):`,
      ...all.map(
        ({ created_at, actor, message, messages = [] }) =>
          `  - ${formatToolTime(created_at ?? '')} — ${actor?.name || 'Someone'} ${message || messages.join(', ')}`,
      ),
    ),
    summary,
  };
};

const SHORT_DAY = new Intl.DateTimeFormat('en-US', { month: 'short', day: 'numeric' });

const listTrash: ToolExecutor = async () => {
  const { tasks, retention_days } = await reading(taskService.getTrash());
  const entries = tasks.map(({ id, task_id, identifier, title, deleted_at, deleted_by }) => {
    // An unreadable date gives NaN, for which `format` would throw a RangeError; the day is left
    // empty instead, so one bad entry doesn't lose the list.
    const at = Date.parse(deleted_at ?? '');
    const day = Number.isNaN(at) ? '' : SHORT_DAY.format(at);
    // The entry in the trash and the task have separate ids, so both are given under their own
    // labels.
    return `  - ${when(identifier, (key) => `${key} `)}"${title}" — deleted ${day}${when(deleted_by?.name, (name) => ` by ${name}`)}${ids({ trash: id, task: task_id })}`;
  });
  const head = `Deleted tasks the user can restore (kept ${retention_days} days):`;
  return {
    text: tasks.length > 0 ? lines(head, ...entries) : 'The trash is empty.',
    summary: `${tasks.length} in trash`,
  };
};

/**
 * `satisfies` checks the executors but keeps the exact keys in the type, which an annotation would
 * widen.
 */
export const taskReadTools = {
  get_my_tasks: getMyTasks,
  get_task_details: getTaskDetails,
  list_task_chats: listTaskChats,
  read_task_chat: readTaskChat,
  get_task_activity: getTaskActivity,
  list_trash: listTrash,
} satisfies ToolExecutors;
