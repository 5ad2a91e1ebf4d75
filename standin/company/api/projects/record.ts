/** How the API shows a project. */
import type { Project } from '../../demo/tasks';
import type { EmployeeContext } from '../../server/endpoints';
import { serverTime } from '../../time';
import { cardOf } from '../people';
import { labelRecords, memberCard } from '../tasks/record';
import { belongs, isOpen, mayCreateIn, peopleOf } from '../tasks/rights';

/**
 * Counts the tasks by scanning records.tasks for this project's id. projectRecord spreads this
 * result into its own, so a field added here shows up in both shapes.
 */
export function projectSummary({ records, me }: EmployeeContext, project: Project) {
  const { id, name, key, icon, status } = project;
  return {
    project_id: id,
    project_name: name,
    project_key: key,
    icon,
    status_key: status,
    can_create_tasks: mayCreateIn(project, me),
    task_count: records.tasks.filter((task) => task.project === id).length,
  };
}

/** The people of a project that is open to everybody are no members of it. */
const membersOf = (project: Project): number[] => (isOpen(project) ? [] : peopleOf(project));

/**
 * Both forms of the status reach the client: status_key from projectSummary holds the stored
 * value, while status turns 'in_progress' into 'active' and passes the others through. For an open
 * project, members and member_ids are empty and is_open is true.
 */
export function projectRecord(context: EmployeeContext, project: Project) {
  const { records, me } = context;
  const { summary, description, status, priority, lead, creator, created, teams, start, end } = project;
  const ids = membersOf(project);
  // A lead, creator or listed member counts as direct even when a team also brings them in. Anyone
  // else that peopleOf returns is marked 'team'. A null lead matches no id.
  const isDirect = (id: number) => [lead, creator, ...project.members].includes(id);
  const { id, name } = cardOf(records, creator);
  return {
    ...projectSummary(context, project),
    summary,
    description,
    status: status === 'in_progress' ? 'active' : status,
    priority,
    lead: lead && memberCard(records, lead),
    members: ids.map((member) => ({
      ...memberCard(records, member),
      membership: isDirect(member) ? 'direct' : 'team',
    })),
    member_ids: ids,
    teams: teams.map((team) => ({ id: team.id, name: team.name })),
    labels: labelRecords(records, project.labels),
    is_open: isOpen(project),
    can_manage: belongs(project, me),
    created_by: { id, name },
    created_at: serverTime(created),
    start_date: start,
    end_date: end,
  };
}
