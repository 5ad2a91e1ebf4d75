/*
 * Brings together the server's history of a task and the log kept in local storage. Both go to
 * `timelineOf`, which falls back on the log while the server's entries are missing or empty.
 */
import { useAnswer } from '../../core/data/queries';
import type { Task, TaskMembers } from '../data/records';
import { useTaskActivityLog } from './log';
import { taskActivity } from './record';
import { TimelineList } from './TimelineList';
import { timelineOf } from './timeline';

/** What happened to a task, the latest first. */
export function TaskTimeline({ task, members = [] }: { task: Task; members?: TaskMembers['members'] }) {
  const { value: entries } = useAnswer(taskActivity(task.id));
  const log = useTaskActivityLog(task.id);
  return (
    <section className="mt-10 border-t border-line pt-6">
      <h2 className="text-base font-semibold">Activity</h2>
      <TimelineList items={timelineOf(task, { entries, log, members })} />
    </section>
  );
}
