/** What the employee does on the page of a task. The history tells it once the server has agreed. */
import type { PersonOption } from '../../core/people';
import { getSessionEmployee } from '../../core/session';
import { formatZonedWallTime } from '../../core/time';
import { toast } from '../../core/toast';
import type { ActivityPart } from '../activity/log';
import { recordTaskActivity } from '../activity/record';
import { moveTaskStatus, saveTaskFields } from '../data/board/changes';
import { changeTaskLabels } from '../data/board/label-changes';
import { changeTaskMember, invalidateMembers } from '../data/board/members';
import { labelsNamed } from '../data/labels';
import type { Task, TaskLabel } from '../data/records';
import type { TaskChanges } from '../data/service';
import type { TaskUiStatus } from '../data/status';
import { toApiLocalDateTime, toZonedInputValue } from '../data/times';
import type { ProjectOption, TaskDates } from '../pickers';
import { taskTitles } from './unsaved-texts';

/**
 * Counted in code points, not in UTF-16 units.
 */
const MOST_IN_TITLE = 255;

/**
 * `changes` goes to the server, `shown` is the same change in the form of a Task: a cleared date
 * is null in the one and undefined in the other. The history gets `parts` only after a successful
 * save, so a refusal leaves no line there.
 */
async function save(
  { id }: Task,
  changes: TaskChanges,
  shown: Partial<Task>,
  parts: ActivityPart[],
): Promise<boolean> {
  const isSaved = await saveTaskFields(id, changes, shown);
  if (isSaved) recordTaskActivity(id, parts);
  return isSaved;
}

/** `before` is the title that the employee saw. */
export function renameTask(task: Task, typed: string, before = task.title ?? ''): void {
  // Spreading splits the text by code points, so the cut can't halve a surrogate pair, as slicing
  // the string itself could.
  const title = [...typed.trim()].slice(0, MOST_IN_TITLE).join('');
  // A blank title is dropped without a message and the task keeps its old one. Nothing is awaited
  // or recorded here, since `taskTitles` takes over the saving.
  if (title) taskTitles.write(task.id, title, before);
}

export async function setStatus(task: Task, status: TaskUiStatus): Promise<void> {
  if (await moveTaskStatus(task, status))
    recordTaskActivity(task.id, [{ text: 'changed status to ' }, { status }]);
}

export function setPriority(task: Task, priority: string | null): void {
  // Null is ignored, so a priority can be changed here but not taken away.
  if (!priority || priority === task.task_priority) return;
  const fields = { task_priority: priority };
  void save(task, fields, fields, [{ text: 'set priority to ' }, { priority }]);
}

/** Null makes the task personal. */
export async function moveToProject(
  task: Task,
  project_id: number | null,
  projects: readonly ProjectOption[],
): Promise<void> {
  // A personal task may have no `project_id` at all. Without `?? null`, undefined would differ
  // from null and making it personal again would send a request.
  if (project_id === (task.project_id ?? null)) return;
  // Finds nothing for null or for a project missing from the list. The move is sent all the same,
  // with 'another project' in the history.
  const project = projects.find((one) => one.project_id === project_id);
  // The project's fields are all named, undefined where unknown, so that the name, key or icon of
  // the old project doesn't stay beside the new id.
  const shown: Partial<Task> = {
    project_id: project_id ?? undefined,
    project_name: project?.project_name,
    project_key: project?.project_key,
    project: project?.icon && { icon: project.icon },
    is_personal: !project_id,
    // It gets another one there.
    ...(!project_id && { identifier: undefined }),
  };
  const name = project?.project_name;
  const parts = project_id
    ? [{ text: 'moved it to ' }, { strong: name ?? 'another project' }]
    : [{ text: 'made it a personal task' }];
  // After a refusal there is no toast and the members stay as they are known.
  if (!(await save(task, { project_id }, shown, parts))) return;
  if (project_id) toast.success(`Moved to ${name ?? 'project'}`, 'It has a new ID in that project.');
  else toast.success('Now a personal task', 'Only you can see it now.');
  invalidateMembers(task.id);
}

