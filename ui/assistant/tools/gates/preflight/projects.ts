/*
 * Holds the checks for creating, changing and archiving projects, for their members and for new
 * labels. Changes to an existing project go through ofProject, which loads it and settles the
 * right to manage it before a rule for the single action is asked. New projects and labels are
 * instead compared by name with what exists already. A returned sentence holds the action back and
 * tells the model what to say or do; undefined lets it go on.
 */
import type { Project } from '../../../../tasks';
import type { ToolInput } from '../../../core/types';
import type { ActionTool } from '../../catalogue';
import { when } from '../../phrases';
import { isEmpty, listOf } from '../arguments';
import { normalizeForCompare } from '../records';
import type { Check } from './check';

/** A check of a project that the employee may change. */
const ofProject =
  (check: (project: Project, name: string, args: ToolInput) => string | undefined = () => undefined): Check =>
  async (args, { look }) => {
    const project = await look.project(args.project_id);
    const name = `"${project.project_name}"`;
    // A missing right refuses as well, unlike in the checks of tasks, where only an explicit false
    // does.
    if (!project.can_manage)
      return `The user can't change ${name} — only its members, creator, lead or the company can. Tell them.`;
    return check(project, name, args);
  };

const isSame = (one: unknown, other: unknown): boolean =>
  normalizeForCompare(one) === normalizeForCompare(other);

const newProject: Check = async ({ project_name, key }, { look }) => {
  const { projects, canCreateProjects } = await look.companyProjects();
  if (!canCreateProjects) return 'The company only lets admins create projects. Tell the user.';
  // The key is compared only if one was given; otherwise a project without a key could pass for a
  // twin.
  const twin = projects.find(
    (project) =>
      isSame(project.project_name, project_name) || (!isEmpty(key) && isSame(project.project_key, key)),
  );
  if (twin)
    return `A project called "${twin.project_name}"${when(twin.project_key, (own) => ` (key ${own})`)} already exists. Ask the user whether they meant that one, or pick a different name/key.`;
};

const newLabel: Check = async ({ name }, { look }) => {
  const twin = (await look.labels()).find((label) => isSame(label.name, name));
  // Names the id, so that the model can go on with the existing label without another lookup.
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
      // A missing "archive" means archiving. An archived project is therefore held back without it
      // (true and true), but goes on with archive false (true and false), which brings it back.
      if (isArchived === (archive !== false))
        return `${name} is already ${isArchived ? 'archived' : 'active'}. Tell the user.`;
    }),
  ],
  add_project_members: [
    ofProject(({ members }, name, { member_ids }) => {
      const known = members.map(({ employee_id }) => employee_id);
      // One newcomer is enough to go on: with only 4 a member, [4] is held back and [4, 9] is not.
      if (listOf(member_ids).every((id) => known.includes(Number(id))))
        return `Everyone named is already a member of ${name}. Tell the user.`;
    }),
  ],
  remove_project_member: [
    ofProject(({ members, created_by, lead }, name, { employee_id }) => {
      const id = Number(employee_id);
      const member = members.find((one) => one.employee_id === id);
      // Has to come first, as the sentences below take the name from the member found.
      if (!member) return `That person isn't a member of ${name}. Tell the user.`;
      // Before the lead: a creator who also leads could not be removed even after the lead has
      // changed.
      if (created_by?.id === id)
        return `${member.name} created ${name}, and the creator can't be removed. Tell the user.`;
      if (lead?.employee_id === id)
        return `${member.name} is the lead of ${name}. Change the lead first (update_project lead_id), then remove them. Tell the user.`;
      if (member.membership === 'team')
        return `${member.name} is in ${name} through a team, so they can't be removed individually. Tell the user.`;
    }),
  ],
};
