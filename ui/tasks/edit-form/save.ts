/*
 * Turns a stored task into the values that a form edits, and saves an edited form by a separate
 * action for each kind of change. saveTaskForm needs two sets of values: those formOf gave when
 * the form began, and those it holds now. It compares them field by field and does not check them
 * itself: faultsOf is a separate call that has to come first.
 */
import type { PersonOption } from '../../core/people';
import type { ProjectSummary, Task } from '../data/records';
import { toZonedInputValue } from '../data/times';
import { assign, moveToProject, renameTask, setDates, setPriority } from '../detail/actions';
import { taskDescriptions } from '../detail/unsaved-texts';
import { type DayAndTime, dayAndTimeIn, endText, startText } from '../pickers/day-and-time';

/** A task as it stands in its form. */
export interface TaskForm {
  title: string;
  /** Markdown. */
  description: string;
  /** Null for a personal task. */
  project: number | null;
  /** The empty text for none. */
  priority: string;
  start: DayAndTime;
  due: DayAndTime;
  members: readonly PersonOption[];
}

const dayAndTimeOf = (stored: string | undefined, shiftZone?: string): DayAndTime =>
  dayAndTimeIn(toZonedInputValue(stored, shiftZone));

/**
 * A task without assigned_members gives an empty list, so saveTaskForm can loop over it without a
 * check.
 */
export const membersOf = ({ assigned_members = [] }: Task): PersonOption[] =>
  assigned_members.map(({ employee_id, name = '', profile_image = '' }) => ({
    id: employee_id,
    name,
    image: profile_image,
  }));

/**
 * The dates are read in shiftZone. saveTaskForm has to be given the same zone, or the dates that
 * it writes mean other moments.
 */
export const formOf = (task: Task, shiftZone?: string): TaskForm => ({
  title: task.title ?? '',
  description: task.description ?? '',
  project: task.project_id ?? null,
  priority: task.task_priority ?? '',
  start: dayAndTimeOf(task.start_time, shiftZone),
  due: dayAndTimeOf(task.end_time, shiftZone),
  members: membersOf(task),
});

/**
 * Compares ids alone: a person whose name or picture has changed still counts as the same member.
 */
const lacks = (people: readonly PersonOption[], { id }: PersonOption): boolean =>
  !people.some((person) => person.id === id);

/**
 * Saves what is different in the form, each thing as on the task's own page. `before` is what the form began with: what
 * colleagues have changed since then stays.
 */
export function saveTaskForm(
  task: Task,
  before: TaskForm,
  form: TaskForm,
  projects: readonly ProjectSummary[],
  shiftZone?: string,
): void {
  if (form.title !== before.title) renameTask(task, form.title, before.title);
  if (form.description !== before.description)
    taskDescriptions.write(task.id, form.description, before.description);
  if (form.priority !== before.priority) setPriority(task, form.priority);
  // Compared as text, since a picker may give a new object for the same day and time.
  const isStartSame = startText(form.start) === startText(before.start);
  const isDueSame = endText(form.due) === endText(before.due);
  // An unchanged side is read from the task as it is now, not from before. Say a colleague moved
  // the start from 9:00 to 10:00 while the form was open and only the due time was edited: 10:00
  // is passed on.
  setDates(
    task,
    {
      start: isStartSame ? toZonedInputValue(task.start_time, shiftZone) : startText(form.start),
      due: isDueSame ? toZonedInputValue(task.end_time, shiftZone) : endText(form.due),
    },
    shiftZone,
  );
  // Only differences are sent: from members 1 and 2 to members 2 and 3, person 1 is taken off and
  // person 3 added. Somebody whom a colleague assigned meanwhile is in neither list and stays.
  // Nothing here is awaited.
  for (const person of before.members) if (lacks(form.members, person)) void assign(task, person, false);
  for (const person of form.members) if (lacks(before.members, person)) void assign(task, person, true);
  if (form.project !== before.project) void moveToProject(task, form.project, projects);
}

/** What is wrong with a form, by its fields. */
export function faultsOf({ title, start, due }: TaskForm): { title?: string; due?: string } {
  // Spreading counts code points, so an emoji such as 🎉 is one character, not two. A title of
  // blanks alone counts as 0.
  const length = [...title.trim()].length;
  // Spreading false adds no key, so a form without faults gives an empty object.
  return {
    ...(length === 0 && { title: 'Task title is required' }),
    ...(length > 255 && { title: 'Title must be less than 255 characters' }),
    ...(start.day && due.day && due.day < start.day && { due: 'End time must be after start time' }),
  };
}
