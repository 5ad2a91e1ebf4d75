/*
 * Describes projects, their tasks and the labels for the assistant. Each executor asks the project
 * or task service, and small helpers turn one record into one line, leaving out what isn't known.
 * Project and task ids are printed with the lines, because the detail and task tools need a
 * `project_id` to work on. Status and priority keys pass through shared label tables so that
 * projects and tasks are worded alike.
 */
import { CalendarDay } from '../../../core/time';
import { type Project, type ProjectSummary, projectService, type Task, taskService } from '../../../tasks';
import type { ToolExecutor, ToolExecutors } from '../executor';
import { counted, dotted, ids, joined, lines, when } from '../phrases';
import { reading } from '../request';
import { formatToolTime } from '../times';
import { firstText, TASK_STATUS_LABELS } from '../values';

/**
 * Serves tasks as well as projects: the task labels are taken over and one status is added that
 * they are extended with here.
 */
const PROJECT_STATUS_LABELS: Record<string, string> = { ...TASK_STATUS_LABELS, archived: 'Archived' };
/**
 * The stored key "moderate" is shown as "Medium"; a key that isn't listed is shown as it stands.
 */
const PRIORITY_LABELS: Record<string, string> = { low: 'Low', moderate: 'Medium', high: 'High' };
const MOST_TASKS = 60;

/** What the lists say of a project beyond its name. */
type ListedProject = ProjectSummary &
  Partial<Project> & { status_label?: string; is_lead?: boolean; is_creator?: boolean; is_member?: boolean };

const priorityLabel = (priority = ''): string => PRIORITY_LABELS[priority] ?? priority;

/**
 * A known key decides the label. The texts sent along with the project are used only when the key
 * is absent or not in the table.
 */
const projectStatusLabel = ({ status_key = '', status_label, status }: Partial<ListedProject>): string =>
  PROJECT_STATUS_LABELS[status_key] ?? firstText(status_label, status);

/**
 * The first ten characters are the day of an ISO timestamp, so the time and zone after them can't
 * shift it. An absent or unreadable date gives an empty string, which the callers leave out.
 */
function formatProjectDate(value = ''): string {
  const day = CalendarDay.parse(value.slice(0, 10));
  return day ? CalendarDay.format(day) : '';
}

/**
 * Either field may carry the word, so both are checked.
 */
const isArchived = ({ status_key, status }: ListedProject): boolean =>
  [status_key, status].includes('archived');

/**
 * Someone who both leads and created a project gets both remarks. Membership is mentioned only
 * when neither applies, as it would add little.
 */
function relationOf({ is_lead, is_creator, is_member }: ListedProject): string {
  const part = joined(', ', [is_lead && 'you lead it', is_creator && 'you created it']);
  return part || (is_member ? "you're a member" : '');
}

/**
 * The task count is compared with undefined so that a project with none still says "0 tasks". The
 * other facts vanish when empty, and with no facts the dash goes too.
 */
function projectLine(project: ListedProject): string {
  const facts = dotted(
    when(project.project_key, (key) => `key ${key}`),
    projectStatusLabel(project),
    when(project.priority, (priority) => `${priorityLabel(priority)} priority`),
    when(project.lead?.name, (name) => `lead ${name}`),
    when(formatProjectDate(project.end_date), (date) => `target ${date}`),
    project.task_count !== undefined && `${project.task_count} tasks`,
    relationOf(project),
  );
  const summary = when(project.summary, (text) => `\n      ${text}`);
  return `  - ${project.project_name}${when(facts, (text) => ` — ${text}`)}${summary}${ids({ project: project.project_id })}`;
}

const getMyProjects: ToolExecutor = async ({ scope }) => {
  const isCompany = scope === 'company';
  // The company request wraps its list in an object, while the employee's own request gives the
  // list itself.
  const projects: ListedProject[] = isCompany
    ? (await reading(projectService.getProjects({ scope: 'company', isQuiet: true }))).projects
    : await reading(projectService.getMyProjects());
  const open = projects.filter((project) => !isArchived(project));
  const archived = projects.filter(isArchived);
  const summary = counted(open.length, 'project');
  // Tests the whole list, not just the open ones. An employee whose projects are all archived
  // still gets their names, under a count of 0 open.
  if (projects.length === 0) {
    const text = isCompany
      ? 'The company has no projects yet.'
      : "The user isn't in any project yet (they can still create personal tasks with no project).";
    return { text, summary };
  }
  // Archived projects are counted here and later named on one line, without details. The summary
  // counts the open ones alone.
  const counts = `${open.length} open${archived.length ? `, ${archived.length} archived` : ''}`;
  return {
    text: lines(
      `${isCompany ? 'All company projects' : "The user's projects"} (${counts}):`,
      ...open.map(projectLine),
      when(archived.map(({ project_name }) => project_name).join(', '), (names) => `Archived: ${names}`),
    ),
    summary,
  };
};

/**
 * The default lets an absent list of labels, teams or assignees come out as an empty string, which
 * callers take as nothing to print.
 */
const namesOf = (list: readonly { name?: string }[] = []): string => list.map(({ name }) => name).join(', ');

/**
 * The lead and the creator are recognised by comparing ids, and one person can be both: "Ann (via
 * team) — lead — creator".
 */
function memberText(
  { name, employee_id, membership }: Project['members'][number],
  { lead, created_by }: Project,
): string {
  const team = membership === 'team' ? ' (via team)' : '';
  const isLead = lead?.employee_id === employee_id;
  return `${name}${team}${isLead ? ' — lead' : ''}${created_by?.id === employee_id ? ' — creator' : ''}`;
}

/**
 * `total` falls back to the number of tasks passed in. With 8 tasks and 3 done, 37.5 rounds to
 * "38% done"; with none the share is left out, which also avoids dividing by zero.
 */
