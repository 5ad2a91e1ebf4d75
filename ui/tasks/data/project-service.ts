import {
  activitiesIn,
  companyProjectsIn,
  createdProjectIn,
  optionsIn,
  projectIn,
  projectsIn,
  projectTasksIn,
} from './forms';
import type { Project, ProjectOptions } from './records';
import { request } from './request';

/** What is left out stays as it is; null takes a value away. */
export interface ProjectChanges {
  project_name?: string;
  key?: string | null;
  summary?: string | null;
  description?: string | null;
  icon?: string;
  icon_color?: string;
  status?: string;
  priority?: string | null;
  lead_id?: number | null;
  label_ids?: number[];
  /** Calendar days. */
  start_date?: string | null;
  end_date?: string | null;
}

const PROJECTS = '/employee/projects';

/** Sends a change and gives the project as it is then. */
async function changed(
  project: number,
  path: string,
  method: 'POST' | 'PUT' | 'DELETE',
  body?: object,
): Promise<Project> {
  const answer = await request<{ data?: object }>(`${PROJECTS}/${project}${path}`, { method, body });
  // What was done need not be answered with the project.
  return answer?.data ? projectIn(answer) : projectService.getProject(project);
}

/** The employee API's projects. What it answers is read in `forms.ts`. */
export const projectService = {
  /** Those of the company; for a new task only those that take one from the employee. `isQuiet` as for the board. */
  getProjects: ({
    forTaskCreate = false,
    scope,
    isQuiet,
  }: {
    forTaskCreate?: boolean;
    scope?: 'company';
    isQuiet?: boolean;
  } = {}) =>
    request('/employee/get-projects', {
      query: { for: forTaskCreate ? 'task_create' : undefined, scope },
      isQuiet,
      notice: 'Failed to load projects',
      read: companyProjectsIn,
    }),

  getMyProjects: () => request(`${PROJECTS}/mine`, { read: projectsIn }),

  getProjectOptions: (): Promise<ProjectOptions> => request(`${PROJECTS}/options`, { read: optionsIn }),

  createProject: (fields: ProjectChanges & { project_name: string; member_ids?: number[] }) =>
    request(`${PROJECTS}/create`, {
      method: 'POST',
      body: fields,
      refusal: 'Failed to create project',
      read: createdProjectIn,
    }),

  getProject: (project: number): Promise<Project> => request(`${PROJECTS}/${project}`, { read: projectIn }),

  updateProject: (project: number, changes: ProjectChanges) => changed(project, '', 'PUT', changes),

  addProjectMembers: (project: number, member_ids: number[]) =>
    changed(project, '/members', 'POST', { member_ids }),

  removeProjectMember: (project: number, employee: number) =>
    changed(project, `/members/${employee}`, 'DELETE'),

  archiveProject: (project: number, isArchived: boolean) =>
    changed(project, isArchived ? '/archive' : '/unarchive', 'POST'),

  getProjectActivity: (project: number, limit = 100) =>
    request(`${PROJECTS}/${project}/activity`, { query: { limit }, read: activitiesIn }),

  /** Empty filters stay out of the address. */
  getProjectTasks: (
    project: number,
    {
      assignee,
      search,
      ...pages
    }: { page?: number; per_page?: number; assignee?: string; search?: string; status?: string },
  ) =>
    request(`${PROJECTS}/${project}/tasks`, {
      query: { ...pages, assignee: assignee || undefined, search: search || undefined },
      read: projectTasksIn(project),
    }),
};
