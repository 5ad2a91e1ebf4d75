import { CalendarDay } from '../../../core/time';
import type { ToolExecutor } from '../executor';
import { counted, dataOf, dotted, ids, joined, lines, type Row, row, when } from '../phrases';
import { apiPath, assistantGet } from '../request';
import { formatToolTime } from '../times';
import { firstArray, firstText, TASK_STATUS_LABELS } from '../values';

const PROJECT_STATUS_LABELS: Record<string, string> = { ...TASK_STATUS_LABELS, archived: 'Archived' };
const PRIORITY_LABELS: Record<string, string> = { low: 'Low', moderate: 'Medium', high: 'High' };
const MOST_TASKS = 60;

const priorityLabel = (priority: unknown): string =>
  PRIORITY_LABELS[String(priority)] ?? String(priority ?? '');

const projectStatusLabel = ({ status_key, status_label, status }: Row): string =>
  PROJECT_STATUS_LABELS[String(status_key)] ?? firstText(status_label, status);

function formatProjectDate(value: unknown): string {
  const day = CalendarDay.parse(String(value ?? '').slice(0, 10));
  return day ? CalendarDay.format(day) : '';
}

const isArchived = ({ status_key, status }: Row): boolean => [status_key, status].includes('archived');

function relationOf({ is_lead, is_creator, is_member }: Row): string {
  const part = joined(', ', [is_lead && 'you lead it', is_creator && 'you created it']);
  return part || (is_member ? "you're a member" : '');
}

function formatProjectLine(project: Row): string {
  const facts = dotted(
    when(project.project_key, (key) => `key ${key}`),
    projectStatusLabel(project),
    when(project.priority, (priority) => `${priorityLabel(priority)} priority`),
    when(row(project.lead).name, (name) => `lead ${name}`),
    when(formatProjectDate(project.end_date), (date) => `target ${date}`),
    typeof project.task_count === 'number' && `${project.task_count} tasks`,
    relationOf(project),
  );
  const summary = when(project.summary, (text) => `\n      ${text}`);
  return `  - ${project.project_name}${when(facts, (text) => ` — ${text}`)}${summary}${ids({ project: project.project_id })}`;
}

const getMyProjects: ToolExecutor = async ({ scope }, { signal }) => {
  const isCompany = scope === 'company';
  const path = isCompany ? '/employee/get-projects?scope=company' : '/employee/projects/mine';
  const projects = firstArray<Row>(row(await assistantGet(path, signal)).data);
  const open = projects.filter((project) => !isArchived(project));
  const archived = projects.filter(isArchived);
  const summary = counted(open.length, 'project');
  if (projects.length === 0) {
    const text = isCompany
      ? 'The company has no projects yet.'
      : "The user isn't in any project yet (they can still create personal tasks with no project).";
    return { text, summary };
  }
  const counts = `${open.length} open${archived.length ? `, ${archived.length} archived` : ''}`;
  return {
    text: lines(
      `${isCompany ? 'All company projects' : "The user's projects"} (${counts}):`,
      ...open.map(formatProjectLine),
      when(archived.map(({ project_name }) => project_name).join(', '), (names) => `Archived: ${names}`),
    ),
    summary,
  };
};

function memberText({ id, name, employee_id, membership }: Row, project: Row): string {
  const own = Number(employee_id ?? id);
  const isIt = (person: unknown) => Number(row(person).employee_id ?? row(person).id) === own;
  const team = membership === 'team' ? ' (via team)' : '';
  return `${name}${team}${isIt(project.lead) ? ' — lead' : ''}${isIt(project.created_by) ? ' — creator' : ''}`;
}

function progressLine(answer: Row): string {
  const tasks = firstArray<Row>(answer.tasks);
  const count = (key: string, status: string) =>
    tasks.filter((task) => task.status_key === key || task.status === status).length;
  const done = count('done', 'completed');
  const total = Number(row(answer.pagination).total ?? tasks.length);
  const share = total > 0 ? ` (${Math.round((done / total) * 100)}% done)` : '';
  return `Tasks: ${total} total · ${done} done · ${count('in_progress', 'in_progress')} in progress · ${count('todo', 'pending')} to do${share}`;
}

