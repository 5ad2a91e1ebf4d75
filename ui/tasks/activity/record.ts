import { invalidate } from '../../core/data/queries';
import { listen } from '../../core/events';
import { getSessionEmployee } from '../../core/session';
import { taskService } from '../data/service';
import { activityOf, taskIdOf } from '../events';
import { type ActivityPart, appendTaskActivity } from './log';

const KEY = 'task activity';

/** The server's history of a task. */
export const taskActivity = (task: number) => ({
  queryKey: [KEY, task],
  queryFn: () => taskService.getTaskActivity(task),
});

/** Writes into the history of a task what the employee has done to it. */
export function recordTaskActivity(task: number, parts: ActivityPart[]): void {
  const { id, name, profile_image } = getSessionEmployee() ?? {};
  appendTaskActivity(task, { id, name: name || 'You', image: profile_image ?? '' }, parts);
  invalidate(KEY, task);
}

for (const event of ['pusher:task_updated', 'pusher:task_member_changed'] as const)
  listen(event, (detail) => invalidate(KEY, taskIdOf(detail)));

listen('pusher:new_activity', (event) => invalidate(KEY, activityOf(event).task));
