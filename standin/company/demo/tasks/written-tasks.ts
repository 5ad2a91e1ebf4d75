/** Makes the tasks of the tables. */
import { instantOf, minutesAfter, wallClock } from '../../time';
import { LONDON, NASHIK } from '../workspaces';
import { descriptions, histories } from './details';
import { labels } from './labels';
import { projects } from './projects';
import { deletedRows, rows } from './rows';
import { isStatus, newTask, type Task, type TrashEntry } from './task';

/**
 * In minutes, the unit that `minutesAfter` takes.
 */
const DAY = 24 * 60;
/**
 * Tasks are numbered by their place in the table, so a row put in the middle shifts the ids of all
 * that follow. The chat id is 5000 plus the task id: task 901 has chat 5901.
 */
const FIRST = { task: 901, deleted: 801, chat: 5000 };

/**
 * Reads one row into a task. Cells missing at the end count as blank, and anything after a sixth
 * `|` is dropped, so a title cannot contain that sign.
 */
function taskOf(row: string, id: number, now: Date): Task {
  const [name = '', state = '', days = '', people = '', tags = '', title = ''] = row
    .split('|')
    .map((cell) => cell.trim());
  const [status, priority] = state.split(' ');
  // `3   0` gives 3 and 0, a lone `37` leaves `toDue` undefined. The two must stay apart, because
  // 0 means due today.
  const [sinceCreated, toDue] = days.split(/ +/).map(Number);
  // Splits at single spaces; a double one would add employee 0.
  const members = people.split(' ').map(Number);
  const [key, number] = name.split('-');
  // A row without an identifier finds no project and becomes a personal task, with no number and
  // no chat.
  const project = projects(now).find((candidate) => candidate.key === key);
  // The first member decides the zone: ids above 200 work by the clock of Nashik.
  const zone = (members[0] ?? 0) > 200 ? NASHIK.time_zone : LONDON.time_zone;
  // Only the date is kept here; the task is due at 18:00 of that day in the same zone. For RB-241,
  // -1 means yesterday at six in the evening.
  const dueDay = toDue === undefined ? null : wallClock(minutesAfter(now, toDue * DAY), zone).date;
  const created = minutesAfter(now, -(sinceCreated ?? 0) * DAY);
  const task = newTask({
    id,
    project: project?.id ?? null,
    number: project ? Number(number) : null,
    identifier: project ? name : null,
    title,
    description: descriptions[name] ?? '',
    status: isStatus(status) ? status : 'todo',
    priority: priority === 'high' || priority === 'moderate' || priority === 'low' ? priority : null,
    due: dueDay ? instantOf(dueDay, '18:00:00', zone) : null,
    created,
    creator: members[0] ?? 0,
    members,
    labels: labels()
      .filter((label) => tags.split(', ').includes(label.name))
      .map((label) => label.id),
    chat: project ? FIRST.chat + id : null,
  });
  // A written history replaces the single line that `newTask` made, and its first line keeps the
  // creation time of the row.
  const history = histories[name];
  if (!history) return task;
  task.history = history.map(([by, hours, message], index) => ({
    id: index + 1,
    action: index ? 'updated' : 'created',
    by,
    messages: [message],
    at: index ? minutesAfter(now, -hours * 60) : created,
  }));
  // The first member was only assumed to be the creator. For GF-118 the history corrects 106 to
  // 105, so that task and history agree.
  task.creator = history[0]?.[0] ?? task.creator;
  return task;
}

/**
 * `trim` removes the line breaks at both ends of the table, which would otherwise be read as tasks
 * of their own.
 */
const made = (table: string, first: number, now: Date) =>
  table
    .trim()
    .split('\n')
    .map((row, index) => taskOf(row, first + index, now));

/**
 * Makes the whole table anew on each call, so changes to one result do not reach the next. Only
 * GF-118 gets a timer: 200 minutes worked and not running, as `since` is null.
 */
export function tasks(now: Date): Task[] {
  const all = made(rows, FIRST.task, now);
  const silent = all.find(({ identifier }) => identifier === 'GF-118');
  silent?.timers.push({ id: 5901, employee: 101, minutes: 200, since: null });
  return all;
}

export const trash = (now: Date): TrashEntry[] =>
  made(deletedRows, FIRST.deleted, now).map((task, index) => ({
    id: 851 + index,
    task,
    at: minutesAfter(now, -(2 + 11 * index) * DAY),
    by: task.creator,
  }));
