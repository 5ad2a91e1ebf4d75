import type { ActionTool } from '../../catalogue';
import { dataOf, type Row, row, when } from '../../phrases';
import { apiPath } from '../../request';
import { firstArray, firstNumber } from '../../values';
import { isEmpty, listOf } from '../arguments';
import { normalizeForCompare } from '../records';
import type { Check } from './check';

const idOf = (person: unknown): number | undefined => firstNumber(row(person).employee_id, row(person).id);

/** A check of a project that the employee may change. */
const ofProject =
  (check: (project: Row, name: string, args: Row) => string | undefined = () => undefined): Check =>
  async (args, { look }) => {
    const project = dataOf(await look(apiPath`/employee/projects/${String(args.project_id)}`));
    if (!project.project_name) return undefined;
    const name = `"${project.project_name}"`;
    if (!project.can_manage)
      return `The user can't change ${name} — only its members, creator, lead or the company can. Tell them.`;
    return check(project, name, args);
  };

const newProject: Check = async ({ project_name, key }, { look }) => {
  const { data, meta } = await look('/employee/get-projects?scope=company');
  if (row(meta).can_create_projects === false)
    return 'The company only lets admins create projects. Tell the user.';
  const twin = firstArray<Row>(data).find(
    (project) =>
      normalizeForCompare(project.project_name) === normalizeForCompare(project_name) ||
      (!isEmpty(key) && normalizeForCompare(project.project_key) === normalizeForCompare(key)),
  );
  if (twin)
    return `A project called "${twin.project_name}"${when(twin.project_key, (own) => ` (key ${own})`)} already exists. Ask the user whether they meant that one, or pick a different name/key.`;
};

const newLabel: Check = async ({ name }, { look }) => {
  const labels = firstArray<Row>(dataOf(await look('/employee/task-labels')).labels);
  const twin = labels.find((label) => normalizeForCompare(label.name) === normalizeForCompare(name));
  if (twin)
    return `A label called "${twin.name}" already exists (label id ${twin.id}). Use it instead of creating a new one.`;
};

export const projectChecks: Partial<Record<ActionTool, Check[]>> = {
  create_project: [newProject],
  create_label: [newLabel],
  update_project: [ofProject()],
  archive_project: [
    ofProject(({ status_key, status }, name, { archive }) => {
      const isArchived = [status_key, status].includes('archived');
      if (isArchived === (archive !== false))
        return `${name} is already ${isArchived ? 'archived' : 'active'}. Tell the user.`;
    }),
  ],
  add_project_members: [
    ofProject(({ members }, name, { member_ids }) => {
      const known = firstArray<Row>(members).map(idOf);
      if (listOf(member_ids).every((id) => known.includes(Number(id))))
        return `Everyone named is already a member of ${name}. Tell the user.`;
    }),
  ],
  remove_project_member: [
    ofProject(({ members, created_by, lead }, name, { employee_id }) => {
      const id = Number(employee_id);
      const member = firstArray<Row>(members).find((one) => idOf(one) === id);
      if (!member) return `That person isn't a member of ${name}. Tell the user.`;
      if (idOf(created_by) === id)
        return `${member.name} created ${name}, and the creator can't be removed. Tell the user.`;
      if (idOf(lead) === id)
        return `${member.name} is the lead of ${name}. Change the lead first (update_project lead_id), then remove them. Tell the user.`;
      if (member.membership === 'team')
        return `${member.name} is in ${name} through a team, so they can't be removed individually. Tell the user.`;
    }),
  ],
};