const DAY = { month: 'short', day: 'numeric' } as const;

/** Sends those dates alone that are others than before; an empty one is taken away. */
export function setDates(task: Task, { start, due }: TaskDates, shiftZone: string | undefined): void {
  // A key is here only if that date has changed, and null under it means cleared. That is why the
  // code below asks with `in` and not for the value.
  const fields: Partial<Record<'start_time' | 'end_time', string | null>> = {};
  const actions: ActivityPart[][] = [];
  for (const [field, name, picked] of [
    ['start_time', 'start date', start],
    ['end_time', 'due date', due],
  ] as const) {
    // Compares in the form of the input field, with the stored time brought into the same zone:
    // '2026-03-12 09:00:00' in UTC matches a picked '2026-03-12T09:00' and is skipped.
    if (picked === toZonedInputValue(task[field], shiftZone)) continue;
    // An empty pick has to become null, because undefined would drop out of a JSON body and clear
    // nothing.
    const value = toApiLocalDateTime(picked, shiftZone) ?? null;
    fields[field] = value;
    actions.push(
      value
        ? [{ text: `set ${name} to ` }, { strong: formatZonedWallTime(value, shiftZone, DAY) }]
        : [{ text: `cleared the ${name}` }],
    );
  }
  if (actions.length === 0) return;
  const shown: Partial<Task> = {
    ...('start_time' in fields && { start_time: fields.start_time ?? undefined }),
    // Whether it is late, only the server knows for certain.
    ...('end_time' in fields && {
      end_time: fields.end_time ?? undefined,
      is_overdue: false,
      isExpired: false,
    }),
  };
  void save(task, fields, shown, joined(actions));
}

/**
 * Puts ' and ' before each action but the first, whose place 0 is falsy: 'cleared the start date
 * and cleared the due date'.
 */
const joined = (actions: readonly ActivityPart[][]): ActivityPart[] =>
  actions.flatMap((action, place) => (place ? [{ text: ' and ' }, ...action] : action));

export async function assign(task: Task, person: PersonOption, isAssigned: boolean): Promise<void> {
  // Waits for the server's answer, so that a refused change of members isn't told in the history.
  if (!(await changeTaskMember(task, person, isAssigned))) return;
  // Without a session employee this compares with undefined, and the line names the person
  // instead.
  const isSelf = person.id === getSessionEmployee()?.id;
  const ownAction = isAssigned ? 'self-assigned the task' : 'unassigned themselves';
  recordTaskActivity(
    task.id,
    isSelf
      ? [{ text: ownAction }]
      : [{ text: isAssigned ? 'assigned ' : 'unassigned ' }, { strong: person.name }],
  );
}

function labelChange(action: string, labels: readonly TaskLabel[]): ActivityPart[] {
  // A comma goes before each label but the first, so two of them read 'added labels Map, Field'.
  const listed = labels.flatMap((label, place) => (place ? [{ text: ', ' }, { label }] : [{ label }]));
  return [{ text: `${action} ${labels.length > 1 ? 'labels' : 'label'} ` }, ...listed];
}

/** `chosen` are the ids of all its labels from now on. */
export function labelTask(task: Task, chosen: readonly number[]): void {
  // The task's own labels are added to those looked up, so that a chosen label that the first
  // lookup misses can still be found on the task.
  const labels = labelsNamed(chosen, [...labelsNamed(chosen), ...(task.labels ?? [])]);
  // Compares by id what was there before with what is there after. From [1] to [2] this gives
  // 'added label Map and removed label Bug', also where several calls led there.
  changeTaskLabels(task, labels, (before, after) => {
    const added = after.filter(({ id }) => !before.some((label) => label.id === id));
    const removed = before.filter(({ id }) => !after.some((label) => label.id === id));
    const actions = [
      added.length > 0 && labelChange('added', added),
      removed.length > 0 && labelChange('removed', removed),
    ].filter((action) => action !== false);
    recordTaskActivity(task.id, joined(actions));
  });
}
