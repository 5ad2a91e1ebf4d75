/*
 * Answers requests for colleagues, the task board, creating and moving tasks, and writing in a
 * task's chat. Handlers work directly on the shared `records`, draw new ids from its `lastId`
 * counter and announce changes through `emit` on a channel of the workspace. Tasks leave through
 * `taskRecord`, which shows them from the viewpoint of the asking employee. A task's channel is
 * created when its first message is sent.
 */
import { assignmentOf } from '../demo/activities';
import { type Channel, newChannel } from '../demo/channels';
import { isStatus, labels, type Task } from '../demo/tasks';
import { type Employee, known, type Records } from '../records';
import { type EmployeeContext, type Endpoints, found, invalid, texts } from '../server/endpoints';
import { instantOf, serverTime, wallClock } from '../time';
import { tellOf } from './activities';
import { chatOfGroup, contentOf, messageRecord, writeMessage } from './chat';
import { colleaguesOf } from './people';

function taskRecord(records: Records, me: Employee, now: Date, task: Task): object {
  // The project comes from the prefix of the identifier: `GF-118` belongs to the project with key
  // `GF`. The dash keeps `GF` from matching `GFX-1`. Without an identifier there is no match, and
  // the task counts as personal.
  const project = records.projects.find(({ key }) => task.identifier?.startsWith(`${key}-`));
  // A deadline counts as a day in the employee's time zone, ending at 18:00 whatever time is
  // stored. A task due on 3 March turns overdue just after 18:00 on that day, and a finished one
  // is not overdue.
  const due = task.due && wallClock(task.due, me.shift.time_zone);
  const overdue =
    task.status !== 'done' && due !== null && instantOf(due.date, '18:00:00', me.shift.time_zone) < now;
  return {
    id: task.id,
    identifier: task.identifier,
    title: task.title,
    status_key: task.status,
    task_priority: task.priority,
    end_time: due && `${due.date} 18:00:00`,
    isExpired: overdue,
    is_overdue: overdue,
    created_at: serverTime(task.created),
    is_personal: !project,
    project_id: project?.id ?? null,
    project_key: project?.key,
    project_name: project?.name,
    assigned_members: task.members.map((id) => {
      const { name, picture } = known(records.people, known(records.employees, id).person);
      return { employee_id: id, name, profile_image: picture };
    }),
    labels: labels.filter(({ name }) => task.labels.includes(name)),
    unread_chat_count: task.unread,
  };
}

/** The channel in which a task is talked about, by whoever works on it at the time. */
function taskChat({ records, me }: EmployeeContext, task: Task): Channel {
  // Looked up by the task's id, so later messages land in the channel that the first one created.
  const before = records.channels.find((channel) => channel.task === task.id);
  if (before) return before;
  const channel = newChannel(++records.lastId, `Task: ${task.title}`, task.members[0] ?? me.id, [], {
    workspace: me.workspace,
    task: task.id,
  });
  // The channel starts with an empty list, and this getter replaces it with the task's current
  // members, even after `task.members` is replaced by another array. There is no setter, so
  // assigning to `channel.members` throws.
  Object.defineProperty(channel, 'members', { get: () => task.members });
  records.channels.push(channel);
  return channel;
}

export const tasks: Endpoints<EmployeeContext> = {
  'GET /company-employees': ({ records, me }) => ({
    success: true,
    data: colleaguesOf(records, me).map(({ id, person, designation }) => {
      const { name, email, picture } = known(records.people, person);
      return { id, name, email, profile_image: picture, job_title: designation };
    }),
  }),

  'GET /tasks/board': ({ records, me, now }) => {
    // A column holds the tasks in one status that the asking employee is a member of, so two
    // colleagues can see different boards.
    const column = (status: Task['status']) =>
      records.tasks
        .filter((task) => task.status === status && task.members.includes(me.id))
        .map((task) => taskRecord(records, me, now, task));
    return {
      status: true,
      data: { todo: column('todo'), in_progress: column('in_progress'), done: column('done') },
    };
  },

  'POST /tasks/create': (context) => {
    const { records, person, me, now, body, emit } = context;
    const { title } = texts(body, 'title');
    // Anything but an array counts as nobody else; the creator is added below.
    const members = Array.isArray(body.member_ids) ? body.member_ids.map(Number) : [];
    // The creator comes first and duplicates are dropped: employee 7 sending [9, 7, 9] gives [7,
    // 9]. `found` checks every id against the colleagues while the object is built, so an id it
    // refuses leaves no task in the list.
    const task: Task = {
      id: ++records.lastId,
      identifier: null,
      title,
      status: 'todo',
      priority: null,
      due: null,
      created: now,
      members: [...new Set([me.id, ...members])].filter((id) => found(colleaguesOf(records, me), id)),
      labels: [],
      unread: 0,
    };
    records.tasks.push(task);
    const told = { task_id: task.id, task_title: title };
    emit(`private-task-assigned.${me.workspace}`, 'TaskCreated', told);
    // The creation was announced once above. Here every other member causes an event of their own
    // and gets a notification, while the creator is not told of their own task.
    for (const member of task.members.filter((id) => id !== me.id)) {
      emit(`private-task-assigned.${me.workspace}`, 'TaskAssigned', told);
      tellOf(context, assignmentOf(task, member, me.id, person.name));
    }
    return { status: true, data: taskRecord(records, me, now, task) };
  },

  'POST /tasks/:id/status': ({ records, person, me, body, params, emit }) => {
    const task = found(records.tasks, params.id);
    const { status } = texts(body, 'status');
    // Checked before the assignment, so an unknown status leaves the task as it was and sends no
    // event.
    if (!isStatus(status)) throw invalid({ status: ['The selected status is invalid.'] });
    task.status = status;
    emit(`private-task-assigned.${me.workspace}`, 'task.updated', {
      task_id: task.id,
      updated_by: { id: me.id, name: person.name },
    });
    return { status: true, data: {} };
  },

  'POST /tasks/:id/chat/send': (context) => {
    const { records, me, body, params } = context;
    // The first message to a task creates its channel on the way; later ones reuse it.
    const chat = chatOfGroup(taskChat(context, found(records.tasks, params.id)));
    const message = writeMessage(context, chat, contentOf(body));
    return { status: true, data: messageRecord(records, message, me.id) };
  },
};
