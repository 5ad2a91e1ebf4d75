/** The time that employees work on tasks: it runs while a task is in progress and its assignee at work. */
import type { Task, Timer } from '../../demo/tasks';
import type { Records } from '../../records';
import { type EmployeeContext, type Endpoints, invalid, Refusal } from '../../server/endpoints';
import { duration, minutesBetween } from '../../time';
import { taskNamed } from './rights';

/**
 * Takes the last entry for the current day, so the days of an employee must be kept in order of
 * time. Undefined for somebody without any.
 */
const lastDay = ({ workDays }: Records, employee: number) => workDays.get(employee)?.at(-1);

/**
 * Moves the running stretch into the minutes: 40 minutes and a start at 10:00, stopped at 10:25,
 * make 65. Stopping a stopped timer adds nothing, so callers need not look first, and an end that
 * lies before the start counts as 0.
 */
function stop(timer: Timer, at: Date): void {
  if (timer.since) timer.minutes += Math.max(0, minutesBetween(timer.since, at));
  timer.since = null;
}

/** Those of a task, as they stand: anyone who has checked out works on nothing. */
function timersOf(records: Records, { timers }: Task): Timer[] {
  for (const timer of timers) {
    // The timer ends at the check-out and not at the moment of reading, or the time since then
    // would count as work. The stored timer itself is changed, even when a task is merely read.
    const end = lastDay(records, timer.employee)?.checkOut;
    if (end) stop(timer, end);
  }
  return timers;
}

const worked = ({ minutes, since }: Timer, now: Date) => minutes + (since ? minutesBetween(since, now) : 0);

export function timerFields({ records, me, now }: EmployeeContext, task: Task) {
  const timers = timersOf(records, task);
  const own = timers.find(({ employee }) => employee === me.id);
  // The total sums the timers of everybody on the task, while the tracker is the sender's own.
  const total = timers.reduce((sum, timer) => sum + worked(timer, now), 0);
  return {
    tracker: own
      ? {
          tracker_id: own.id,
          is_running: own.since !== null,
          is_paused: own.since === null,
          total_worked_formatted: duration(worked(own, now)),
        }
      : null,
    total_work_time: total ? duration(total) : null,
  };
}

/** Starts the sender's timer, in place of one that runs for another task; says what came of it. */
export function startTimer({ records, me, now }: EmployeeContext, task: Task) {
  const day = lastDay(records, me.id);
  // Answers instead of throwing, so that a change of status goes through without a check-in; the
  // endpoint below turns the same answer into a 422.
  if (!day || day.checkOut)
    return { action: 'not_checked_in', message: 'Check in to have your time on this task counted.' };
  const own = timersOf(records, task).find(({ employee }) => employee === me.id);
  if (own?.since) return { action: 'already_running', message: 'The timer is already running.' };
  // Goes through the tasks of the whole company, this one included, so that an employee's time
  // does not count twice.
  for (const { timers } of records.tasks)
    for (const timer of timers) if (timer.employee === me.id) stop(timer, now);
  if (own) {
    own.since = now;
    return { action: 'resumed', message: `Your time goes on at ${duration(own.minutes)}.` };
  }
  task.timers.push({ id: ++records.lastId, employee: me.id, minutes: 0, since: now });
  return { action: 'started', message: 'Your time on this task is being counted.' };
}

/**
 * Without an employee the timers of everybody on the task stop.
 */
export function stopTimers({ records, now }: EmployeeContext, task: Task, employee?: number): void {
  for (const timer of timersOf(records, task))
    if (employee === undefined || timer.employee === employee) stop(timer, now);
}

export const timers: Endpoints<EmployeeContext> = {
  'POST /project-task-action': (context) => {
    const { me, body } = context;
    // The task is named in the body here, so its id is handed over as if the path had held it.
    const task = taskNamed({ ...context, params: { id: `${body.task_id}` } });
    if (!task.members.includes(me.id)) throw new Refusal(403, 'Only assignees can track time.');
    const own = task.timers.find(({ employee }) => employee === me.id);
    let message = 'The timer stands still.';
    if (body.action === 'start' || body.action === 'resume') {
      const timer = startTimer(context, task);
      if (timer.action === 'not_checked_in') throw new Refusal(422, timer.message);
      message = timer.message;
    } else if (body.action === 'break' || body.action === 'completed') {
      // Compared as numbers, so a tracker_id sent as text, such as "17", matches too.
      if (!own || own.id !== Number(body.tracker_id)) throw new Refusal(404, 'There is no such timer.');
      stopTimers(context, task, me.id);
    } else throw invalid({ action: ['The selected action is invalid.'] });
    return { status: true, message, data: timerFields(context, task).tracker };
  },
};
