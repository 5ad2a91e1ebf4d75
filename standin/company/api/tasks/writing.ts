/** Making, changing and moving tasks. */
import { isStatus, newTask, type Project, type Task, taskChannel } from '../../demo/tasks';
import { type EmployeeContext, type Endpoints, invalid } from '../../server/endpoints';
import { fieldsOf } from './fields';
import { assign, chosenMembers, tellAssigned, unassign } from './members';
import { labelRecords, statusLabel, taskRecord } from './record';
import { assignable, mayCreateIn, projectNamed, taskNamed } from './rights';
import { note, tellUpdated } from './telling';
import { startTimer, stopTimers } from './timers';

/** The project that a task goes to; none for a personal task. */
function targetOf(context: EmployeeContext, id: unknown): Project | null {
  // Left out, null and empty all mean a personal task.
  if (id === null || id === undefined || id === '') return null;
  const project = projectNamed(context, id);
  // Those who may not see the project were already refused by projectNamed, so what fails here is
  // an archived one and the message fits.
  if (!mayCreateIn(project, context.me))
    throw invalid({ project_id: ['An archived project takes no new tasks.'] });
  return project;
}

/**
 * Key SV and number 37 make SV-37; without a key or a number there is no identifier.
 */
export const identifierOf = ({ key }: Project, number: number | null) =>
  key && number ? `${key}-${number}` : null;

/** Gives a task its place in a project, with a number and a chat there. */
function place({ records, me }: EmployeeContext, task: Task, project: Project | null): void {
  task.project = project?.id ?? null;
  // The counter goes up before it is read: after lastNumber 36 the task gets 37. Since it does not
  // go down when a task leaves, numbers are not given out again.
  task.number = project ? ++project.lastNumber : null;
  task.identifier = project && identifierOf(project, task.number);
  // A personal task gets no chat, and a task that already has one keeps it when it moves.
  if (!project || task.chat) return;
  task.chat = ++records.lastId;
  records.channels.push(taskChannel(task, me.workspace));
}

function create(context: EmployeeContext): object {
  const { records, me, now, body, emit } = context;
  const project = targetOf(context, body.project_id);
  const fields = fieldsOf(context, body);
  const chosen = chosenMembers(context, body.member_ids, { project: project?.id ?? null });
  const status = body.status ?? 'todo';
  // The last check before the task is made, so a refused status leaves no task behind and uses up
  // no number in the project.
  if (!isStatus(status)) throw invalid({ status: ['The selected status is invalid.'] });
  // The creator is put among the members even if not chosen; the set drops the double when they
  // chose themselves. The status is spread last and so wins over anything in the fields.
  const task = newTask({
    id: ++records.lastId,
    title: '',
    created: now,
    creator: me.id,
    members: [...new Set([me.id, ...chosen])],
    ...fields,
    status,
  });
  place(context, task, project);
  records.tasks.push(task);
  const timer = status === 'in_progress' ? startTimer(context, task) : null;
  // The company hears of a task in a project, but of a personal one just its creator.
  emit(project ? `private-task-assigned.${me.workspace}` : `private-user_${me.id}`, 'TaskCreated', {
    task_id: task.id,
    task_title: task.title,
  });
  tellAssigned(context, task, task.members);
  return { status: true, message: 'Task created.', data: { ...taskRecord(context, task), timer } };
}

/**
 * The stored keys differ from the words shown: moderate reads as Medium.
 */
const PRIORITIES = { high: 'High', moderate: 'Medium', low: 'Low' };

/** What the history says of the difference. */
function differences({ records }: EmployeeContext, before: Task, task: Task): string[] {
  // Gives a list of one message or none, so that the result below can be spread together without
  // gaps.
  const said = (isOther: boolean, message: string) => (isOther ? [message] : []);
  const dateChange = (name: string, from: Date | null, to: Date | null) =>
    said(from?.getTime() !== to?.getTime(), `${to ? 'changed' : 'cleared'} the ${name} date`);
  // Names the labels in ids that the others lack, and is called both ways round. From Bug and
  // Firmware to Radio it says “added label Radio” and then “removed labels Bug, Firmware”.
  const labels = (verb: string, ids: number[], others: number[]) => {
    const names = labelRecords(
      records,
      ids.filter((id) => !others.includes(id)),
    ).map(({ name }) => name);
    return said(names.length > 0, `${verb} label${names.length > 1 ? 's' : ''} ${names.join(', ')}`);
  };
  return [
    ...said(before.title !== task.title, `renamed the task to “${task.title}”`),
    ...said(before.description !== task.description, 'updated the description'),
    ...said(
      before.priority !== task.priority,
      task.priority ? `set priority to ${PRIORITIES[task.priority]}` : 'removed the priority',
    ),
    ...dateChange('start', before.start, task.start),
    ...dateChange('due', before.due, task.due),
    ...labels('added', task.labels, before.labels),
    ...labels('removed', before.labels, task.labels),
  ];
}

