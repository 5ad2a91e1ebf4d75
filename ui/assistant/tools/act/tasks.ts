/*
 * Carries out the assistant's changes to tasks: their fields, status, timer, chat, assignees and
 * the trash. Arguments are converted to what the task service takes, the request runs through
 * `changing` or `changingOnce`, and the outcome becomes a text, a summary and often an undo.
 * Former states are read before the change, because they can't be had afterwards. Chat messages go
 * through the helpers of the chat tools, and a timer's undo runs the timer tool again with the
 * opposite action.
 */
import { changeMessage, chatOfTask } from '../../../chat';
import { newTask, type TaskChanges, taskService } from '../../../tasks';
import { currentScope } from '../../core/scope';
import type { ToolInput, ToolUndo } from '../../core/types';
import { findBoardTask, loadBoard, tasksOn } from '../board';
import type { ToolExecutor, ToolExecutors } from '../executor';
import { dotted, ids, inShort, joined, type Row, row, when } from '../phrases';
import { changing, changingOnce, reading } from '../request';
import { toShiftWallTime } from '../times';
import { firstText, TASK_STATUS_LABELS, type TaskStatusKey, toTaskStatusKey } from '../values';
import { prepare, say, unsend } from './chats';
import { asSent, keepOthers } from './description';

/**
 * An empty list becomes undefined, so it reads as "not given". `["3", 7]` becomes `[3, 7]`.
 */
const idsIn = (list: unknown): number[] | undefined =>
  Array.isArray(list) && list.length > 0 ? list.map(Number) : undefined;
/** The model's arguments, which have passed the checks. */
const fieldsOf = (args: Row): TaskChanges => asSent(args);

/** Sentences with a blank between those that are there. */
const said = (...sentences: unknown[]): string => joined(' ', sentences).trim();

/**
 * `run` is called only when the undo is used. The answer is returned after it succeeded; a failure
 * is thrown instead.
 */
const undo = (label: string, answer: string, run: () => Promise<unknown>): ToolUndo => ({
  label,
  async run() {
    await changing(run());
    return answer;
  },
});

const times = ({ start_time, end_time }: ToolInput) => ({
  start_time: toShiftWallTime(start_time as string),
  end_time: toShiftWallTime(end_time as string, true),
});

const createTask: ToolExecutor = async (input) => {
  const { project_id, title, description, priority, member_ids, label_ids, status } = input;
  // The highest id on the board before the new task exists: 40 for 12, 40 and 31. The leading 0
  // covers an empty board, where `Math.max` would give -Infinity.
  const newest = Math.max(0, ...tasksOn(await loadBoard()).map((one) => one.id));
  const { task, timer } = await changingOnce(`task ${project_id} ${title}`, () => newTask(newest), {
    ...fieldsOf({ description, ...times(input) }),
    title: String(title),
    ...(project_id ? { project_id: Number(project_id), member_ids: idsIn(member_ids) } : {}),
    task_priority: priority === 'urgent' ? 'high' : (priority as string | undefined),
    label_ids: idsIn(label_ids),
    status: status === 'todo' ? undefined : (status as string | undefined),
  });
  const { id, identifier: key } = task;
  const personal = task.is_personal ? ' as a personal task (only the user sees it)' : '';
  return {
    text: said(
      `Created task ${when(key, (name) => `${name} `)}"${title}"${personal}${ids({ task: id })}.`,
      timer?.message,
    ),
    summary: `Created ${key || inShort(title)}`,
    undo: undo('Undo', "Deleted it (it's in the trash if you need it back).", () =>
      taskService.deleteTask(id),
    ),
  };
};

const updateTask: ToolExecutor = async (input) => {
  const { task_id, title, description, priority, add_member_ids, label_ids, project_id } = input;
  // Read only when the description changes. Unlike in `updateProject`, a failed read is not
  // caught: the update stops rather than replace a text that could not be compared.
  if (description !== undefined) keepOthers(input, await reading(taskService.getTask(Number(task_id))));
  // The labels do not pass through `idsIn`, so an empty list is sent as an empty list here.
  const changes = fieldsOf({
    title,
    description,
    task_priority: priority,
    label_ids,
    project_id,
    ...times(input),
  });
  const { identifier } = await changing(
    taskService.updateTask(Number(task_id), { ...changes, member_ids: idsIn(add_member_ids) }),
  );
  // The identifier is mentioned only when the project was part of the change. A null project means
  // the task became personal, and that is said instead of the ID.
  const key = project_id !== undefined && identifier;
  const moved =
    project_id === null ? "It's now a personal task." : when(key, (name) => `Its new ID is ${name}.`);
  return { text: said(`Updated task ${task_id}.`, moved), summary: 'Task updated' };
};

