import type { WorkspaceScope } from '../../core/scope';
import type { ToolInput, ToolUndo } from '../../core/types';
import { findBoardTask } from '../board';
import type { ToolExecutor } from '../executor';
import { dataOf, dotted, ids, inShort, joined, type Row, row, when } from '../phrases';
import { apiPath, assistantApiRequest, assistantGet } from '../request';
import { toShiftWallTime } from '../times';
import {
  firstArray,
  firstNumber,
  firstText,
  TASK_STATUS_LABELS,
  type TaskStatusKey,
  toTaskStatusKey,
} from '../values';
import { prepare } from './chats';

type Method = 'POST' | 'PUT' | 'DELETE';

const send = (method: Method, path: string, body?: object, signal?: AbortSignal) =>
  assistantApiRequest<Row>(method, path, body, signal).then(row);
const idOf = (value: unknown): string => String(value ?? '');
const isGiven = (value: unknown): boolean => value !== undefined;
const filled = (list: unknown): unknown[] | undefined =>
  Array.isArray(list) && list.length > 0 ? list : undefined;

/** Sentences with a blank between those that are there. */
const said = (...sentences: unknown[]): string => joined(' ', sentences).trim();

/** An undo that asks the server once. */
const undo = (label: string, answer: string, method: Method, path: string, body?: object): ToolUndo => ({
  label,
  async run() {
    await send(method, path, body);
    return answer;
  },
});

const times = ({ start_time, end_time }: ToolInput) => ({
  start_time: toShiftWallTime(start_time as string),
  end_time: toShiftWallTime(end_time as string, true),
});

const createTask: ToolExecutor = async (input, { signal }) => {
  const { project_id, title, description, priority, member_ids, label_ids, status } = input;
  const reply = await send(
    'POST',
    '/employee/tasks/create',
    {
      project_id: project_id ?? undefined,
      title,
      description,
      ...times(input),
      task_priority: priority === 'urgent' ? 'high' : priority,
      member_ids: project_id ? filled(member_ids) : undefined,
      label_ids: filled(label_ids),
      status: status === 'todo' ? undefined : status,
    },
    signal,
  );
  const data = row(reply.data);
  const id = firstNumber(data.id, data.task_id, row(reply.task).id);
  const key = firstText(data.identifier);
  const personal = data.is_personal ? ' as a personal task (only the user sees it)' : '';
  return {
    text: said(
      `Created task ${when(key, (name) => `${name} `)}"${title}"${personal}${ids({ task: id })}.`,
      row(data.timer).message,
      reply.message,
    ),
    summary: `Created ${key || inShort(title)}`,
    undo:
      id === undefined
        ? undefined
        : undo(
            'Undo',
            "Deleted it (it's in the trash if you need it back).",
            'DELETE',
            apiPath`/employee/tasks/${id}`,
          ),
  };
};

const updateTask: ToolExecutor = async (input, { signal }) => {
  const { task_id, title, description, priority, add_member_ids, label_ids, project_id } = input;
  const reply = await send(
    'PUT',
    apiPath`/employee/tasks/${idOf(task_id)}`,
    {
      title,
      description,
      ...times(input),
      task_priority: priority,
      member_ids: filled(add_member_ids),
      label_ids,
      project_id,
    },
    signal,
  );
  const key = isGiven(project_id) && firstText(row(reply.data).identifier);
  const moved =
    project_id === null ? "It's now a personal task." : when(key, (name) => `Its new ID is ${name}.`);
  return { text: said(`Updated task ${task_id}.`, moved, reply.message), summary: 'Task updated' };
};

const setTaskStatus: ToolExecutor = async ({ task_id, status }, { signal }) => {
  const path = apiPath`/employee/tasks/${idOf(task_id)}`;
  const key = toTaskStatusKey(status) as TaskStatusKey;
  const task = await assistantGet(path, signal).then(dataOf, () => undefined);
  const before = toTaskStatusKey(task?.status_key ?? task?.status);
  const reply = await send('POST', `${path}/status`, { status: key }, signal);
  const warnings = joined(
    ' ',
    firstArray(reply.warnings).map((warning) => row(warning).message ?? warning),
  );
  const label = TASK_STATUS_LABELS[key];
  return {
    text: said(
      `Set task ${task_id} to ${label} for everyone on it.`,
      row(row(reply.data).timer).message,
      when(warnings, (text) => `Note: ${text}`),
    ),
    summary: `Now ${label}`,
    undo:
      before && before !== key
        ? undo('Undo', `Set it back to ${TASK_STATUS_LABELS[before]}.`, 'POST', `${path}/status`, {
            status: before,
          })
        : undefined,
  };
};

const messagesOf = (task: unknown) => apiPath`/employee/tasks/${idOf(task)}/chat`;

const sendTaskMessage: ToolExecutor = async ({ task_id, message }, { signal }) => {
  const body = { message: await prepare(message), type: 'text' };
  const reply = await send('POST', `${messagesOf(task_id)}/send`, body, signal);
  const id = firstNumber(row(reply.data).id);
  return {
    text: `Sent to the task ${task_id} chat${ids({ message: id })}.`,
    summary: 'Message sent',
    undo:
      id === undefined
        ? undefined
        : undo('Unsend', 'Message deleted.', 'DELETE', `${messagesOf(task_id)}/messages/${id}`),
  };
};

