/**
 * Where the forms of the employee API's answers become one: the server names an id, a person or the chat of a task in
 * several ways. Each reader takes the body of an answer, and fails with `UnexpectedForm` on one that it does not know.
 */
import { listIn, recordIn, UnexpectedForm } from '../../core/request';
import type {
  AssignableMembers,
  LabelPaletteRow,
  Project,
  ProjectOptions,
  ProjectSummary,
  ProjectTaskPage,
  Task,
  TaskActivityEntry,
  TaskBoard,
  TaskLabel,
  TaskMember,
  TaskMembers,
  TaskTimerNotice,
  TrashedTask,
} from './records';
import { type TaskUiStatus, toUiStatus, uiStatusToStatusKey } from './status';

interface Answer<Data> {
  data?: Data;
}

type ServerPerson = Partial<TaskMember> & { id?: number };

interface ServerTask extends Partial<Omit<Task, 'assigned_members' | 'tracker'>> {
  task_id?: number;
  my_status?: string;
  assigned_members?: ServerPerson[];
  tracker?: Task['tracker'] & { chat_group_id?: number };
  tracker_chat_group_id?: number;
  task_chat?: { group_id?: number };
  group_id?: number;
}

interface ServerProject extends Partial<Omit<Project, 'members' | 'lead'>> {
  id?: number;
  name?: string;
  members?: ServerPerson[];
  lead?: ServerPerson;
}

/** The data of an answer, which has to be a record. */
const dataIn = <Data>(body: unknown): Data => recordIn((body as Answer<unknown>).data, body) as Data;
const rowsIn = <Row>(body: unknown, name: string): Row[] => listIn(dataIn(body), name) as Row[];
/** Lists that stand beside what was asked for may be missing. */
const listOf = <Row>(value: Row[] | undefined): Row[] => (Array.isArray(value) ? value : []);

const peopleIn = <Person extends ServerPerson>(list: Person[] | undefined) =>
  listOf(list).flatMap(({ id, employee_id = id, ...person }) =>
    employee_id === undefined ? [] : [{ ...person, employee_id }],
  );

/** What the server says of a task, which may be less than all of it: what it does not speak of stays away. */
export function normalizeTask(answer: ServerTask): Task {
  const { id, task_id, my_status, assigned_members, tracker_chat_group_id, task_chat, group_id, ...told } =
    answer;
  const { tracker: { chat_group_id: trackerChat, ...tracker } = {}, ...task } = told;
  const own = id ?? task_id;
  if (!own) throw new UnexpectedForm(answer);
  const { status_key, status } = task;
  const chat = task.chat_group_id ?? tracker_chat_group_id ?? task_chat?.group_id ?? trackerChat ?? group_id;
  return {
    ...task,
    id: own,
    ...((status_key || status) && { status_key: uiStatusToStatusKey[toUiStatus(task)] }),
    ...(my_status && { assignment_status: my_status }),
    ...(assigned_members && { assigned_members: peopleIn(assigned_members) }),
    ...(chat && { chat_group_id: chat }),
    // Some have one for the chat alone, where the employee has no timer.
    ...(Object.keys(tracker).length > 0 && { tracker }),
  };
}

export const taskIn = (body: unknown): Task => normalizeTask(dataIn(body));

/** A change may be answered without the task. */
export const changedTaskIn =
  (id: number) =>
  (body: unknown): Partial<Task> => {
    const { data } = body as Answer<ServerTask>;
    return data ? normalizeTask({ ...data, id }) : {};
  };

export function createdTaskIn(body: unknown): { task: Task; timer?: TaskTimerNotice } {
  const { timer, ...task } = dataIn<ServerTask & { timer?: TaskTimerNotice }>(body);
  return { task: normalizeTask(task), timer };
}

/** What the server calls the columns of its board. */
const COLUMNS = { in_progress: 'inProgress', todo: 'todo', done: 'done', rejected: 'canceled' } as const;
type ColumnKey = keyof typeof COLUMNS;

export const columnKeyOf = (status: TaskUiStatus): ColumnKey =>
  status === 'canceled' ? 'rejected' : uiStatusToStatusKey[status];

interface ServerBoard extends Answer<Partial<Record<ColumnKey, ServerTask[]>>> {
  pagination?: Partial<Record<ColumnKey, { has_more?: boolean; total?: number }>>;
  counts?: Partial<Record<ColumnKey, number>>;
}