const setTaskStatus: ToolExecutor = async ({ task_id, status }) => {
  const id = Number(task_id);
  const key = toTaskStatusKey(status) as TaskStatusKey;
  // Needed for the undo alone, so a failure here costs the undo and not the change.
  const task = await reading(taskService.getTask(id)).catch(() => undefined);
  const before = toTaskStatusKey(task?.status_key);
  const reply = await changing(taskService.setTaskStatus(id, key));
  // The server's warnings may be plain texts or objects with a message.
  const warnings = reply.warnings?.map((one) => (typeof one === 'string' ? one : one.message));
  const label = TASK_STATUS_LABELS[key];
  return {
    text: said(
      `Set task ${task_id} to ${label} for everyone on it.`,
      reply.data?.timer?.message,
      when(joined(' ', warnings ?? []), (text) => `Note: ${text}`),
    ),
    summary: `Now ${label}`,
    undo:
      before && before !== key
        ? undo('Undo', `Set it back to ${TASK_STATUS_LABELS[before]}.`, () =>
            taskService.setTaskStatus(id, before),
          )
        : undefined,
  };
};

const sendTaskMessage: ToolExecutor = async ({ task_id, message }, { signal }) => {
  // The task's chat has to be looked up first; the undo then uses the same chat without asking
  // again.
  const chat = await reading(chatOfTask(Number(task_id)));
  const id = await say(chat, message, signal);
  return {
    text: `Sent to the task ${task_id} chat${ids({ message: id })}.`,
    summary: 'Message sent',
    undo: unsend(chat, id),
  };
};

const editTaskMessage: ToolExecutor = async ({ task_id, message_id, message }) => {
  const chat = await reading(chatOfTask(Number(task_id)));
  // An edit replaces the written message, so it needs the same encoding of mentions and typography
  // as a new one.
  await changing(changeMessage.edit(chat, String(message_id), await prepare(message)));
  return {
    text: `Edited message ${message_id} in the task ${task_id} chat.`,
    summary: 'Message edited',
  };
};

const reactToTaskMessage: ToolExecutor = async ({ task_id, message_id, emoji }) => {
  if (!emoji) throw new Error('An emoji is required.');
  const chat = await reading(chatOfTask(Number(task_id)));
  // Kept as texts for the undo, which has to name the same message and the same emoji.
  const [id, sign] = [String(message_id), String(emoji)];
  await changing(changeMessage.react(chat, id, sign));
  return {
    text: `Reacted ${emoji} to message ${message_id} in the task ${task_id} chat.`,
    summary: `Reacted ${emoji}`,
    undo: undo('Remove', `Removed the ${emoji} reaction.`, () => changeMessage.unreact(chat, id, sign)),
  };
};

interface TimerAction {
  /** As the server has it. */
  sent: Parameters<typeof taskService.changeTimer>[1];
  /**
   * Begins the answer. The summary is cut from it by removing " the timer on", so "Paused the
   * timer on" gives "Paused"; another wording has to keep that phrase.
   */
  verb: string;
  /**
   * The action that takes this one back. Without it no undo is offered, as for start and complete.
   */
  opposite?: 'pause' | 'resume';
}

/**
 * The keys are the model's words, `sent` the server's: "pause" goes out as "break" and "complete"
 * as "completed".
 */
const TIMER_ACTIONS: Record<string, TimerAction> = {
  start: { sent: 'start', verb: 'Started the timer on' },
  pause: { sent: 'break', verb: 'Paused the timer on', opposite: 'resume' },
  resume: { sent: 'resume', verb: 'Resumed the timer on', opposite: 'pause' },
  complete: { sent: 'completed', verb: 'Completed' },
};

