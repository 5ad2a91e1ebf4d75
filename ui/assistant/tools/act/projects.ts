import type { ToolExecutor } from '../executor';
import { counted, dataOf, ids, joined, type Row, row, when } from '../phrases';
import { apiPath, assistantApiRequest, assistantGet } from '../request';
import { firstArray, firstNumber, firstText } from '../values';

const PROJECT_FIELDS = [
  'project_name',
  'key',
  'summary',
  'description',
  'status',
  'priority',
  'lead_id',
  'label_ids',
  'start_date',
  'end_date',
  'icon',
  'icon_color',
] as const;

type Field = (typeof PROJECT_FIELDS)[number];

const fieldsIn = (input: Row): Partial<Record<Field, unknown>> =>
  Object.fromEntries(
    PROJECT_FIELDS.filter((field) => input[field] !== undefined).map((field) => [field, input[field]]),
  );

/** What a project held, in the form in which it is sent. */
const FORMER: Partial<Record<Field, (project: Row) => unknown>> = {
  key: ({ project_key }) => project_key,
  lead_id: ({ lead }) => row(lead).employee_id,
  label_ids: ({ labels }) => firstArray<Row>(labels).map(({ id }) => id),
  status: ({ status_key }) => (status_key === 'archived' ? 'in_progress' : status_key),
  icon: ({ icon }) => row(icon).name,
  icon_color: ({ icon }) => row(icon).color,
};

const projectPath = (id: unknown): string => apiPath`/employee/projects/${String(id ?? '')}`;

const createProject: ToolExecutor = async (input, { signal }) => {
  const { member_ids } = input;
  const members = Array.isArray(member_ids) && member_ids.length > 0 ? { member_ids } : {};
  const reply = await assistantApiRequest(
    'POST',
    '/employee/projects/create',
    { ...fieldsIn(input), ...members },
    signal,
  );
  const project = dataOf(reply);
  const name = firstText(project.project_name, input.project_name);
  const key = firstText(project.project_key);
  return {
    text: joined(' ', [
      `Created project "${name}"${when(key, (text) => ` with key ${text} (tasks will be ${text}-1, ${text}-2…)`)}${ids({ project: project.project_id })}.`,
      project.creator_added_as_member && 'The user was added as a member.',
    ]),
    summary: `Created ${key || name}`,
  };
};

const updateProject: ToolExecutor = async (input, { signal }) => {
  const path = projectPath(input.project_id);
  const before = await assistantGet(path, signal).then(dataOf, () => undefined);
  const changes = fieldsIn(input);
  const project = dataOf(await assistantApiRequest('PUT', path, changes, signal));
  const fields = Object.keys(changes) as Field[];
  return {
    text: `Updated project "${firstText(project.project_name) || input.project_id}" (${fields.join(', ')}).`,
    summary: 'Project updated',
    undo: before && {
      label: 'Undo',
      async run() {
        const former = fields.map((field) => [field, FORMER[field]?.(before) ?? before[field] ?? null]);
        await assistantApiRequest('PUT', path, Object.fromEntries(former));
        return 'Put the project back the way it was.';
      },
    },
  };
};

const addProjectMembers: ToolExecutor = async ({ project_id, member_ids }, { signal }) => {
  const path = `${projectPath(project_id)}/members`;
  const members = firstArray<number>(member_ids);
  await assistantApiRequest('POST', path, { member_ids: members }, signal);
  return {
    text: `Added ${counted(members.length, 'member')} to project ${project_id}.`,
    summary: `Added ${members.length}`,
    undo: {
      label: 'Undo',
      async run() {
        for (const member of members) await assistantApiRequest('DELETE', `${path}${apiPath`/${member}`}`);
        return 'Removed them again.';
      },
    },
  };
};

const removeProjectMember: ToolExecutor = async ({ project_id, employee_id }, { signal }) => {
  const path = `${projectPath(project_id)}/members`;
  await assistantApiRequest('DELETE', `${path}${apiPath`/${String(employee_id)}`}`, undefined, signal);
  return {
    text: `Removed employee ${employee_id} from project ${project_id}. Tasks already assigned to them stay assigned.`,
    summary: 'Member removed',
    undo: {
      label: 'Undo',
      async run() {
        await assistantApiRequest('POST', path, { member_ids: [employee_id] });
        return 'Added them back.';
      },
    },
  };
};

const archiveProject: ToolExecutor = async ({ project_id, archive }, { signal }) => {
  const path = projectPath(project_id);
  const [now, back] = archive === false ? ['unarchive', 'archive'] : ['archive', 'unarchive'];
  await assistantApiRequest('POST', `${path}/${now}`, {}, signal);
  const word = now === 'archive' ? 'Archived' : 'Unarchived';
  return {
    text: `${word} project ${project_id}.`,
    summary: word,
    undo: {
      label: 'Undo',
      async run() {
        await assistantApiRequest('POST', `${path}/${back}`, {});
        return back === 'archive' ? 'Archived it again.' : 'Unarchived it.';
      },
    },
  };
};

const createLabel: ToolExecutor = async ({ name, color }, { signal }) => {
  const label = { name: String(name ?? '').trim(), color };
  const data = dataOf(await assistantApiRequest('POST', '/employee/task-labels', label, signal));
  const id = firstNumber(data.id, row(data.label).id);
  return {
    text: `Created label "${label.name}" (${color})${ids({ label: id })}.`,
    summary: `Label "${label.name}"`,
  };
};

export const projectActionTools: Record<string, ToolExecutor> = {
  create_project: createProject,
  update_project: updateProject,
  add_project_members: addProjectMembers,
  remove_project_member: removeProjectMember,
  archive_project: archiveProject,
  create_label: createLabel,
};