const getProjectDetails: ToolExecutor = async ({ project_id }, { signal }) => {
  const id = String(project_id);
  const [answer, tasks] = await Promise.all([
    assistantGet(apiPath`/employee/projects/${id}`, signal),
    assistantGet(apiPath`/employee/projects/${id}/tasks?per_page=100`, signal).catch(() => undefined),
  ]);
  const project = dataOf(answer);
  const members = firstArray<Row>(project.members);
  const nobody = project.is_open ? 'none — open to everyone in the company' : 'none';
  const [start, end] = [formatProjectDate(project.start_date), formatProjectDate(project.end_date)];
  const namesOf = (list: unknown) =>
    firstArray<Row>(list)
      .map(({ name }) => name)
      .join(', ');
  const status = projectStatusLabel(project);
  return {
    text: lines(
      `Project: ${project.project_name}${when(project.project_key, (key) => ` (${key})`)}${ids({ project: project.project_id ?? id })}`,
      when(project.summary, (text) => `Summary: ${text}`),
      `Status: ${status} · ${project.priority ? `${priorityLabel(project.priority)} priority` : 'no priority'}`,
      `Lead: ${firstText(row(project.lead).name) || 'none'}`,
      `Dates: ${start || end ? `${start || '—'} → target ${end || '—'}` : 'not set'}`,
      when(namesOf(project.labels), (names) => `Labels: ${names}`),
      `Members (${members.length}): ${members.map((member) => memberText(member, project)).join(', ') || nobody}`,
      when(namesOf(project.teams), (names) => `Teams: ${names}`),
      tasks !== undefined && progressLine(dataOf(tasks)),
      `Created by ${firstText(row(project.created_by).name) || 'unknown'}${when(formatProjectDate(project.created_at), (date) => ` on ${date}`)}.`,
      `The user ${project.can_manage ? 'can' : "can't"} edit this project's settings.`,
      'Description (Markdown):',
      firstText(project.description) || '(no description)',
    ),
    summary: dotted(project.project_key, status),
  };
};

function taskLine(task: Row): string {
  const date = when(task.end_time, (time) => formatToolTime(String(time), 'shift', false));
  const namesOf = (list: unknown) =>
    firstArray<Row>(list)
      .map(({ name }) => name)
      .join(', ');
  const facts = dotted(
    PROJECT_STATUS_LABELS[String(task.status_key)] ?? task.status,
    when(task.task_priority, (priority) => `${priorityLabel(priority)} priority`),
    date && (task.is_overdue ? `OVERDUE, was due ${date}` : `due ${date}`),
    when(namesOf(task.assigned_members), (names) => `assigned to ${names}`) || 'unassigned',
    when(namesOf(task.labels), (names) => `labels ${names}`),
  );
  return `  - ${when(task.identifier, (key) => `${key} `)}"${task.title}" — ${facts}${ids({ task: task.id })}`;
}

const getProjectTasks: ToolExecutor = async ({ project_id, assignee, status, search }, { signal }) => {
  const filters = Object.entries({ assignee, status, search }).filter(([, value]) => value);
  const query = new URLSearchParams([
    ['per_page', '100'],
    ...filters.map(([name, value]) => [name, String(value)]),
  ]);
  const data = dataOf(
    await assistantGet(`${apiPath`/employee/projects/${String(project_id)}/tasks`}?${query}`, signal),
  );
  const tasks = firstArray<Row>(data.tasks);
  const total = row(data.pagination).total ?? tasks.length;
  const shown = tasks.slice(0, MOST_TASKS).map(taskLine);
  return {
    text: lines(
      `${firstText(row(data.project).project_name) || 'Project'} tasks (${total}):`,
      ...(shown.length > 0 ? shown : ['  (none)']),
    ),
    summary: counted(tasks.length, 'task'),
  };
};

const listLabels: ToolExecutor = async (_, { signal }) => {
  const data = dataOf(await assistantGet('/employee/task-labels', signal));
  const labels = firstArray<Row>(data.labels);
  const palette = firstArray<Row>(data.palette).map(({ name, hex }) => `${name} ${hex}`);
  const shown = labels.map(
    ({ id, name, color, task_count }) =>
      `  - ${name} (${color})${when(task_count, (count) => ` · ${count} tasks`)}${ids({ label: id })}`,
  );
  return {
    text: lines(
      `Labels (${labels.length}):`,
      ...(shown.length > 0 ? shown : ['  (none)']),
      palette.length > 0 && `Colours for new labels: ${palette.join(', ')}`,
    ),
    summary: counted(labels.length, 'label'),
  };
};

export const projectReadTools: Record<string, ToolExecutor> = {
  get_my_projects: getMyProjects,
  get_project_details: getProjectDetails,
  get_project_tasks: getProjectTasks,
  list_labels: listLabels,
};
