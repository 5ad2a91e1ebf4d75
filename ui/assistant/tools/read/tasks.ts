import { findBoardTask } from '../board';
import type { ToolExecutor } from '../executor';
import { messageReader } from '../messages';
import { counted, dataOf, dotted, ids, inShort, joined, lines, type Row, row, when } from '../phrases';
import { apiPath, assistantGet } from '../request';
import { formatToolTime } from '../times';
import { firstArray, firstNumber, firstText, stripHtmlToText, TASK_STATUS_LABELS } from '../values';

const COLUMNS = ['in_progress', 'todo', 'done', 'rejected'] as const;
type BoardColumn = (typeof COLUMNS)[number];

const COLUMN_LABELS: Record<BoardColumn, string> = {
  in_progress: 'In progress',
  todo: 'To do',
  done: 'Done',
  rejected: 'Rejected',
};
const MOST_LINES = 40;
const MOST_CHATS = 40;
const DESCRIPTION = 3000;

const names = (people: unknown): string[] =>
  firstArray<Row>(people)
    .map(({ name }) => firstText(name))
    .filter(Boolean);

const readItem = (column: BoardColumn) => (task: Row) => ({
  id: firstNumber(task.id),
  title: firstText(task.title),
  column,
  project: firstText(task.project_name),
  priority: firstText(task.task_priority),
  due: firstText(task.end_time),
  overdue: Boolean(task.isExpired) && column !== 'done',
  tracked: firstText(row(task.tracker).total_worked_formatted, task.total_work_time),
  running: row(task.tracker).is_running === true,
  assignees: names(task.assigned_members),
  description: stripHtmlToText(task.description).slice(0, 200),
});

type BoardItem = ReturnType<ReturnType<typeof readItem>>;

export function parseTaskBoard(reply: unknown) {
  const { data, counts } = row(reply);
  const items = COLUMNS.flatMap((column) =>
    firstArray<Row>(row(data)[column])
      .map(readItem(column))
      .filter(({ title }) => title),
  );
  const count = (column: BoardColumn) =>
    firstNumber(row(counts)[column]) ?? items.filter((item) => item.column === column).length;
  return { items, count };
}

const itemLine = ({ id, title, ...item }: BoardItem): string => {
  const date = item.due && formatToolTime(item.due, 'shift', false);
  const facts = dotted(
    item.project,
    when(item.priority, (priority) => `${priority} priority`),
    date && (item.overdue ? `OVERDUE, was due ${date}` : `due ${date}`),
    when(item.tracked, (tracked) => `tracked ${tracked}${item.running ? ' (timer running)' : ''}`),
    item.assignees.length > 1 && `with ${item.assignees.join(', ')}`,
  );
  return `  - "${title}"${when(facts, (text) => ` — ${text}`)}${ids({ task: id })}${when(
    item.description,
    (text) => `\n      ${text}`,
  )}`;
};

const dueFirst = (a: BoardItem, b: BoardItem): number =>
  Number(b.overdue) - Number(a.overdue) || (a.due || '9999').localeCompare(b.due || '9999');

const getMyTasks: ToolExecutor = async ({ status = 'open', project }, { signal }) => {
  const { items, count } = parseTaskBoard(await assistantGet('/employee/tasks/board?per_page=100', signal));
  const wanted = COLUMNS.filter((column) => {
    if (status === 'open') return column === 'in_progress' || column === 'todo';
    return status === 'all' || column === status;
  });
  const filter = firstText(project).toLowerCase();
  const kept = items
    .filter((item) => wanted.includes(item.column) && item.project.toLowerCase().includes(filter))
    .sort(dueFirst);
  const counts = `${count('in_progress')} in progress, ${count('todo')} to do, ${count('done')} done`;
  const rejected = count('rejected');
  const overdue = kept.filter((item) => item.overdue).length;
  const blocks = wanted.map((column) => {
    const own = kept.filter((item) => item.column === column).slice(0, MOST_LINES);
    return own.length > 0 && lines(`${COLUMN_LABELS[column]}:`, ...own.map(itemLine));
  });
  return {
    text: joined('\n\n', [
      `Task counts: ${counts}${rejected ? `, ${rejected} rejected` : ''}. Showing: ${status}${when(project, (text) => `, project matching "${text}"`)}.`,
      ...blocks,
      kept.length === 0 && 'No matching tasks.',
    ]),
    summary: dotted(counted(kept.length, 'task'), overdue > 0 && `${overdue} overdue`),
  };
};

