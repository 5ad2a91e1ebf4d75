/** A new task while it is written: where it goes, what it lacks, and what is sent of it. */
import type { PersonOption } from '../../core/people';
import type { SentTask } from '../data/board/create-once';
import { defaultNewTaskProject } from '../data/last-project';
import type { ProjectSummary, TaskPriority } from '../data/records';
import type { TaskChanges } from '../data/service';
import type { TaskUiStatus } from '../data/status';
import { toApiLocalDateTime } from '../data/times';
import type { TaskDates } from '../pickers';

export interface TaskDraft {
  title: string;
  /** Markdown. */
  description: string;
  status: TaskUiStatus;
  priority: TaskPriority | undefined;
  assignees: readonly PersonOption[];
  /** Null for a personal task; undefined until it is chosen. */
  project: number | null | undefined;
  /** Ids. */
  labels: readonly number[];
  dates: TaskDates;
  sent?: SentTask;
}

const MOST_DESCRIPTION_CHARACTERS = 10_000;

export const takesTasks = ({ can_create_tasks }: ProjectSummary): boolean => can_create_tasks !== false;

/** Where a new task goes at first; undefined where the employee has to choose. */
export function firstProject(
  projects: readonly ProjectSummary[],
  wanted?: number | null,
): number | null | undefined {
  if (wanted === null) return null;
  const open = projects.filter(takesTasks);
  if (open.some(({ project_id }) => project_id === wanted)) return wanted;
  const last = defaultNewTaskProject(open);
  if (last !== undefined) return last;
  return open.length > 1 ? undefined : (open[0]?.project_id ?? null);
}

/** What keeps the task from being created, if anything does. */
export function draftProblem({ title, project, description }: TaskDraft): string | undefined {
  if (!title.trim()) return 'Give the task a title.';
  if (project === undefined) return 'Choose a project, or No project for a personal task.';
  if ([...description.replaceAll('\r\n', '\n')].length > MOST_DESCRIPTION_CHARACTERS)
    return `Description must be ${MOST_DESCRIPTION_CHARACTERS} characters or fewer.`;
  return undefined;
}

/** What is sent of it: nothing that was left open. The status goes beside it. */
export function draftFields(draft: TaskDraft, shiftZone?: string): TaskChanges & { title: string } {
  const { project, priority, assignees, labels, dates } = draft;
  const description = draft.description.trim();
  const start_time = toApiLocalDateTime(dates.start, shiftZone);
  const end_time = toApiLocalDateTime(dates.due, shiftZone);
  return {
    title: draft.title.trim(),
    ...(project && { project_id: project }),
    ...(description && { description }),
    ...(priority && { task_priority: priority }),
    ...(project && assignees.length > 0 && { member_ids: assignees.map(({ id }) => id) }),
    ...(labels.length > 0 && { label_ids: [...labels] }),
    ...(start_time && { start_time }),
    ...(end_time && { end_time }),
  };
}
