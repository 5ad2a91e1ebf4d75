import { labels, type Task } from '../demo/tasks';
import { type Employee, known, type Records } from '../records';
import type { EmployeeContext, Endpoints } from '../server/endpoints';
import { instantOf, serverTime, wallClock } from '../time';

function taskRecord(records: Records, me: Employee, now: Date, task: Task): object {
  const project = records.projects.find(({ key }) => task.identifier?.startsWith(`${key}-`));
  const due = task.due && wallClock(task.due, me.shift.time_zone);
  const overdue =
    task.status !== 'done' && due !== null && instantOf(due.date, '18:00:00', me.shift.time_zone) < now;
  return {
    id: task.id,
    identifier: task.identifier,
    title: task.title,
    status_key: task.status,
    task_priority: task.priority,
    end_time: due && `${due.date} 18:00:00`,
    isExpired: overdue,
    is_overdue: overdue,
    created_at: serverTime(task.created),
    is_personal: !project,
    project_id: project?.id ?? null,
    project_key: project?.key,
    project_name: project?.name,
    assigned_members: task.members.map((id) => {
      const { name, picture } = known(records.people, known(records.employees, id).person);
      return { employee_id: id, name, profile_image: picture };
    }),
    labels: labels.filter(({ name }) => task.labels.includes(name)),
    unread_chat_count: task.unread,
  };
}

export const tasks: Endpoints<EmployeeContext> = {
  'GET /company-employees': ({ records, me }) => ({
    success: true,
    data: records.employees
      .filter(({ workspace, disabledReason }) => workspace === me.workspace && !disabledReason)
      .map(({ id, person, designation }) => {
        const { name, email, picture } = known(records.people, person);
        return { id, name, email, profile_image: picture, job_title: designation };
      }),
  }),

  'GET /tasks/board': ({ records, me, now }) => {
    const column = (status: Task['status']) =>
      records.tasks
        .filter((task) => task.status === status && task.members.includes(me.id))
        .map((task) => taskRecord(records, me, now, task));
    return {
      status: true,
      data: { todo: column('todo'), in_progress: column('in_progress'), done: column('done') },
    };
  },
};
