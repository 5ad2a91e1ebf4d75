/** Deleted tasks, which can be brought back for a while. */
import type { TrashEntry } from '../../demo/tasks';
import { type EmployeeContext, type Endpoints, found } from '../../server/endpoints';
import { minutesAfter, serverTime } from '../../time';
import { tellOf } from '../activities';
import { cardOf, colleaguesOf } from '../people';
import { maySeeTask, rightsOn, taskNamed } from './rights';
import { note, notify, tell } from './telling';
import { stopTimers } from './timers';

const RETENTION_DAYS = 30;
/**
 * 30 days make 43,200 minutes: what is deleted on 1 March at 09:00 UTC can be brought back until
 * 31 March at 09:00 UTC. The time is worked out anew from the deletion, not stored with the entry.
 */
const purgeTime = ({ at }: TrashEntry) => minutesAfter(at, RETENTION_DAYS * 24 * 60);

/** What the employee may bring back, the latest first. */
const trashOf = ({ records, me, now }: EmployeeContext): TrashEntry[] =>
  records.trash
    .filter(
      (entry) =>
        purgeTime(entry) > now &&
        maySeeTask(records, me, entry.task) &&
        (entry.by === me.id || rightsOn(records, me, entry.task).can_delete),
    )
    .sort((one, other) => other.at.getTime() - one.at.getTime());

/**
 * Listing and restoring both go through trashOf, so an entry that is not listed for somebody
 * cannot be restored by them either.
 */
export const trash: Endpoints<EmployeeContext> = {
  'GET /tasks/trash': (context) => ({
    status: true,
    data: {
      retention_days: RETENTION_DAYS,
      tasks: trashOf(context).map((entry) => {
        const { id, identifier, title, status } = entry.task;
        const { id: by, name } = cardOf(context.records, entry.by);
        return {
          id: entry.id,
          task_id: id,
          identifier,
          title,
          status: { status_key: status },
          deleted_at: serverTime(entry.at),
          deleted_by: { id: by, name },
          purge_after: serverTime(purgeTime(entry)),
        };
      }),
    },
  }),

  'POST /tasks/trash/:id/restore': (context) => {
    const { records, me } = context;
    // The id is that of the trash entry, not of the task. An entry that is too old, already
    // restored or not the sender's to restore is not found.
    const entry = found(trashOf(context), context.params.id);
    const { task } = entry;
    const colleagues = colleaguesOf(records, me).map(({ id }) => id);
    // Members who are no longer colleagues are left out: if one of three has gone, two remain and
    // skipped_items is 1.
    const gone = task.members.filter((id) => !colleagues.includes(id));
    task.members = task.members.filter((id) => !gone.includes(id));
    records.trash = records.trash.filter((other) => other !== entry);
    // The same task object goes back, and with it the history, timers and chat it had when
    // deleted.
    records.tasks.push(task);
    note(context, task, 'restored', ['restored the task']);
    // The set tells the sender once, whether or not they are a member.
    for (const employee of new Set([me.id, ...task.members]))
      notify(context, employee, 'task.restored', { task_id: task.id, task_title: task.title });
    return {
      status: true,
      message: gone.length ? 'Task restored without those who have left.' : 'Task restored.',
      data: { task_id: task.id, skipped_items: gone.length },
    };
  },

  'DELETE /tasks/:id': (context) => {
    const { records, me, person, now } = context;
    // Has to come before the removal, since taskNamed searches the tasks that are not in the
    // trash.
    const task = taskNamed(context, 'can_delete');
    // A timer left running would go on counting in the trash, where startTimer does not look for
    // timers to stop.
    stopTimers(context, task);
    records.tasks = records.tasks.filter((other) => other !== task);
    // The entry gets an id of its own from the counter that tasks and timers share.
    records.trash.push({ id: ++records.lastId, task, at: now, by: me.id });
    note(context, task, 'deleted', ['deleted the task']);
    tell(context, task, 'task.deleted', {
      task_title: task.title,
      deleted_by: { id: me.id, name: person.name },
    });
    for (const employee of task.members.filter((id) => id !== me.id))
      tellOf(context, {
        employee,
        actor: me.id,
        title: `${person.name} deleted a task`,
        message: task.identifier ? `${task.identifier} ${task.title}` : task.title,
        data: { type: 'task_deleted', task_id: task.id },
      });
    return { status: true, message: 'Task moved to the trash.' };
  },
};