/** Takes a task to another project, or out of all of them; anyone who cannot work on it there leaves it. */
function move(context: EmployeeContext, task: Task, project: Project | null): void {
  const { me } = context;
  const { people } = project ? assignable(context, project) : { people: [me.id] };
  // Worked out in full before anyone is taken off, so the loop does not depend on what unassign
  // does to the members.
  const gone = task.members.filter((id) => !people.includes(id));
  for (const id of gone) unassign(context, task, id);
  // The sender becomes the sole member even if they were none before; tell takes the first member
  // for the channel of a personal task.
  if (!project) Object.assign(task, { members: [me.id], followers: [] });
  place(context, task, project);
  note(context, task, 'moved', [project ? `moved the task to ${project.name}` : 'made the task personal']);
}

function update(context: EmployeeContext): object {
  const { body } = context;
  const task = taskNamed(context, 'can_edit');
  // A project_id left out means no move, whereas null means out of the project. In project 41 both
  // 41 and "41" change nothing, and null or an empty text makes the task personal.
  const isMoved = 'project_id' in body && (Number(body.project_id) || null) !== task.project;
  const project = isMoved ? targetOf(context, body.project_id) : null;
  const fields = fieldsOf(context, body, task);
  // New members are checked against the project that the task is going to, not the one it leaves.
  const place = { project: isMoved ? (project?.id ?? null) : task.project };
  const added = chosenMembers(context, body.member_ids, place);

  // A copy, because the task itself is changed below, while the history and the choice of channel
  // need the old values.
  const before = { ...task };
  if (isMoved) move(context, task, project);
  Object.assign(task, fields);
  // A move is not among the differences, as it has its own note; a request that does nothing else
  // gives no messages here, which is why isMoved is asked for separately below.
  const messages = differences(context, before, task);
  note(context, task, 'updated', messages);
  // The boards of those who lose the task hear of it as well.
  if (messages.length || isMoved) tellUpdated(context, before.project === null ? task : before);
  assign(context, task, added);
  return { status: true, message: 'Task updated.', data: taskRecord(context, task) };
}

/** A task that is worked on again may stand on an invoice that somebody else relies on. */
function warningsOf({ records }: EmployeeContext, task: Task): object[] {
  // Any status other than draft and rejected counts as committed. The result is a warning that
  // goes along with the answer; the change of status stands.
  const isBilled = records.invoices.some(
    ({ status, items }) =>
      !['draft', 'rejected'].includes(status) && items.some(({ task_id }) => task_id === task.id),
  );
  return isBilled ? [{ message: 'This task is on a committed invoice.' }] : [];
}

function changeStatus(context: EmployeeContext): object {
  const { me, body } = context;
  const task = taskNamed(context, 'can_edit');
  const { status } = body;
  if (!isStatus(status)) throw invalid({ status: ['The selected status is invalid.'] });
  const before = task.status;
  task.status = status;
  if (before !== status) {
    note(context, task, 'status_changed', [`changed status to ${statusLabel(status)}`]);
    tellUpdated(context, task);
  }
  // Timers are seen to even if the status stays the same, so asking again for in_progress after a
  // check-in starts the sender's clock. Any other status stops the timers of everybody on the
  // task.
  if (status !== 'in_progress') stopTimers(context, task);
  // A creator or a colleague of the project may change the status without being assigned, and then
  // no time is counted for them.
  const timer = status === 'in_progress' && task.members.includes(me.id) ? startTimer(context, task) : null;
  const warnings = before === 'done' && status !== 'done' ? warningsOf(context, task) : [];
  return {
    status: true,
    message: 'Status changed.',
    data: { ...taskRecord(context, task), timer },
    warnings,
  };
}

export const writing: Endpoints<EmployeeContext> = {
  'POST /tasks/create': create,
  'PUT /tasks/:id': update,
  'POST /tasks/:id/status': changeStatus,
};