/** Ends with what is still open of a task whose timer was completed. */
async function completeTask(id: number): Promise<string> {
  const task = await reading(taskService.getTask(id)).catch(() => undefined);
  if (!task || task.status_key === 'done') return '';
  // By now the timer has been changed. A failure therefore becomes a sentence in the answer, since
  // throwing would hide the part that worked.
  return changing(taskService.setTaskStatus(id, 'done')).then(
    () => '',
    ({ message }: Error) => `The timer stands still, but the task could not be marked complete: ${message}`,
  );
}

const taskTimer: ToolExecutor = async ({ task_id, action }) => {
  const chosen = TIMER_ACTIONS[String(action)];
  if (!chosen) throw new Error('A timer can be started, paused, resumed or completed.');
  const id = Number(task_id);
  // The board supplies both the title and the tracker, so a task that isn't on it is refused.
  const task = await findBoardTask(id);
  if (!task) throw new Error(`Task ${id} isn't on the user's board, so its timer can't be controlled.`);
  // Starting needs no tracker; the other actions work on an existing one and are refused without
  // it.
  const tracker_id = action === 'start' ? undefined : task.tracker?.tracker_id;
  if (action !== 'start' && !tracker_id)
    throw new Error(`"${task.title}" has no timer yet — start it first.`);
  const reply = await changing(taskService.changeTimer(id, chosen.sent, tracker_id));
  // Only after the timer request has succeeded. A text in `open` means the task was left open, and
  // the wording below changes from "Completed" to "Stopped the timer on".
  const open = action === 'complete' ? await completeTask(id) : '';
  // The total may stand in the reply's data or in the reply itself; the data is looked at first.
  const total = firstText(row(reply.data).total_worked_formatted, row(reply).total_worked_formatted);
  const { opposite } = chosen;
  const verb = open ? 'Stopped the timer on' : chosen.verb;
  return {
    text: said(
      `${verb} "${task.title}".`,
      open,
      when(total, (time) => `Total tracked: ${time}.`),
      reply.message,
    ),
    summary: dotted(open ? 'Timer stopped, task still open' : verb.replace(' the timer on', ''), total),
    undo: opposite && {
      label: opposite === 'resume' ? 'Resume' : 'Pause',
      // Runs the whole tool again, so the task and its tracker are looked up anew, in the scope
      // current at that time.
      run: async () => (await taskTimer({ task_id, action: opposite }, currentScope())).text,
    },
  };
};

const deleteTask: ToolExecutor = async ({ task_id }) => {
  const id = Number(task_id);
  await changing(taskService.deleteTask(id));
  return {
    text: `Deleted task ${id}. It's in the trash for 30 days and can be restored.`,
    summary: 'Moved to trash',
    undo: undo('Restore', 'Restored it with its chat and time.', async () => {
      // An entry in the trash has an id of its own, and restoring goes by that one. It is looked
      // up when the undo runs, since it comes into being with the deletion.
      const entry = (await taskService.getTrash()).tasks.find((one) => one.task_id === id);
      if (!entry) throw new Error("It's no longer in the trash.");
      await taskService.restoreTrashedTask(entry.id);
    }),
  };
};

const restoreTask: ToolExecutor = async ({ trash_id }) => {
  // Takes the id of the trash entry, not that of the task.
  const { data, message } = await changing(taskService.restoreTrashedTask(Number(trash_id)));
  // A missing count is taken as 0, a complete restore. Otherwise the server's message is added, or
  // a general sentence where it sent none.
  const isPartial = (data?.skipped_items ?? 0) > 0;
  return {
    text: said(
      `Restored ${when(data?.task_id, (id) => `task ${id}`) || 'the task'} with its ID, labels, assignees, time and chat.`,
      isPartial && (message || "A few pieces couldn't come back."),
    ),
    summary: 'Restored',
  };
};

/**
 * Both ids are converted once and shared with the undo, which adds the same person to the same
 * task.
 */
const removeTaskAssignee: ToolExecutor = async ({ task_id, employee_id }) => {
  const [task, employee] = [Number(task_id), Number(employee_id)];
  await changing(taskService.removeTaskMember(task, employee));
  return {
    text: `Removed employee ${employee} from task ${task}.`,
    summary: 'Assignee removed',
    undo: undo('Undo', 'Added them back.', () => taskService.addTaskMember(task, employee)),
  };
};

/**
 * These names are spread into one record with those of the other action tools, where a name used
 * twice would keep only the later tool.
 */
export const taskActionTools = {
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
} satisfies ToolExecutors;