const messageLine = (message: Row, text: string): string => {
  const { id, type, file_name, created_at, is_edited, sender } = message;
  const media = type && type !== 'text' ? ` [${type}${when(file_name, (name) => `: ${name}`)}]` : '';
  const name = firstText(row(sender).name) || 'Someone';
  return `  [message id ${id}] ${name} (${formatToolTime(firstText(created_at))}): ${text || '(no text)'}${media}${is_edited ? ' (edited)' : ''}`;
};

export const readTaskChat: ToolExecutor = async ({ task_id, limit }, { signal }) => {
  const count = Math.min(100, Math.max(1, firstNumber(limit) || 30));
  const path = apiPath`/employee/tasks/${String(task_id)}/chat/messages?per_page=${count}&page=1`;
  const { messages, pagination } = dataOf(await assistantGet(path, signal));
  const said = firstArray<Row>(messages).toReversed();
  if (said.length === 0)
    return { text: `The chat for task ${task_id} has no messages yet.`, summary: 'No messages' };
  const total = when(row(pagination).total, (number) => ` of ${number}`);
  const read = await messageReader();
  return {
    text: lines(
      `Task ${task_id} chat — last ${said.length}${total} messages, oldest first:`,
      ...said.map((message) => messageLine(message, read(message))),
    ),
    summary: counted(said.length, 'message'),
  };
};

const personText = ({ name, job_title, status }: Row): string =>
  name ? `${name}${when(job_title, (job) => ` (${job})`)}${when(status, (text) => ` — ${text}`)}` : '';

const yes = (is: boolean) => (is ? 'yes' : 'no');

const getTaskDetails: ToolExecutor = async (input, workspace) => {
  const id = String(input.task_id);
  const maybe = <Answer>(answer: Promise<Answer>) => answer.catch(() => undefined);
  const [answer, onBoard, chatAnswer, discussion] = await Promise.all([
    maybe(assistantGet<Row>(apiPath`/employee/tasks/${id}`, workspace.signal)),
    maybe(findBoardTask(Number(id), workspace.signal)),
    maybe(assistantGet<Row>(apiPath`/employee/tasks/${id}/chat`, workspace.signal)),
    maybe(readTaskChat({ task_id: id, limit: 15 }, workspace)),
  ]);
  const own = answer && row(answer.data);
  const chat = row(chatAnswer?.data);
  if (!own && !onBoard && !chatAnswer) throw new Error(`Task ${id} was not found, or the user can't see it.`);
  const task: Row = { ...onBoard?.task, ...own };
  const ofChat = row(chat.task);
  const title = firstText(task.title, ofChat.title);
  const status =
    TASK_STATUS_LABELS[task.status_key as 'todo'] ??
    (onBoard && COLUMN_LABELS[onBoard.column]) ??
    (firstText(ofChat.status) || 'unknown');
  const tracker = task.tracker ? row(task.tracker) : undefined;
  const timer =
    tracker && (tracker.is_running ? ' (timer running now)' : tracker.is_paused ? ' (paused)' : '');
  const people = firstArray<Row>(task.assigned_members, chat.members).map(personText);
  const statistics = chat.statistics ? row(chat.statistics) : undefined;
  const assignment =
    task.is_assignee === false ? 'is NOT assigned (viewing as a project member — no timer)' : 'is assigned';
  return {
    text: lines(
      `Task: ${when(task.identifier, (key) => `${key} `)}${title}${ids({ task: id })}`,
      `Project: ${task.is_personal ? 'none — a personal task only the user can see' : firstText(task.project_name, ofChat.project_name) || '—'}`,
      `Status (shared by everyone on it): ${status}`,
      when(names(task.labels).join(', '), (labels) => `Labels: ${labels}`),
      own &&
        `The user ${assignment}; can edit: ${yes(task.can_edit !== false)}; can delete: ${yes(task.can_delete === true)}; can manage assignees: ${yes(task.can_manage_members === true)}.`,
      when(task.task_priority, (priority) => `Priority: ${priority}`),
      when(task.start_time, (time) => `Starts: ${formatToolTime(String(time), 'shift')}`),
      when(
        task.end_time,
        (time) => `Due: ${formatToolTime(String(time), 'shift')}${task.isExpired ? ' — OVERDUE' : ''}`,
      ),
      when(task.assigned_at, (time) => `Assigned: ${formatToolTime(String(time))}`),
      when(joined(', ', people), (all) => `Assigned people: ${all}`),
      tracker
        ? `The user's tracked time: ${tracker.total_worked_formatted ?? '?'}${timer}`
        : when(task.total_work_time, (time) => `The user's tracked time: ${time}`),
      statistics &&
        `Task chat: ${statistics.total_messages ?? 0} messages${when(statistics.last_message_at, (time) => `, last activity ${formatToolTime(String(time))}`)}`,
      when(task.description, (text) => `Description (Markdown):\n${String(text).slice(0, DESCRIPTION)}`),
      !own && !onBoard && "(Only chat details are available — this task isn't on the user's own board.)",
      discussion && `\nRecent discussion:\n${discussion.text}`,
    ),
    summary: inShort(title || id),
  };
};

