/** Making and changing projects. */
import { ICON_COLOURS, ICONS, type Project } from '../../demo/tasks';
import { type Body, type EmployeeContext, type Endpoints, Refusal } from '../../server/endpoints';
import { cardOf } from '../people';
import { statusLabel } from '../tasks/record';
import { belongs, isOpen, peopleOf, projectNamed } from '../tasks/rights';
import { note, tellProject } from '../tasks/telling';
import { identifierOf } from '../tasks/writing';
import { colleagueNamed, fieldsOf } from './fields';
import { mayCreateProjects } from './reading';
import { projectRecord } from './record';

/**
 * Gate for update and archive: it finds the project by the id in the path and refuses with 403
 * unless belongs accepts the caller. Both callers then change the returned object in place, so
 * call it before touching anything.
 */
export function managedProject(context: EmployeeContext): Project {
  const project = projectNamed(context, context.params.id);
  if (!belongs(project, context.me))
    throw new Refusal(403, "You don't have permission to change this project.");
  return project;
}

/**
 * A field missing from the body keeps the current value, while one that is present but falsy falls
 * back to the first choice. So { icon: null } resets the name to ICONS[0] and leaves the colour
 * alone.
 */
const iconOf = (body: Body, { name, color }: Project['icon']): Project['icon'] => ({
  name: 'icon' in body ? `${body.icon || ICONS[0]}` : name,
  color: 'icon_color' in body ? `${body.icon_color || ICON_COLOURS[0]}` : color,
});

function create(context: EmployeeContext): object {
  const { records, me, now, body } = context;
  if (!mayCreateProjects(context)) throw new Refusal(403, 'Only managers can create projects.');
  // Fields and colleagues are worked out before the id is taken and the project is stored, so an
  // exception from either leaves no half-made project.
  const fields = fieldsOf(context, body);
  const chosen = Array.isArray(body.member_ids)
    ? body.member_ids.map((id) => colleagueNamed(context, id))
    : [];
  // The order of the spread matters: fields overrides the defaults above it, and icon comes last
  // so that iconOf decides it. The creator goes first in members and the Set drops repeats:
  // creator 5 with chosen [7, 5, 7] gives [5, 7].
  const project: Project = {
    id: ++records.lastId,
    workspace: me.workspace,
    key: null,
    name: '',
    summary: null,
    description: null,
    status: 'todo',
    priority: null,
    lead: null,
    creator: me.id,
    // Without anybody chosen it is open to the whole company.
    members: chosen.length ? [...new Set([me.id, ...chosen])] : [],
    teams: [],
    labels: [],
    created: now,
    start: null,
    end: null,
    lastNumber: 0,
    history: [],
    ...fields,
    icon: iconOf(body, { name: ICONS[0] ?? '', color: ICON_COLOURS[0] ?? '' }),
  };
  records.projects.push(project);
  note(context, project, 'created', ['created the project']);
  tellProject(context, project, 'created');
  const data = { ...projectRecord(context, project), creator_added_as_member: chosen.length > 0 };
  return { status: true, message: 'Project created.', data };
}

/**
 * Fields told simply as "changed the ...". Status, lead and icon get their own wording in
 * differences, and a change to a field in neither place produces no message.
 */
const NAMES: Partial<Record<keyof Project, string>> = {
  name: 'name',
  key: 'key',
  summary: 'summary',
  description: 'description',
  priority: 'priority',
  labels: 'labels',
  start: 'start date',
  end: 'target date',
};

function differences({ records }: EmployeeContext, before: Project, project: Project): string[] {
  // Comparing as JSON looks at content, not identity. update builds a new icon object each time,
  // so a plain !== would report a changed icon on every save.
  const changed = (field: keyof Project) => JSON.stringify(before[field]) !== JSON.stringify(project[field]);
  const { status, lead } = project;
  return [
    ...(changed('status') && status !== 'archived' ? [`changed status to ${statusLabel(status)}`] : []),
    ...(changed('lead') ? [lead ? `set ${cardOf(records, lead).name} as lead` : 'removed the lead'] : []),
    ...(changed('icon') ? ['changed the icon'] : []),
    ...Object.entries(NAMES).flatMap(([field, name]) =>
      changed(field as keyof Project) ? [`changed the ${name}`] : [],
    ),
  ];
}

function update(context: EmployeeContext): object {
  const { records, body } = context;
  const project = managedProject(context);
  const fields = fieldsOf(context, body, project);
  // This copy is shallow, so it keeps the old values only as long as later steps replace fields.
  // Pushing into project.members, for example, would change before as well.
  const before = { ...project };
  Object.assign(project, fields, { icon: iconOf(body, project.icon) });
  const { lead } = project;
  // Someone made lead of a closed project they had no part in becomes a listed member. The test
  // looks at the state before the request, and an open project is left without this addition.
  if (lead && !isOpen(before) && !peopleOf(before).includes(lead))
    project.members = [...project.members, lead];
  // Tasks store their identifier, so a new key has to be written into each of them, including
  // those in the trash.
  if (project.key !== before.key)
    for (const task of [...records.tasks, ...records.trash.map((entry) => entry.task)])
      if (task.project === project.id) task.identifier = identifierOf(project, task.number);
  const messages = differences(context, before, project);
  // note runs even when the list of messages is empty, but tellProject is called only when
  // something in it changed.
  note(context, project, 'updated', messages);
  if (messages.length) tellProject(context, project, 'updated');
  return { status: true, message: 'Project updated.', data: projectRecord(context, project) };
}

const archive =
  (isArchived: boolean) =>
  (context: EmployeeContext): object => {
    const project = managedProject(context);
    // Asking for the state the project is already in changes nothing and tells nobody, yet still
    // answers with the record.
    if (isArchived !== (project.status === 'archived')) {
      project.status = isArchived ? 'archived' : 'in_progress';
      const verb = isArchived ? 'archived' : 'restored';
      note(context, project, verb, [`${verb} the project`]);
      tellProject(context, project, 'updated');
    }
    return { status: true, data: projectRecord(context, project) };
  };

export const writing: Endpoints<EmployeeContext> = {
  'POST /projects/create': create,
  'PUT /projects/:id': update,
  'POST /projects/:id/archive': archive(true),
  'POST /projects/:id/unarchive': archive(false),
};
