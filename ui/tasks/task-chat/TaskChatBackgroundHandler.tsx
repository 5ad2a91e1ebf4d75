/*
 * Renders nothing; while it is mounted, its effects tie the tasks store to events and notices of
 * the rest of the app. Changes of the store pass through `tell`, which sends on the unread count
 * only when it is known and has changed. The board is loaded from here once an employee with a
 * company is there.
 */
import { useEffect } from 'react';
import { draftOfTask } from '../../chat';
import { invalidate } from '../../core/data/queries';
import { fire, listen } from '../../core/events';
import { answerNotices } from '../../core/notifications';
import { getSessionEmployee, useAuthContext } from '../../core/session';
import { loadBoard } from '../data/board/loading';
import { type TasksState, unreadTotal } from '../data/board/state';
import { tasksStore } from '../data/board/store';
import { followTaskChats } from '../data/board/unread';
import { offerText } from '../detail/offer-text';
import { taskIdOf } from '../events';

/** Nothing until the tasks are here. */
const countIn = (state: TasksState): number | undefined =>
  state.board === 'loaded' ? unreadTotal(state) : undefined;

/** Follows the chats of the employee's tasks, whichever screen is open. */
export function TaskChatBackgroundHandler() {
  const { id, company_id } = useAuthContext().employee ?? {};

  useEffect(followTaskChats, []);
  useEffect(() => listen('pusher:task_member_changed', () => invalidate('task-chat')), []);
  useEffect(
    () =>
      listen('pusher:task_deleted', (event) => {
        // Compared as text, so that 5 and "5" are one person; whoever deleted the task is offered
        // nothing.
        const isOwn = String(event.deleted_by?.id) === String(getSessionEmployee()?.id);
        if (!isOwn) offerText(draftOfTask(taskIdOf(event)), event.task_title);
      }),
    [],
  );

  useEffect(() => {
    answerNotices({
      countUnreadInTasks: () => countIn(tasksStore.getState()),
      nameOfTask: (id) => tasksStore.getState().tasks.get(Number(id))?.identifier,
    });
    const tell = (state: TasksState, before?: TasksState) => {
      const count = countIn(state);
      // From 3 to 3 nothing is fired; from a board that is not loaded (undefined) to 0, the 0 is.
      if (count !== undefined && count !== (before && countIn(before)))
        fire('tasks:unread-count-update', { count });
    };
    // The board may have had them loaded before.
    tell(tasksStore.getState());
    return tasksStore.subscribe(tell);
  }, []);

  useEffect(() => {
    // A board in any other state is left as it is, also when the company changes.
    if (id && company_id && tasksStore.getState().board === 'waiting') void loadBoard();
  }, [id, company_id]);

  return null;
}
