/** Who belongs to a project. */
import type { Project } from '../../demo/tasks';
import { type EmployeeContext, type Endpoints, invalid } from '../../server/endpoints';
import { cardOf } from '../people';
import { peopleOf } from '../tasks/rights';
import { note, notify, tellProject } from '../tasks/telling';
import { colleagueNamed } from './fields';
import { projectRecord } from './record';
import { managedProject } from './writing';

/** Tells everybody's screens, and by name those whom it concerns. */
function tellMembers(
  context: EmployeeContext,
  project: Project,
  change: 'added' | 'removed',
  employees: number[],
): void {
  const { records, me, person } = context;
  // The names are joined into one text, so adding three people makes one entry in the history, not
  // three.
  const names = employees.map((id) => cardOf(records, id).name).join(', ');
  note(context, project, `member_${change}`, [`${change} ${names}`]);
  // The ids are sent only for a removal; after an addition the list is empty.
  tellProject(context, project, 'members_changed', {
    removed_employee_ids: change === 'removed' ? employees : [],
  });
  // Whoever makes the change gets no notification about themselves, though the history and the
  // event to the project still include them.
  for (const employee of employees.filter((id) => id !== me.id))
    notify(context, employee, `project.member_${change}`, {
      project: { id: project.id, title: project.name },
      project_id: project.id,
      project_title: project.name,
      message: `${person.name} ${change} you ${change === 'added' ? 'to' : 'from'} ${project.name}.`,
    });
}

export const members: Endpoints<EmployeeContext> = {
  'POST /projects/:id/members': (context) => {
    const project = managedProject(context);
    // Anything but an array counts as an empty list, so the request changes nothing and still gets
    // the project as its answer.
    const ids: unknown[] = Array.isArray(context.body.member_ids) ? context.body.member_ids : [];
    // Each id is resolved before the project is touched, so one unknown colleague refuses the
    // whole request. The set removes repeats and the filter those who are members already: [103,
    // 103, 108] with 108 a member leaves [103].
    const added = [...new Set(ids.map((id) => colleagueNamed(context, id)))].filter(
      (id) => !project.members.includes(id),
    );
    // Without anyone new there is no history entry, event or notification, so sending the same
    // request again stays silent.
    if (added.length) {
      project.members = [...project.members, ...added];
      tellMembers(context, project, 'added', added);
    }
    return { status: true, data: projectRecord(context, project) };
  },

  'DELETE /projects/:id/members/:employee': (context) => {
    const project = managedProject(context);
    const employee = Number(context.params.employee);
    // Only builds the error; the throw stands at each place of use, where it ends the handler.
    const refuse = (reason: string) => invalid({ employee_id: [reason] });
    // Lead and creator are refused before the list of members is touched, so these two refusals
    // change nothing and tell nobody.
    if (employee === project.lead) throw refuse('Choose another lead first.');
    if (employee === project.creator) throw refuse('Who created a project stays its member.');
    if (project.members.includes(employee)) {
      project.members = project.members.filter((id) => id !== employee);
      tellMembers(context, project, 'removed', [employee]);
    }
    if (peopleOf(project).includes(employee)) throw refuse('This person belongs to the project by a team.');
    return { status: true, data: projectRecord(context, project) };
  },
};
