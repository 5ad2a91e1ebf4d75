/** Who sees a task or a project, and who may change it. */
import type { Project, Task } from '../../demo/tasks';
import type { Employee, Records } from '../../records';
import { type EmployeeContext, found, Refusal } from '../../server/endpoints';
import { colleaguesOf } from '../people';

/** Everybody who belongs to a project, the people of its teams included. */
export const peopleOf = ({ lead, creator, members, teams }: Project): number[] => [
  ...new Set([lead ?? creator, creator, ...members, ...teams.flatMap((team) => team.members)]),
];

export const isOpen = ({ members, teams }: Project): boolean => members.length + teams.length === 0;

export const belongs = (project: Project, me: Employee): boolean => peopleOf(project).includes(me.id);

export const maySeeProject = (project: Project, me: Employee): boolean =>
  project.workspace === me.workspace && (isOpen(project) || belongs(project, me));

export const mayCreateIn = (project: Project, me: Employee): boolean =>
  project.status !== 'archived' && maySeeProject(project, me);

export const projectOf = ({ projects }: Records, task: Task): Project | undefined =>
  projects.find(({ id }) => id === task.project);

export function maySeeTask(records: Records, me: Employee, task: Task): boolean {
  const project = projectOf(records, task);
  return task.members.includes(me.id) || Boolean(project && maySeeProject(project, me));
}

export function rightsOn(records: Records, me: Employee, task: Task) {
  const project = projectOf(records, task);
  const is_assignee = task.members.includes(me.id);
  const is_creator = task.creator === me.id;
  const is_admin = project ? [project.lead, project.creator].includes(me.id) : is_assignee;
  const can_edit = is_assignee || is_creator || Boolean(project && belongs(project, me));
  return {
    is_assignee,
    is_creator,
    is_admin,
    can_edit,
    can_delete: is_admin || is_creator,
    can_manage_members: can_edit && project !== undefined,
  };
}

export type Right = 'can_edit' | 'can_delete' | 'can_manage_members';

const NOT_A_MEMBER = 'You are not a member of this project. Ask its lead to add you.';

/** The task that the path names by its id or identifier, where its sender has this right. */
export function taskNamed({ records, me, params }: EmployeeContext, right?: Right): Task {
  const name = `${params.id}`.toLowerCase();
  const task = records.tasks.find(
    ({ id, identifier, project, members }) =>
      (String(id) === name || identifier?.toLowerCase() === name) &&
      // Nobody learns of other people's personal tasks, or of another company's.
      (project === null
        ? members.includes(me.id)
        : records.projects.find((candidate) => candidate.id === project)?.workspace === me.workspace),
  );
  if (!task) throw new Refusal(404, 'Task not found.');
  if (!maySeeTask(records, me, task)) throw new Refusal(403, NOT_A_MEMBER);
  if (right && !rightsOn(records, me, task)[right])
    throw new Refusal(403, "You don't have permission to change this task.");
  return task;
}

/** The project that a request names, for those who see it. */
export function projectNamed({ records, me }: EmployeeContext, id: unknown): Project {
  const project = found(
    records.projects.filter(({ workspace }) => workspace === me.workspace),
    id,
  );
  if (!maySeeProject(project, me)) throw new Refusal(403, NOT_A_MEMBER);
  return project;
}

/** Who can be given the tasks of a project; without one everybody at the company. */
export function assignable({ records, me }: EmployeeContext, project?: Project) {
  const isRestricted = project !== undefined && !isOpen(project);
  const people = colleaguesOf(records, me).map(({ id }) => id);
  return {
    scope: isRestricted ? 'project' : 'company',
    people: isRestricted ? people.filter((id) => peopleOf(project).includes(id)) : people,
  };
}