const listTaskChats: ToolExecutor = async (_, { signal }) => {
  const { data } = row(await assistantGet('/employee/task-chats', signal));
  const chats = firstArray<Row>(data)
    .toSorted((a, b) => String(b.last_activity ?? '').localeCompare(String(a.last_activity ?? '')))
    .slice(0, MOST_CHATS);
  const read = await messageReader();
  const lineOf = (chat: Row) => {
    const last = chat.last_message ? row(chat.last_message) : undefined;
    const quoted =
      last && `, last: "${read(last).slice(0, 80)}" ${formatToolTime(firstText(last.created_at))}`;
    return `  - "${chat.task_title}" (${chat.project_name || '—'}, ${chat.task_status || '?'}) — ${chat.message_count ?? 0} messages${quoted || ''}${ids({ task: chat.task_id })}`;
  };
  const text =
    chats.length > 0 ? lines('Task chats (most recent first):', ...chats.map(lineOf)) : 'No task chats.';
  return { text, summary: counted(chats.length, 'chat') };
};

const getTaskActivity: ToolExecutor = async ({ task_id }, { signal }) => {
  const id = String(task_id);
  const { activities, identifier } = dataOf(
    await assistantGet(apiPath`/employee/tasks/${id}/activity?limit=50`, signal),
  );
  const all = firstArray<Row>(activities);
  const summary = counted(all.length, 'change');
  if (all.length === 0)
    return {
      text: 'No recorded history for this task (history started with the 2026-09-25 release).',
      summary,
    };
  const lineOf = ({ created_at, actor, message, messages }: Row) =>
    `  - ${formatToolTime(firstText(created_at))} — ${firstText(row(actor).name) || 'Someone'} ${message || firstArray(messages).join(', ')}`;
  return {
    text: lines(`History of ${identifier || `task ${id}`} (newest first):`, ...all.map(lineOf)),
    summary,
  };
};

const SHORT_DAY = new Intl.DateTimeFormat('en-US', { month: 'short', day: 'numeric' });

const listTrash: ToolExecutor = async (_, { signal }) => {
  const data = dataOf(await assistantGet('/employee/tasks/trash', signal));
  const tasks = firstArray<Row>(data.tasks);
  const lineOf = ({ id, task_id, identifier, title, deleted_at, deleted_by }: Row) => {
    const at = Date.parse(String(deleted_at));
    const day = Number.isNaN(at) ? '' : SHORT_DAY.format(at);
    return `  - ${when(identifier, (key) => `${key} `)}"${title}" — deleted ${day}${when(row(deleted_by).name, (name) => ` by ${name}`)}${ids({ trash: id, task: task_id })}`;
  };
  const head = `Deleted tasks the user can restore (kept ${data.retention_days || 30} days):`;
  return {
    text: tasks.length > 0 ? lines(head, ...tasks.map(lineOf)) : 'The trash is empty.',
    summary: `${tasks.length} in trash`,
  };
};

export const taskReadTools: Record<string, ToolExecutor> = {
  get_my_tasks: getMyTasks,
  get_task_details: getTaskDetails,
  list_task_chats: listTaskChats,
  read_task_chat: readTaskChat,
  get_task_activity: getTaskActivity,
  list_trash: listTrash,
};
