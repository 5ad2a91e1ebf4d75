/** What happened that concerns an employee, with what they have read of it. */
import type { Activity, Told } from '../demo/activities';
import { type Employee, known, type Records } from '../records';
import {
  type Body,
  type Context,
  type EmployeeContext,
  type Endpoints,
  found,
  page,
  Refusal,
} from '../server/endpoints';
import { serverTime } from '../time';
import { cardOf, readable } from './people';
import { employmentsOf } from './sign-in';

/**
 * Activities on a page when the request names no size.
 */
const PAGE = 13;

/**
 * Oldest first, as activities are appended. The filter makes a new array, so a caller may reorder
 * it without disturbing the records.
 */
const ofEmployee = (records: Records, employee: Employee) =>
  records.activities.filter((activity) => activity.employee === employee.id);

const unreadOf = (records: Records, employee: Employee) =>
  ofEmployee(records, employee).filter(({ read }) => !read).length;

function activityRecord(records: Records, { id, actor, title, message, data, read, at }: Activity): object {
  return {
    id,
    title,
    message: readable(records, message),
    actor: actor && cardOf(records, actor),
    data,
    is_read: read,
    created_at: serverTime(at),
  };
}

/** Brings the new count to wherever the person is signed in, also while in another workspace. */
function tellCount({ records, emit }: Context, employee: Employee): void {
  // The channel goes by person, not by employee, because one person can be employed in several
  // workspaces. The payload therefore has to say which workspace the count belongs to.
  emit(`private-workspace-user_${employee.person}`, 'cross_workspace_activity', {
    workspace_id: employee.workspace,
    unread_count: unreadOf(records, employee),
  });
}

/** Adds to the activity of an employee. */
export function tellOf(context: Context, told: Told): void {
  const { records, now, emit } = context;
  // Ids come from the one counter of the records. `read` and `at` stand after the spread, so a new
  // activity starts unread and dated now whatever was passed in.
  const activity = { id: ++records.lastId, ...told, read: false, at: now };
  // Stored before the count is told, because the count is taken from the records and has to
  // include this activity.
  records.activities.push(activity);
  emit(`private-activity.${told.employee}`, 'new_activity', { activity: activityRecord(records, activity) });
  tellCount(context, known(records.employees, told.employee));
}

/**
 * Changes the stored objects themselves, so the list has to hold activities from the records, not
 * copies. One count is sent for the whole list, even when it is empty.
 */
function setRead(context: EmployeeContext, activities: Activity[], read: boolean): void {
  for (const activity of activities) activity.read = read;
  tellCount(context, context.me);
}

/**
 * Compares by identity, so it too needs the stored objects. The records get a new array, and an
 * array taken from them earlier keeps the removed activities.
 */
function remove(context: EmployeeContext, activities: Activity[]): void {
  const { records, me } = context;
  records.activities = records.activities.filter((activity) => !activities.includes(activity));
  tellCount(context, me);
}

/** The named activities of the employee, and the names that stand for none. */
function chosen({ records, me }: EmployeeContext, { ids }: Body) {
  if (!Array.isArray(ids) || ids.length > 100) throw new Refusal(422, 'The ids must be a list of up to 100.');
  // Looks only among the employee's own activities, so the id of somebody else's is reported as
  // not found, like one that does not exist.
  const activities = ofEmployee(records, me).filter(({ id }) => ids.includes(id));
  // One match is enough to go on. An empty list matches nothing and ends here as well.
  if (activities.length === 0) throw new Refusal(404, 'Not found.');
  const known_ids = activities.map(({ id }) => id);
  return { activities, known_ids, not_found_ids: ids.filter((id) => !known_ids.includes(id)) };
}

/**
 * The first call fixes the flag and returns the handler, so both endpoints share one body.
 */
const bulkRead =
  (read: boolean) =>
  (context: EmployeeContext): object => {
    const { activities, known_ids: ids, not_found_ids } = chosen(context, context.body);
    setRead(context, activities, read);
    // The count is of activities found, including those that already were in the wanted state. For
    // ids [57, 1] where only 57 is the employee's, the reply has ids [57], not_found_ids [1] and
    // updated_count 1.
    return { status: true, data: { ids, not_found_ids, updated_count: ids.length } };
  };

export const activities: Endpoints<EmployeeContext> = {
  'GET /chat/activities': ({ records, me, query }) => {
    const newestFirst = ofEmployee(records, me).reverse();
    // A missing, zero or non-numeric `per_page` gives NaN or 0, and either falls back to the
    // default.
    const { data, ...pages } = page(newestFirst, query.page, Number(query.per_page) || PAGE);
    return {
      status: true,
      data: { data: data.map((activity) => activityRecord(records, activity)), ...pages },
    };
  },

  'GET /chat/activities/unread-count': ({ records, person, me }) => ({
    status: true,
    data: {
      unread_count: unreadOf(records, me),
      workspaces: employmentsOf(records, person).map((employee) => ({
        workspace_id: employee.workspace,
        unread_count: unreadOf(records, employee),
      })),
    },
  }),

  'POST /chat/activities/mark-all-read': (context) => {
    setRead(context, ofEmployee(context.records, context.me), true);
    return { status: true };
  },
  'POST /chat/activities/bulk-read': bulkRead(true),
  'POST /chat/activities/bulk-unread': bulkRead(false),
  'POST /chat/activities/bulk-delete': (context) => {
    const { activities, known_ids, not_found_ids } = chosen(context, context.body);
    remove(context, activities);
    return {
      status: true,
      data: { deleted_ids: known_ids, not_found_ids, deleted_count: known_ids.length },
    };
  },

  'POST /chat/activities/:id/read': (context) => {
    // The search is limited to the employee's own activities, so nobody can mark those of a
    // colleague by id.
    setRead(context, [found(ofEmployee(context.records, context.me), context.params.id)], true);
    return { status: true };
  },
  'DELETE /chat/activities/:id': (context) => {
    remove(context, [found(ofEmployee(context.records, context.me), context.params.id)]);
    return { status: true };
  },
};
