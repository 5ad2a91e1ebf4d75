/** Who works on a task. */

import { invalidate } from '../../../core/data/queries';
import { listen } from '../../../core/events';
import type { PersonOption } from '../../../core/people';
import { withErrorToast } from '../../../core/request';
import { taskIdOf } from '../../events';
import { memberOf } from '../people';
import type { Task, TaskMembers } from '../records';
import { taskService } from '../service';
import { type Change, taskChanged } from './state';
import { changeOptimistically, mergeResponse } from './store';

const KEY = 'task members';

/** The members of a task, with those who can become one. The task's own record takes them over. */
export const taskMembers = (id: number) => ({
  queryKey: [KEY, id],
  async queryFn(): Promise<TaskMembers> {
    const request = taskService.getTaskMembers(id);
    await mergeResponse(request, ({ members }) =>
      taskChanged(id, members ? { assigned_members: members } : {}),
    );
    return request;
  },
});

export const invalidateMembers = (task: number): void => invalidate(KEY, task);

// Who can be assigned also changes with the project.
for (const event of ['pusher:task_member_changed', 'pusher:task_updated'] as const)
  listen(event, (detail) => invalidateMembers(taskIdOf(detail)));

const memberChanged =
  (id: number, person: PersonOption, isMember: boolean): Change =>
  (state) => {
    const members = state.tasks.get(id)?.assigned_members ?? [];
    const others = members.filter(({ employee_id }) => Number(employee_id) !== person.id);
    return taskChanged(id, { assigned_members: isMember ? [...others, memberOf(person)] : others })(state);
  };

/** Assigns a person to a task or takes them off it. Returns whether the server accepted it. */
export async function changeTaskMember(
  { id }: Task,
  person: PersonOption,
  isMember: boolean,
): Promise<boolean> {
  const send = isMember ? taskService.addTaskMember : taskService.removeTaskMember;
  const isDone = await changeOptimistically(id, memberChanged(id, person, isMember), () =>
    withErrorToast("Couldn't update assignees", send(id, person.id)),
  );
  if (isDone) invalidateMembers(id);
  return isDone;
}
