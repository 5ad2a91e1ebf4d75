/*
 * Asks for the lists of projects and derives from them what the employee may see, create and
 * choose.
 */
import { type QueryOptions, useAnswer } from '../../core/queries';
import { projectService } from '../data/project-service';
import type { Project } from '../data/records';

/** The lists of projects; whoever changes a project calls `outdate('projects')`. */
const companyProjects = { queryKey: ['projects', 'company'], queryFn: () => projectService.getProjects() };
const myProjects = { queryKey: ['projects', 'mine'], queryFn: () => projectService.getMyProjects() };
const projectsForTasks = {
  queryKey: ['projects', 'for tasks'],
  queryFn: async () => (await projectService.getProjects({ forTaskCreate: true })).projects,
};

/**
 * A list that has not come yet reads as an empty one, and the right to create as missing.
 */
export function useProjectLists() {
  const company = useAnswer(companyProjects).value;
  const mine = useAnswer(myProjects).value ?? [];
  // Until this answer is there, all projects of the company are offered. In it only an explicit
  // false excludes a project; a missing can_create_tasks counts as allowed.
  const forTasks = useAnswer(projectsForTasks).value;
  const all = company?.projects ?? [];
  return {
    all,
    mine,
    canCreate: company?.canCreateProjects ?? false,
    /** Those that take a new task from the employee. */
    forTasks: forTasks?.filter(({ can_create_tasks }) => can_create_tasks !== false) ?? all,
  };
}

export const projectRecord = (project: number): QueryOptions<Project> => ({
  queryKey: ['projects', project],
  queryFn: () => projectService.getProject(project),
});
