/** The tasks of an employee by status, and single ones. */
import type { Status } from '../../demo/tasks';
import { type EmployeeContext, type Endpoints, page } from '../../server/endpoints';
import { activityRecords, taskRecord, unreadCounts } from './record';
import { taskNamed } from './rights';

/**
 * Tasks per column and page when the request names no size.
 */
const PAGE = 20;
/** By their names in the answer, of which one is that of an older status. */
const COLUMNS: Record<string, Status> = {
  todo: 'todo',
  in_progress: 'in_progress',
  done: 'done',
  rejected: 'canceled',
};

/**
 * Builds the columns as a list, then turns them into three objects keyed by column name. Unread
 * messages are counted once and handed to each task's record.
 */
function board(context: EmployeeContext): object {
  const { records, me, query } = context;
  const unread = unreadCounts(context);
  const columns = Object.entries(COLUMNS).map(([key, status]) => {
    // Filtering makes a new array, so sorting by newest does not disturb the order in
    // `records.tasks`.
    const tasks = records.tasks
      .filter((task) => task.status === status && task.members.includes(me.id))
      .sort((one, other) => other.created.getTime() - one.created.getTime());
    // With a status in the query the other columns come without tasks, but keep their totals, so
    // the counts stay complete. The query uses the column's name: `rejected`, not `canceled`.
    const isWanted = !query.status || query.status === key;
    const { data, current_page, last_page, total } = page(tasks, query.page, Number(query.per_page) || PAGE);
    return {
      key,
      tasks: isWanted ? data.map((task) => taskRecord(context, task, unread)) : [],
      pagination: { current_page, has_more: current_page < last_page, total },
    };
  });
  const byStatus = <Value>(pick: (column: (typeof columns)[number]) => Value) =>
    Object.fromEntries(columns.map((column) => [column.key, pick(column)]));
  return {
    status: true,
    data: byStatus(({ tasks }) => tasks),
    pagination: byStatus(({ pagination }) => pagination),
    counts: byStatus(({ pagination }) => pagination.total),
  };
}

export const reading: Endpoints<EmployeeContext> = {
  'GET /tasks/board': board,

  'GET /tasks/:id': (context) => {
    // `taskRecord` gets no counts here and works them out itself.
    const task = taskNamed(context);
    return { status: true, data: taskRecord(context, task) };
  },

  'GET /tasks/:id/activity': (context) => activityRecords(context, taskNamed(context).history),
};
