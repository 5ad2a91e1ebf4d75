import type { Task, TaskMembers } from '../data/records';

export interface TaskPermissions {
  /** Title, description, priority, labels, project and dates. */
  edit: boolean;
  assign: boolean;
  remove: boolean;
  changeStatus: boolean;
}

/** A personal task is nobody else's business. */
export const isPersonal = ({ is_personal, project_id, project_name }: Task): boolean =>
  is_personal || (!project_id && !project_name);

/** What an employee may do to a task. The server's word counts; without it, anyone who made the task may change it. */
export function permissionsOf(
  task: Task,
  { members, employee, canEdit = false }: { members?: TaskMembers; employee?: number; canEdit?: boolean },
): TaskPermissions {
  const { can_edit, can_delete, can_manage_members, is_creator, is_admin, employee_id } = task;
  const isOwn = employee !== undefined && Number(employee_id) === employee;
  const edit = can_edit ?? (canEdit || members?.can_manage_members || is_creator || is_admin || isOwn);
  const assign = members?.can_manage_members ?? can_manage_members ?? edit;
  return {
    edit,
    assign: assign && !isPersonal(task),
    remove: can_delete ?? edit,
    changeStatus: can_edit !== false,
  };
}
