/** Reads what a request says about a task. */
import type { Task } from '../../demo/tasks';
import { type Body, type EmployeeContext, invalid } from '../../server/endpoints';
import { instantOf } from '../../time';

/**
 * Title and description are limited in characters, labels in number.
 */
const MOST = { title: 255, description: 15_000, labels: 10 };
const PRIORITIES = ['high', 'moderate', 'low'] as const;

type Fields = Pick<Task, 'title' | 'description' | 'priority' | 'start' | 'due' | 'labels'>;

/**
 * Turns a missing value into an empty text. Spreading counts code points, so an emoji made of two
 * UTF-16 units counts once. A title of 255 characters passes, one of 256 is refused.
 */
const within = (field: 'title' | 'description', value: unknown): string => {
  const text = `${value ?? ''}`;
  if ([...text].length > MOST[field])
    throw invalid({ [field]: [`The ${field} may not be greater than ${MOST[field]} characters.`] });
  return text;
};

/**
 * An empty value such as null or '' takes the priority away; any other value outside the list is
 * refused.
 */
function priorityOf(value: unknown): Task['priority'] {
  const priority = PRIORITIES.find((known) => known === value);
  if (!priority && value) throw invalid({ task_priority: ['The selected task priority is invalid.'] });
  return priority ?? null;
}

/** Times come as clocks at the sender's shift show them. */
function timeOf({ me }: EmployeeContext, field: string, value: unknown): Date | null {
  // An empty value clears the time and is not an error.
  if (value === null || value === undefined || value === '') return null;
  // Seconds are optional: `2030-03-04 09:30` is read as 09:30:00. Text of another shape leaves
  // `date` undefined and is refused below.
  const [, date, time, seconds = ':00'] = /^(\d{4}-\d\d-\d\d)[ T](\d\d:\d\d)(:\d\d)?$/.exec(`${value}`) ?? [];
  const at = date ? instantOf(date, `${time}${seconds}`, me.shift.time_zone) : null;
  // The NaN check catches text that has the right shape but gives no valid instant.
  if (!at || Number.isNaN(at.getTime()))
    throw invalid({ [field]: [`The ${field.replace('_', ' ')} is not a valid date.`] });
  return at;
}

/**
 * Numbers the ids and drops repeats before counting, so [3, '3', 5] becomes [3, 5]. Every id must
 * be a label of the employee's own workspace. Anything but an array means no labels.
 */
export function labelsOf({ records, me }: EmployeeContext, value: unknown): number[] {
  const ids = Array.isArray(value) ? [...new Set(value.map(Number))] : [];
  const isKnown = (id: number) =>
    records.labels.some((label) => label.id === id && label.workspace === me.workspace);
  if (!ids.every(isKnown)) throw invalid({ label_ids: ['The selected labels are invalid.'] });
  if (ids.length > MOST.labels) throw invalid({ label_ids: [`A task has at most ${MOST.labels} labels.`] });
  return ids;
}

/** Those fields that stand in the body; refuses before anything is changed. */
export function fieldsOf(context: EmployeeContext, body: Body, before?: Task): Partial<Fields> {
  const fields: Partial<Fields> = {};
  // A new task, for which `before` is missing, must have a title; a change needs one just when it
  // sends the field. The length is checked before trimming, so outer spaces count towards the
  // limit.
  if ('title' in body || !before) {
    fields.title = within('title', body.title).trim();
    if (!fields.title) throw invalid({ title: ['The title field is required.'] });
  }
  if ('description' in body) fields.description = within('description', body.description);
  if ('task_priority' in body) fields.priority = priorityOf(body.task_priority);
  if ('start_time' in body) fields.start = timeOf(context, 'start_time', body.start_time);
  if ('end_time' in body) fields.due = timeOf(context, 'end_time', body.end_time);
  if ('label_ids' in body) fields.labels = labelsOf(context, body.label_ids);
  // New values are laid over the stored ones, so sending just an end time still compares it with
  // the start the task already has. Equal times pass, and a missing one skips the check.
  const { start = null, due = null } = { ...before, ...fields };
  if (start && due && start > due)
    throw invalid({ end_time: ['The end time must be a date after the start time.'] });
  return fields;
}
