import { local } from '../../core/storage/local';
import type { ProjectSummary } from './records';

const KEY = 'rivive.tasks.lastProject';
const PERSONAL = 'personal';

/** Remembers where the last task was created; null for a personal one. */
export const keepLastProject = (project: number | null): boolean => local.set(KEY, `${project ?? PERSONAL}`);

/** Where a new task goes: a project, null for none, or undefined where the last project takes no more tasks. */
export function defaultNewTaskProject(
  projects: readonly Pick<ProjectSummary, 'project_id' | 'can_create_tasks'>[],
): number | null | undefined {
  const last = local.get(KEY);
  if (last === PERSONAL) return null;
  return projects.find(
    ({ project_id, can_create_tasks }) => String(project_id) === last && can_create_tasks !== false,
  )?.project_id;
}