const editTaskMessage: ToolExecutor = async ({ task_id, message_id, message }, { signal }) => {
  const path = `${messagesOf(task_id)}${apiPath`/messages/${idOf(message_id)}`}`;
  await send('PUT', path, { message: await prepare(message) }, signal);
  return {
    text: `Edited message ${message_id} in the task ${task_id} chat.`,
    summary: 'Message edited',
  };
};

const reactToTaskMessage: ToolExecutor = async ({ task_id, message_id, emoji }, { signal }) => {
  if (!emoji) throw new Error('An emoji is required.');
  const path = `${messagesOf(task_id)}${apiPath`/messages/${idOf(message_id)}/reactions`}`;
  await send('POST', path, { emoji }, signal);
  return {
    text: `Reacted ${emoji} to message ${message_id} in the task ${task_id} chat.`,
    summary: `Reacted ${emoji}`,
    undo: undo('Remove', `Removed the ${emoji} reaction.`, 'DELETE', path, { emoji }),
  };
};

interface TimerAction {
  /** As the server has it. */
  sent: string;
  verb: string;
  opposite?: 'pause' | 'resume';
}

const TIMER_ACTIONS: Record<string, TimerAction> = {
  start: { sent: 'start', verb: 'Started the timer on' },
  pause: { sent: 'break', verb: 'Paused the timer on', opposite: 'resume' },
  resume: { sent: 'resume', verb: 'Resumed the timer on', opposite: 'pause' },
  complete: { sent: 'completed', verb: 'Completed' },
};

const taskTimer: ToolExecutor = async ({ task_id, action }, { signal }) => {
  const chosen = TIMER_ACTIONS[String(action)];
  if (!chosen) throw new Error('A timer can be started, paused, resumed or completed.');
  const found = await findBoardTask(Number(task_id), signal);
  if (!found) throw new Error(`Task ${task_id} isn't on the user's board, so its timer can't be controlled.`);
  const title = firstText(found.task.title);
  const tracker_id = action === 'start' ? undefined : row(found.task.tracker).tracker_id;
  if (action !== 'start' && !tracker_id) throw new Error(`"${title}" has no timer yet — start it first.`);
  const body = { task_id: Number(task_id), action: chosen.sent, tracker_id };
  const reply = await send('POST', '/employee/project-task-action', body, signal);
  const total = firstText(row(reply.data).total_worked_formatted, reply.total_worked_formatted);
  const { opposite } = chosen;
  return {
    text: said(
      `${chosen.verb} "${title}".`,
      when(total, (time) => `Total tracked: ${time}.`),
      reply.message,
    ),
    summary: dotted(chosen.verb.replace(' the timer on', ''), total),
    undo: opposite && {
      label: opposite === 'resume' ? 'Resume' : 'Pause',
      run: async () => (await taskTimer({ task_id, action: opposite }, {} as WorkspaceScope)).text,
    },
  };
};

const deleteTask: ToolExecutor = async ({ task_id }, { signal }) => {
  await send('DELETE', apiPath`/employee/tasks/${idOf(task_id)}`, undefined, signal);
  return {
    text: `Deleted task ${task_id}. It's in the trash for 30 days and can be restored.`,
    summary: 'Moved to trash',
    undo: {
      label: 'Restore',
      async run() {
        const trash = dataOf(await assistantGet('/employee/tasks/trash'));
        const entry = firstArray<Row>(trash.tasks).find((one) => Number(one.task_id) === Number(task_id));
        if (!entry) throw new Error("It's no longer in the trash.");
        await send('POST', apiPath`/employee/tasks/trash/${idOf(entry.id)}/restore`, {});
        return 'Restored it with its chat and time.';
      },
    },
  };
};

const restoreTask: ToolExecutor = async ({ trash_id }, { signal }) => {
  const reply = await send('POST', apiPath`/employee/tasks/trash/${idOf(trash_id)}/restore`, {}, signal);
  const data = row(reply.data);
  const isPartial = (firstNumber(data.skipped_items) ?? 0) > 0;
  return {
    text: said(
      `Restored task ${data.task_id} with its ID, labels, assignees, time and chat.`,
      isPartial && (reply.message || "A few pieces couldn't come back."),
    ),
    summary: 'Restored',
  };
};

const removeTaskAssignee: ToolExecutor = async ({ task_id, employee_id }, { signal }) => {
  const members = apiPath`/employee/tasks/${idOf(task_id)}/members`;
  await send('DELETE', `${members}${apiPath`/${idOf(employee_id)}`}`, undefined, signal);
  return {
    text: `Removed employee ${employee_id} from task ${task_id}.`,
    summary: 'Assignee removed',
    undo: undo('Undo', 'Added them back.', 'POST', members, { employee_id }),
  };
};

export const taskActionTools: Record<string, ToolExecutor> = {
  create_task: createTask,
  update_task: updateTask,
  set_task_status: setTaskStatus,
  send_task_message: sendTaskMessage,
  edit_task_message: editTaskMessage,
  react_to_task_message: reactToTaskMessage,
  task_timer: taskTimer,
  delete_task: deleteTask,
  restore_task: restoreTask,
  remove_task_assignee: removeTaskAssignee,
};