function progressLine(tasks: readonly Task[], total = tasks.length): string {
  const count = (key: string) => tasks.filter(({ status_key }) => status_key === key).length;
  const done = count('done');
  const share = total > 0 ? ` (${Math.round((done / total) * 100)}% done)` : '';
  return `Tasks: ${total} total · ${done} done · ${count('in_progress')} in progress · ${count('todo')} to do${share}`;
}

const getProjectDetails: ToolExecutor = async ({ project_id }) => {
  const id = Number(project_id);
  // Both requests run at once. The tasks only feed the progress line, so their failure drops that
  // line, while a failure to load the project fails the call.
  const [project, page] = await Promise.all([
    reading(projectService.getProject(id)),
    reading(projectService.getProjectTasks(id, { per_page: 100 })).catch(() => undefined),
  ]);
  const { members, priority, created_by } = project;
  // Stands in when the member list is empty, and says so if the project is open to everyone in the
  // company.
  const nobody = project.is_open ? 'none — open to everyone in the company' : 'none';
  // One known date is enough to print the range, with a dash for the other. "not set" appears when
  // both are empty.
  const [start, end] = [formatProjectDate(project.start_date), formatProjectDate(project.end_date)];
  const status = projectStatusLabel(project);
  return {
    text: lines(
      `Project: ${project.project_name}${when(project.project_key, (key) => ` (${key})`)}${ids({ project: id })}`,
      when(project.summary, (text) => `Summary: ${text}`),
      `Status: ${status} · ${priority ? `${priorityLabel(priority)} priority` : 'no priority'}`,
      `Lead: ${project.lead?.name || 'none'}`,
      `Dates: ${start || end ? `${start || '—'} → target ${end || '—'}` : 'not set'}`,
      when(namesOf(project.labels), (names) => `Labels: ${names}`),
      `Members (${members.length}): ${members.map((member) => memberText(member, project)).join(', ') || nobody}`,
      when(namesOf(project.teams), (names) => `Teams: ${names}`),
      page && progressLine(page.tasks, page.total),
      `Created by ${created_by?.name || 'unknown'}${when(formatProjectDate(project.created_at), (date) => ` on ${date}`)}.`,
      `The user ${project.can_manage ? 'can' : "can't"} edit this project's settings.`,
      'Description (Markdown):',
      firstText(project.description) || '(no description)',
    ),
    summary: dotted(project.project_key, status),
  };
};

function taskLine(task: Task): string {
  // Without an end time this is an empty string, and the `&&` below passes it on for `dotted` to
  // drop, so no due date is claimed.
  const date = when(task.end_time, (time) => formatToolTime(time, 'shift', false));
  // The status label comes from the key alone; one that isn't in the table leaves the status out.
  // An empty list of assignees is stated as "unassigned" instead of being skipped.
  const facts = dotted(
    PROJECT_STATUS_LABELS[task.status_key ?? ''],
    when(task.task_priority, (priority) => `${priorityLabel(priority)} priority`),
    date && (task.is_overdue ? `OVERDUE, was due ${date}` : `due ${date}`),
    when(namesOf(task.assigned_members), (names) => `assigned to ${names}`) || 'unassigned',
    when(namesOf(task.labels), (names) => `labels ${names}`),
  );
  return `  - ${when(task.identifier, (key) => `${key} `)}"${task.title}" — ${facts}${ids({ task: task.id })}`;
}

const getProjectTasks: ToolExecutor = async ({ project_id, assignee, status, search }) => {
  const id = Number(project_id);
  // A blank status is sent as undefined, whereas a blank assignee or search goes as whatever
  // `firstText` returns.
  const { tasks, total } = await reading(
    projectService.getProjectTasks(id, {
      per_page: 100,
      assignee: firstText(assignee),
      search: firstText(search),
      status: firstText(status) || undefined,
    }),
  );
  // Up to 100 tasks are requested and at most 60 written out. The heading prefers the service's
  // total, and the summary counts the tasks received.
  const shown = tasks.slice(0, MOST_TASKS).map(taskLine);
  // The project's name is taken from the first task, so an empty list is headed "Project tasks"
  // and followed by "(none)".
  return {
    text: lines(
      `${tasks[0]?.project_name || 'Project'} tasks (${total ?? tasks.length}):`,
      ...(shown.length > 0 ? shown : ['  (none)']),
    ),
    summary: counted(tasks.length, 'task'),
  };
};

const listLabels: ToolExecutor = async () => {
  const { labels, palette } = await reading(taskService.getTaskLabels());
  const shown = labels.map((label) => {
    // The label type doesn't declare `task_count`, so it is added as optional by the cast. A label
    // without it shows no count, while zero is printed.
    const { id, name, color, task_count } = label as typeof label & { task_count?: number };
    return `  - ${name} (${color})${when(task_count, (count) => ` · ${count} tasks`)}${ids({ label: id })}`;
  });
  // The palette is given with its hex values next to the labels in use, and is left out when
  // empty.
  return {
    text: lines(
      `Labels (${labels.length}):`,
      ...(shown.length > 0 ? shown : ['  (none)']),
      palette.length > 0 &&
        `Colours for new labels: ${palette.map(({ name, hex }) => `${name} ${hex}`).join(', ')}`,
    ),
    summary: counted(labels.length, 'label'),
  };
};

/**
 * These keys must match the names the model calls. `satisfies` has the compiler check that the
 * values are executors.
 */
export const projectReadTools = {
  get_my_projects: getMyProjects,
  get_project_details: getProjectDetails,
  get_project_tasks: getProjectTasks,
  list_labels: listLabels,
} satisfies ToolExecutors;
