/** A new project while it is written: what it lacks, and what is sent of it. */
import type { PersonOption } from '../../core/people';
import type { SentProject } from '../data/new-project';
import type { ProjectChanges } from '../data/project-service';
import type { Project, ProjectOptions, TaskPriority } from '../data/records';
import { type TaskUiStatus, uiStatusToStatusKey } from '../data/status';
import type { TaskDates } from '../pickers';
import { DEFAULT_COLOUR, DEFAULT_ICON, isProjectKey, suggestProjectKey } from './record';

export interface ProjectDraft {
  name: string;
  summary: string;
  /** Markdown. */
  description: string;
  icon: Project['icon'];
  /** Follows the name until it is written. */
  key: string | undefined;
  status: TaskUiStatus;
  priority: TaskPriority | undefined;
  lead: PersonOption | undefined;
  members: readonly PersonOption[];
  /** Ids. */
  labels: readonly number[];
  /** Only their days count. */
  dates: TaskDates;
  sent?: SentProject;
}

export const EMPTY_PROJECT: ProjectDraft = {
  name: '',
  summary: '',
  description: '',
  icon: undefined,
  key: undefined,
  status: 'inProgress',
  priority: undefined,
  lead: undefined,
  members: [],
  labels: [],
  dates: { start: '', due: '' },
};

export const keyOfDraft = ({ key, name }: ProjectDraft): string => key ?? suggestProjectKey(name);

/** "2026-03-12" of "2026-03-12T00:00"; nothing where no date is set. */
export const dayOf = (date: string): string => date.slice(0, 10);

/** What keeps the project from being created, if anything does. */
export function projectProblem(draft: ProjectDraft): string | undefined {
  const { start, due } = draft.dates;
  if (!draft.name.trim()) return 'Give the project a name.';
  if (!isProjectKey(keyOfDraft(draft)))
    return 'The key must be 2–10 letters or numbers and start with a letter.';
  if (start && due && dayOf(due) < dayOf(start)) return "The target date can't be before the start date.";
  return undefined;
}

/** Anyone who leads a project with members is one of them; without members it stays open to everybody. */
export const withLead = (draft: ProjectDraft, lead: PersonOption | undefined): ProjectDraft => {
  const { members } = draft;
  const isMissing = lead && members.length > 0 && !members.some(({ id }) => id === lead.id);
  return { ...draft, lead, members: isMissing ? [...members, lead] : members };
};

/** What is sent of it: nothing that was left open. */
export function projectFields(draft: ProjectDraft, options: ProjectOptions = {}) {
  const { icon, priority, lead, members, labels, dates } = draft;
  const key = keyOfDraft(draft);
  const summary = draft.summary.trim();
  const description = draft.description.trim();
  return {
    project_name: draft.name.trim(),
    status: uiStatusToStatusKey[draft.status],
    icon: icon?.name ?? options.default_icon ?? DEFAULT_ICON,
    icon_color: icon?.color ?? DEFAULT_COLOUR,
    ...(key && { key }),
    ...(summary && { summary }),
    ...(description && { description }),
    ...(priority && { priority }),
    ...(lead && { lead_id: lead.id }),
    ...(members.length > 0 && { member_ids: members.map(({ id }) => id) }),
    ...(labels.length > 0 && { label_ids: [...labels] }),
    ...(dates.start && { start_date: dayOf(dates.start) }),
    ...(dates.due && { end_date: dayOf(dates.due) }),
  } satisfies ProjectChanges & { member_ids?: number[] };
}
