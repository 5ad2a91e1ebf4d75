/** The projects of a company, and the tasks of one. */
import { ICON_COLOURS, ICONS, type Task } from '../../demo/tasks';
import { type EmployeeContext, type Endpoints, page } from '../../server/endpoints';
import { activityRecords, isStatusNamed, taskRecord, unreadCounts } from '../tasks/record';
import { belongs, maySeeProject, projectNamed } from '../tasks/rights';
import { projectRecord, projectSummary } from './record';

/**
 * Tasks on a page if the request does not say how many.
 */
const PAGE = 20;

const ofCompany = ({ records, me }: EmployeeContext) =>
  records.projects.filter(({ workspace }) => workspace === me.workspace);

export const mayCreateProjects = ({ me }: EmployeeContext): boolean => me.role === 'manager';

/**
 * The choices may overlap: for employee 101, a task of 101 and 103 matches both me and others,
 * while one without members matches only unassigned.
 */
const ASSIGNEES: Record<string, (members: number[], me: number) => boolean> = {
  me: (members, me) => members.includes(me),
  others: (members, me) => members.some((id) => id !== me),
  unassigned: (members) => members.length === 0,
};

function isWanted({ me, query }: EmployeeContext, { status, title, identifier, members }: Task): boolean {
  const words = (query.search ?? '').trim().toLowerCase();
  // All three conditions must hold, and each passes if its parameter is missing. An assignee value
  // not in the table gives undefined, which becomes true, so it does not filter. Every text
  // includes an empty search.
  return (
    (!query.status || isStatusNamed(status, query.status)) &&
    (ASSIGNEES[query.assignee ?? '']?.(members, me.id) ?? true) &&
    `${identifier ?? ''} ${title}`.toLowerCase().includes(words)
  );
}

export const reading: Endpoints<EmployeeContext> = {
  'GET /get-projects': (context) => {
    const projects = ofCompany(context).map((project) => projectSummary(context, project));
    // Only a request for choosing a project for a new task hides those that take none; otherwise
    // the whole list is returned.
    const isForTasks = context.query.for === 'task_create';
    return {
      status: true,
      data: projects.filter(({ can_create_tasks }) => can_create_tasks || !isForTasks),
      meta: { can_create_projects: mayCreateProjects(context) },
    };
  },

  'GET /projects/mine': (context) => ({
    status: true,
    data: ofCompany(context)
      .filter((project) => maySeeProject(project, context.me) && belongs(project, context.me))
      .map((project) => projectSummary(context, project)),
  }),

  'GET /projects/options': () => ({
    status: true,
    data: {
      icons: ICONS,
      icon_colors: ICON_COLOURS,
      default_icon: ICONS[0],
      default_icon_color: ICON_COLOURS[0],
    },
  }),

  'GET /projects/:id': (context) => ({
    status: true,
    data: projectRecord(context, projectNamed(context, context.params.id)),
  }),

  'GET /projects/:id/activity': (context) =>
    activityRecords(context, projectNamed(context, context.params.id).history),

  'GET /projects/:id/tasks': (context) => {
    const { records, query } = context;
    // Resolved first, so a project that projectNamed refuses ends the request before any task is
    // read.
    const project = projectNamed(context, context.params.id);
    // filter makes a new array, so sorting it, newest first, leaves the order of records.tasks
    // alone.
    const tasks = records.tasks
      .filter((task) => task.project === project.id && isWanted(context, task))
      .sort((one, other) => other.created.getTime() - one.created.getTime());
    // Filtering comes before paging, so the page figures count the matching tasks only. A per_page
    // that is missing, 0 or no number falls back to 20.
    const { data, ...pagination } = page(tasks, query.page, Number(query.per_page) || PAGE);
    // Worked out once and handed to each task's record, instead of being counted again for every
    // row.
    const unread = unreadCounts(context);
    return {
      status: true,
      data: {
        tasks: data.map((task) => taskRecord(context, task, unread)),
        pagination,
        project: projectSummary(context, project),
      },
    };
  },
};
