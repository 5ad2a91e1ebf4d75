/*
 * Tells the employee by toast when the open project is deleted or when they are removed from it.
 * The hook drops events about other projects and passes the rest to hear, which refreshes the
 * tasks except after a deletion; then the hook arranges to leave for the task list instead.
 */
import { useEffect } from 'react';
import { TIMINGS } from '../../core/config';
import { RecentKeys } from '../../core/data/recent-keys';
import { listen } from '../../core/events';
import { getSessionEmployee } from '../../core/session';
import { toast } from '../../core/toast';
import { afterTyping } from '../../core/window/after-typing';
import { navigate } from '../../core/window/navigation';
import { refreshTasks } from '../data/board/loading';
import { isDeletion, projectOf } from '../data/projects';
import type { ProjectEvent } from '../events';

/** Everybody hears who was removed, and those who were by a notice of their own as well. */
const told = new RecentKeys(TIMINGS.NOTIFICATION_DEDUP_WINDOW);

/**
 * A member_removed event counts without a look at any id. For members_changed the list of removed
 * ids decides, compared as numbers, so "101" matches 101.
 */
function isAboutOneself({ event, removed_employee_ids = [] }: ProjectEvent): boolean {
  const me = Number(getSessionEmployee()?.id);
  return (
    event === 'project.member_removed' ||
    (event === 'project.members_changed' && removed_employee_ids.some((id) => Number(id) === me))
  );
}

function hear(event: ProjectEvent): void {
  const { project, message } = event;
  if (isDeletion(event)) {
    toast.info('Project deleted', `${event.project_title ?? 'This project'} was deleted.`);
    return;
  }
  if (isAboutOneself(event) && !told.isRepeat(`${projectOf(event)}`)) {
    const name = project?.title ?? event.project_name ?? 'this project';
    toast.info('Removed from project', message ?? `You're no longer a member of ${name}.`);
  }
  refreshTasks();
}

/** Follows what others do to the project that is open, whichever of its pages shows. */
export function useProjectNews(open: number | undefined): void {
  useEffect(() => {
    const ends = [
      listen('pusher:project_event', (event) => {
        if (projectOf(event) !== open) return;
        hear(event);
        if (isDeletion(event)) ends.push(afterTyping(() => navigate('/tasks')));
      }),
    ];
    // The list is read only when the effect ends, so a navigation added after a deletion is ended
    // along with the listener.
    return () => {
      for (const end of ends) end();
    };
  }, [open]);
}
