/** Reads what a request says about a project. */
import { isStatus, type Project } from '../../demo/tasks';
import { type Body, type EmployeeContext, found, invalid } from '../../server/endpoints';
import { colleaguesOf } from '../people';
import { labelsOf } from '../tasks/fields';

const PRIORITIES = ['high', 'moderate', 'low'] as const;

/**
 * Missing, null and blank values all become null, so the readers below have a single case for
 * “nothing given”. Other values are turned into text and trimmed.
 */
const textOf = (value: unknown): string | null => `${value ?? ''}`.trim() || null;

function limited(field: string, value: unknown, most: number): string | null {
  const text = textOf(value);
  // Spreading counts code points, so an emoji stored as two UTF-16 units counts as one character.
  // A text of exactly the limit is accepted.
  if (text && [...text].length > most)
    throw invalid({
      [field]: [`The ${field.replace('_', ' ')} may not be greater than ${most} characters.`],
    });
  return text;
}

function keyOf({ records, me }: EmployeeContext, value: unknown, before?: Project): string | null {
  // Put in upper case before the checks, so “gf” is compared as “GF” and collides with an existing
  // GF.
  const key = textOf(value)?.toUpperCase() ?? null;
  if (!key) return null;
  if (!/^[A-Z][A-Z0-9]{1,9}$/.test(key))
    throw invalid({ key: ['The key must be 2 to 10 letters or numbers, starting with a letter.'] });
  if (
    records.projects.some(
      (other) => other !== before && other.workspace === me.workspace && other.key === key,
    )
  )
    throw invalid({ key: ['The key has already been taken.'] });
  return key;
}

function dayOf(field: string, value: unknown): string | null {
  const day = textOf(value);
  // The pattern settles the form and Date.parse the range: 2026-13-01 has the right form but gives
  // NaN and is refused.
  if (day && (!/^\d{4}-\d\d-\d\d$/.test(day) || Number.isNaN(Date.parse(day))))
    throw invalid({ [field]: [`The ${field.replace('_', ' ')} is not a valid date.`] });
  return day;
}

function nameOf(value: unknown): string {
  const name = limited('project_name', value, 120);
  if (!name) throw invalid({ project_name: ['The project name field is required.'] });
  return name;
}

function statusOf(value: unknown): Project['status'] {
  if (!isStatus(value)) throw invalid({ status: ['The selected status is invalid.'] });
  return value;
}

export const colleagueNamed = ({ records, me }: EmployeeContext, id: unknown): number =>
  found(colleaguesOf(records, me), id).id;

/** Those fields that stand in the body; refuses before anything is changed. */
export function fieldsOf(context: EmployeeContext, body: Body, before?: Project): Partial<Project> {
  const fields: Partial<Project> = {};
  // A new project needs a name, so the field is read even if it is absent; for an existing project
  // an absent name means no change.
  if ('project_name' in body || !before) fields.name = nameOf(body.project_name);
  if ('key' in body) fields.key = keyOf(context, body.key, before);
  if ('summary' in body) fields.summary = limited('summary', body.summary, 255);
  if ('description' in body) fields.description = limited('description', body.description, 15_000);
  if ('status' in body) fields.status = statusOf(body.status);
  // An unknown priority is not refused but stored as null, unlike an unknown status.
  if ('priority' in body) fields.priority = PRIORITIES.find((known) => known === body.priority) ?? null;
  // Null, 0 or an empty text takes the lead away; any other value must name a colleague.
  if ('lead_id' in body) fields.lead = body.lead_id ? colleagueNamed(context, body.lead_id) : null;
  if ('label_ids' in body) fields.labels = labelsOf(context, body.label_ids);
  if ('start_date' in body) fields.start = dayOf('start_date', body.start_date);
  if ('end_date' in body) fields.end = dayOf('end_date', body.end_date);
  // The stored dates are overlaid with the new ones, so moving just one end is still checked
  // against the other, and a date cleared to null drops out of the check. Days written as
  // YYYY-MM-DD sort correctly as text.
  const { start, end } = { ...before, ...fields };
  if (start && end && start > end)
    throw invalid({ end_date: ['The end date must be a date after the start date.'] });
  return fields;
}
