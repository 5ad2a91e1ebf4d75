/** Who works on a task. */
import { assignmentOf } from '../../demo/activities';
import type { Task } from '../../demo/tasks';
import { type EmployeeContext, type Endpoints, invalid } from '../../server/endpoints';
import { tellOf } from '../activities';
import { cardOf } from '../people';
import { memberCard } from './record';
import { assignable, projectNamed, projectOf, rightsOn, taskNamed } from './rights';
import { note, tell } from './telling';
import { stopTimers } from './timers';

/** The ids of a request, each of somebody who can be given the task. */
export function chosenMembers(context: EmployeeContext, ids: unknown, task: Pick<Task, 'project'>): number[] {
  // A missing or malformed list means nobody, not an error.
  if (!Array.isArray(ids)) return [];
  const project = context.records.projects.find(({ id }) => id === task.project);
  const { people } = assignable(context, project);
  // Numbered before repeats are dropped, so '7' and 7 count as one person.
  const chosen = [...new Set(ids.map(Number))];
  // A task without a project can be given to the asking employee alone. This is checked first to
  // give the more helpful message.
  if (!project && chosen.some((id) => id !== context.me.id))
    throw invalid({ member_ids: ['Choose a project to share this task with others.'] });
  // One wrong id refuses the whole list. Text that is no number becomes NaN and is refused here
  // too.
  if (chosen.some((id) => !people.includes(id)))
    throw invalid({ member_ids: ['Only members of this project can be assigned.'] });
  return chosen;
}

/** Tells those who were given the task by somebody else, and every board once. */
export function tellAssigned(context: EmployeeContext, task: Task, employees: number[]): void {
  const { me, person, emit } = context;
  const others = employees.filter((id) => id !== me.id);
  // Giving a task to oneself sends neither the event nor a notification.
  if (!others.length) return;
  emit(`private-task-assigned.${me.workspace}`, 'TaskAssigned', {
    task_id: task.id,
    task_title: task.title,
    employee_ids: others,
  });
  for (const employee of others) tellOf(context, assignmentOf(task, employee, me.id, person.name));
}

/** Adds to a task those who are not on it yet. */
export function assign(context: EmployeeContext, task: Task, employees: number[]): void {
  const { records, me } = context;
  // Those already on the task are skipped. If nobody remains, the history gets no entry and the
  // boards hear nothing, so repeating a request does no harm.
  const added = employees.filter((id) => !task.members.includes(id));
  if (!added.length) return;
  task.members = [...task.members, ...added];
  // One line of history for each person added, all within a single `assigned` entry.
  const messages = added.map((id) =>
    id === me.id ? 'self-assigned the task' : `assigned ${cardOf(records, id).name}`,
  );
  note(context, task, 'assigned', messages);
  tell(context, task, 'task.member.changed');
  tellAssigned(context, task, added);
}

/** Takes somebody off a task, without a word to the boards. */
export function unassign(context: EmployeeContext, task: Task, employee: number): void {
  const { records, me, person } = context;
  // Timers are stopped while the employee is still on the member list.
  stopTimers(context, task, employee);
  task.members = task.members.filter((id) => id !== employee);
  const isOwn = employee === me.id;
  note(context, task, 'unassigned', [
    isOwn ? 'unassigned themselves' : `unassigned ${cardOf(records, employee).name}`,
  ]);
  // Somebody who leaves by themselves needs no notice; somebody taken off by another does.
  if (isOwn) return;
  tellOf(context, {
    employee,
    actor: me.id,
    title: `${person.name} took you off a task`,
    message: task.identifier ? `${task.identifier} ${task.title}` : task.title,
    data: { type: 'task_unassigned', task_id: task.id },
  });
}

/**
 * Shows the members and, to those who may manage them, who else could be added. Without that right
 * the list of candidates is empty, though the scope is still given.
 */
function membersRecord(context: EmployeeContext, task: Task): object {
  const { records, me } = context;
  const { scope, people } = assignable(context, projectOf(records, task));
  const { can_manage_members } = rightsOn(records, me, task);
  return {
    members: task.members.map((id) => ({ ...memberCard(records, id), is_creator: id === task.creator })),
    assignable_members: can_manage_members
      ? people.filter((id) => !task.members.includes(id)).map((id) => memberCard(records, id))
      : [],
    can_manage_members,
    assignable_scope: scope,
  };
}

/**
 * In the merged table these routes stand before `/tasks/:id` of `reading`, which would otherwise
 * take `assignable-members` for the id of a task.
 */
export const members: Endpoints<EmployeeContext> = {
  'GET /tasks/assignable-members': (context) => {
    const { records, query } = context;
    // Without a project in the query, `assignable` is asked for the case of a task that belongs to
    // none.
    const project = query.project_id ? projectNamed(context, query.project_id) : undefined;
    const { scope, people } = assignable(context, project);
    return { status: true, data: { scope, members: people.map((id) => memberCard(records, id)) } };
  },

  'GET /tasks/:id/members': (context) => ({
    status: true,
    data: membersRecord(context, taskNamed(context)),
  }),

  'POST /tasks/:id/members': (context) => {
    const task = taskNamed(context, 'can_manage_members');
    // The choice is checked before `assign` runs, so a refused employee leaves the task and its
    // history untouched.
    assign(context, task, chosenMembers(context, [context.body.employee_id], task));
    return { status: true, message: 'Member added.', data: membersRecord(context, task) };
  },

  'DELETE /tasks/:id/members/:employee': (context) => {
    const task = taskNamed(context, 'can_manage_members');
    const employee = Number(context.params.employee);
    // The answer to an earlier try may have been lost.
    if (task.members.includes(employee)) {
      // `unassign` does not tell the boards, so the caller has to. On a repeated request both are
      // skipped and the answer is the same.
      unassign(context, task, employee);
      tell(context, task, 'task.member.changed');
    }
    return { status: true, message: 'Member removed.', data: membersRecord(context, task) };
  },
};