/** The columns of which the answer speaks. */
export function boardIn(body: unknown): TaskBoard {
  const { pagination, counts } = body as ServerBoard;
  const data = dataIn<NonNullable<ServerBoard['data']>>(body);
  const columns = (Object.keys(COLUMNS) as ColumnKey[]).flatMap((key) => {
    const rows = data[key];
    if (!Array.isArray(rows)) return [];
    // Where a task stands says its status, whatever its own record does.
    const tasks = rows.map((row) => ({
      ...normalizeTask(row),
      status_key: uiStatusToStatusKey[COLUMNS[key]],
    }));
    const { has_more: hasMore = false, total = counts?.[key] ?? tasks.length } = pagination?.[key] ?? {};
    return [[COLUMNS[key], { tasks, total, hasMore }]];
  });
  if (columns.length === 0) throw new UnexpectedForm(body);
  return Object.fromEntries(columns);
}

export const activitiesIn = (body: unknown): TaskActivityEntry[] => rowsIn(body, 'activities');

export const membersIn = (body: unknown): TaskMembers => ({
  ...dataIn<TaskMembers>(body),
  members: peopleIn(rowsIn<TaskMembers['members'][number]>(body, 'members')),
  assignable_members: peopleIn(dataIn<TaskMembers>(body).assignable_members),
});

export const assignableIn = (body: unknown): AssignableMembers => ({
  ...dataIn<AssignableMembers>(body),
  members: peopleIn(rowsIn<ServerPerson>(body, 'members')),
});

export const trashIn = (body: unknown) => ({
  retention_days: dataIn<{ retention_days?: number }>(body).retention_days ?? 30,
  tasks: rowsIn<TrashedTask>(body, 'tasks'),
});

export function taskLabelsIn(body: unknown): { labels: TaskLabel[]; palette: LabelPaletteRow[] } {
  const { labels, palette } = dataIn<{ labels?: TaskLabel[]; palette?: LabelPaletteRow[] }>(body);
  return { labels: listOf(labels), palette: listOf(palette) };
}

export function createdLabelIn(body: unknown): Partial<TaskLabel> & { id: number } {
  const data = dataIn<TaskLabel & { label?: TaskLabel }>(body);
  return data.label ?? data;
}

/** Some lists name a project by `id` and `name`. */
function summaryOf<Named extends ServerProject>({ id, name, ...project }: Named) {
  const { project_id = id, project_name = name } = project;
  return { ...project, project_id: Number(project_id), project_name };
}

export const projectsIn = (body: unknown): ProjectSummary[] =>
  (listIn(body, 'data') as ServerProject[])
    .map(summaryOf)
    .filter(({ project_id, project_name }) => project_id && project_name);

export const companyProjectsIn = (body: unknown) => ({
  projects: projectsIn(body),
  canCreateProjects:
    (body as { meta?: { can_create_projects?: boolean } }).meta?.can_create_projects !== false,
});

/** The one project that an answer brings. */
function projectDataIn(body: unknown): ServerProject {
  const project = dataIn<ServerProject>(body);
  if (!(project.project_id ?? project.id)) throw new UnexpectedForm(body);
  return project;
}

export const createdProjectIn = (body: unknown): ProjectSummary => summaryOf(projectDataIn(body));

export const optionsIn = (body: unknown): ProjectOptions => dataIn(body);

export function normalizeProject({ lead, members, ...project }: ServerProject): Project {
  return {
    ...summaryOf(project),
    lead: peopleIn(lead && [lead])[0],
    members: peopleIn(members),
    member_ids: listOf(project.member_ids),
    teams: listOf(project.teams),
    labels: listOf(project.labels),
  };
}

export const projectIn = (body: unknown): Project => normalizeProject(projectDataIn(body));

interface ServerTaskPage {
  pagination?: { last_page?: number; total?: number };
  project?: Pick<Task, 'project_name' | 'project_key'>;
}

/** The project may be named once for all its tasks. */
export const projectTasksIn =
  (project_id: number) =>
  (body: unknown): ProjectTaskPage => {
    const { pagination, project } = dataIn<ServerTaskPage>(body);
    const tasks = rowsIn<ServerTask>(body, 'tasks').map((task) => {
      const project_name = task.project_name ?? project?.project_name;
      const project_key = task.project_key ?? project?.project_key;
      return normalizeTask({
        ...task,
        project_id: task.project_id ?? project_id,
        ...(project_name && { project_name }),
        ...(project_key && { project_key }),
      });
    });
    return { tasks, lastPage: pagination?.last_page ?? 1, total: pagination?.total };
  };
