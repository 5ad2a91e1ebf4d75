/** The people, projects and tasks that names are looked up in. */

import { fetchAnswer, queryClient } from '../../core/data/queries';
import { type CompanyEmployee, getCompanyEmployees } from '../../core/people';
import { type ProjectSummary, projectService, type Task } from '../../tasks';
import { loadBoard, tasksOn } from './board';
import { firstText } from './values';

export interface AssistantEntities {
  employees: { id: number; name: string; email?: string; role?: string }[];
  projects: { id: number; name: string }[];
  tasks: {
    id: number;
    title: string;
    status?: string;
    projectId?: number;
    projectName?: string;
    assigneeIds: number[];
    assigneeNames: string[];
  }[];
  /** Else a list did not come, and is asked for again when it is next needed. */
  isComplete: boolean;
}

const KEY = ['assistant', 'entities'];
const GOOD_MS = 6 * 3_600_000;

/** What somebody does in the company; the server says it in several fields. */
export function jobOf(person: CompanyEmployee): string | undefined {
  const { designation, role } = person as { designation?: unknown; role?: unknown };
  return firstText(designation, person.job_title, role) || undefined;
}

const readEmployee = (person: CompanyEmployee) => ({
  id: person.id,
  name: person.name,
  email: person.email || undefined,
  role: jobOf(person),
});

const readProject = ({ project_id: id, project_name: name = '' }: ProjectSummary) => ({ id, name });

const readTask = ({ id, title = '', status_key, project_id, project_name, assigned_members = [] }: Task) => ({
  id,
  title,
  status: status_key,
  projectId: project_id,
  projectName: project_name,
  assigneeIds: assigned_members.map(({ employee_id }) => employee_id),
  assigneeNames: assigned_members.flatMap(({ name }) => name ?? []),
});

async function load(): Promise<AssistantEntities> {
  const before = queryClient.getQueryData<AssistantEntities>(KEY);
  const [employees, projects, board] = await Promise.allSettled([
    getCompanyEmployees({ silent: true }),
    projectService.getProjects({ isQuiet: true }),
    loadBoard(),
  ]);
  // A list that did not come stays as it was known.
  const keep = <Answer, Entity>(
    answer: PromiseSettledResult<Answer>,
    read: (answer: Answer) => Entity[],
    known: Entity[] = [],
  ) => (answer.status === 'fulfilled' ? read(answer.value) : known);
  return {
    employees: keep(employees, (list) => list.map(readEmployee), before?.employees),
    projects: keep(projects, (list) => list.projects.map(readProject), before?.projects),
    tasks: keep(
      board,
      (own) =>
        tasksOn(own)
          .filter(({ title }) => title)
          .map(readTask),
      before?.tasks,
    ),
    isComplete: [employees, projects, board].every(({ status }) => status === 'fulfilled'),
  };
}

/** Loaded once in a while, and for each workspace anew. */
export async function loadAssistantEntities(force = false): Promise<AssistantEntities> {
  const isKnown = !force && queryClient.getQueryData<AssistantEntities>(KEY)?.isComplete;
  return fetchAnswer({ queryKey: KEY, queryFn: load, staleTime: isKnown ? GOOD_MS : 0 });
}
