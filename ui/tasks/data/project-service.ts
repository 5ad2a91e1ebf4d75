import {
  listOf,
  normalizeProject,
  type Project,
  type ProjectOptions,
  type ProjectSummary,
  type ProjectTaskPage,
  type TaskActivityEntry,
} from './records';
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

interface Answer<Data> {
  data?: Data;
}

/** Some lists name a project by `id` and `name`. */
type ListedProject = Partial<ProjectSummary> & { id?: number; name?: string };

const PROJECTS = '/employee/projects';

const summaryOf = ({ id, name, ...project }: ListedProject): ProjectSummary => ({
  ...project,
  project_id: Number(project.project_id ?? id),
  project_name: project.project_name ?? name,
});

const summariesOf = (list: ListedProject[] | undefined): ProjectSummary[] =>
  listOf(list)
    .map(summaryOf)
    .filter(({ project_id, project_name }) => Number.isFinite(project_id) && project_name);

/** Sends a change and gives the project as it is then. */
async function changed(
  project: number,
  path: string,
  method: 'POST' | 'PUT' | 'DELETE',
  body?: object,
): Promise<Project> {
  const { data } = await request<Answer<Project>>(`${PROJECTS}/${project}${path}`, { method, body });
  return normalizeProject({ ...data, project_id: project });
}

/** The employee API's projects. */
export const projectService = {
  /** Those of the company; for a new task only those that take one from the employee. */
  async getProjects({ forTaskCreate = false, scope }: { forTaskCreate?: boolean; scope?: 'company' } = {}) {
    type Listed = Answer<ListedProject[]> & { meta?: { can_create_projects?: boolean } };
    const { data, meta } = await request<Listed>('/employee/get-projects', {
      query: { for: forTaskCreate ? 'task_create' : undefined, scope },
      notice: 'Failed to load projects',
    });
    return { projects: summariesOf(data), canCreateProjects: meta?.can_create_projects !== false };
  },

  async getMyProjects(): Promise<ProjectSummary[]> {
    return summariesOf((await request<Answer<ListedProject[]>>(`${PROJECTS}/mine`)).data);
  },

  async getProjectOptions(): Promise<ProjectOptions> {
    return (await request<Answer<ProjectOptions>>(`${PROJECTS}/options`)).data ?? {};
  },

  async createProject(fields: ProjectChanges & { project_name: string; member_ids?: number[] }) {
    const { data } = await request<Answer<ListedProject>>(`${PROJECTS}/create`, {
      method: 'POST',
      body: fields,
      refusal: 'Failed to create project',
    });
    return summaryOf(data ?? {});
  },

  async getProject(project: number): Promise<Project> {
    const { data } = await request<Answer<Project>>(`${PROJECTS}/${project}`);
    return normalizeProject({ ...data, project_id: project });
  },

  updateProject: (project: number, changes: ProjectChanges) => changed(project, '', 'PUT', changes),

  addProjectMembers: (project: number, member_ids: number[]) =>
    changed(project, '/members', 'POST', { member_ids }),

  removeProjectMember: (project: number, employee: number) =>
    changed(project, `/members/${employee}`, 'DELETE'),

  archiveProject: (project: number, isArchived: boolean) =>
    changed(project, isArchived ? '/archive' : '/unarchive', 'POST'),

  async getProjectActivity(project: number, limit = 100): Promise<TaskActivityEntry[]> {
    type Activity = Answer<{ activities?: TaskActivityEntry[] }>;
    const { data } = await request<Activity>(`${PROJECTS}/${project}/activity`, { query: { limit } });
    return listOf(data?.activities);
  },

  /** Empty filters stay out of the address. */
  async getProjectTasks(
    project: number,
    { assignee, search, ...pages }: { page?: number; per_page?: number; assignee?: string; search?: string },
  ): Promise<ProjectTaskPage> {
    const query = { ...pages, assignee: assignee || undefined, search: search || undefined };
    return (await request<Answer<ProjectTaskPage>>(`${PROJECTS}/${project}/tasks`, { query })).data ?? {};
  },
};
