/*
 * Chooses what fills the screen below the header: a project's overview, the trash, a project's
 * tasks or the user's own. The overview is returned early without the scrolling container; the
 * others share it, along with the line that says how many tasks are shown.
 */
import { Suspense } from 'react';
import { cn } from '../../core/controls';
import { loadBoard } from '../data/board/loading';
import { useProjectNews } from '../projects/use-project-news';
import { countFilters } from './filters';
import { ProjectPage, TaskTrash } from './places';
import { showProjectTasks, type TasksRoute } from './route';
import { totalOf } from './sections';
import { MyTasks, ProjectTasks } from './TaskLists';
import type { Lists } from './use-lists';
import { openComposer, useView } from './view';

interface ContentProps {
  route: TasksRoute;
  lists: Lists;
}

function Showing({ route: { project, search }, lists: { groups, loaded, total } }: ContentProps) {
  const isFiltered = useView((view) => countFilters(view, project) > 0);
  // The line is left out when nothing narrows the list and everything is loaded. With 12 tasks in
  // the groups out of a total of 80, it reads 'Showing 12 of 80 tasks'.
  if (!isFiltered && !search.trim() && total === loaded.length) return null;
  const shown = groups.reduce((sum, { tasks }) => sum + tasks.length, 0);
  return (
    <p className="pb-3 text-xs text-faint">
      Showing {shown} of {total} tasks
    </p>
  );
}

function Overview({ project, lists }: { project: number; lists: Lists }) {
  const { sections, projectTasks, loaded, total } = lists;
  // Uncounted is the part of the total that is not loaded: 80 in total with 50 loaded leaves 30.
  // The page receives these numbers only once the project's tasks are here.
  const progress = {
    total: totalOf(sections),
    uncounted: total - loaded.length,
    done: totalOf(sections, 'done'),
    inProgress: totalOf(sections, 'inProgress'),
  };
  return (
    <Suspense>
      <ProjectPage
        project={project}
        progress={projectTasks.isHere ? progress : undefined}
        onOpenTasks={() => showProjectTasks(project)}
        onCreateTask={() => openComposer()}
      />
    </Suspense>
  );
}

/** What lies below the header. */
export function TasksContent(props: ContentProps) {
  const { route, lists } = props;
  const { project, shows } = route;
  // Stands above the early return, because hooks must run in the same order on each render.
  useProjectNews(project);
  const isBarShown = useView(({ selection }) => selection.ids.size > 0);
  if (shows === 'overview' && project) return <Overview project={project} lists={lists} />;
  // The key on ProjectTasks gives each project a fresh instance, so component state such as the
  // row order is not carried over to another one.
  return (
    <div
      className={cn(
        'relative min-h-0 flex-1 scroll-y py-4 pr-4 pl-6 max-xl:pr-2 max-xl:pl-4',
        // The last rows can be scrolled out from under the bar.
        isBarShown && 'pb-22',
      )}
    >
      <Suspense>
        <Showing {...props} />
        {shows === 'trash' && <TaskTrash onRestored={loadBoard} />}
        {shows === 'tasks' && (project ? <ProjectTasks key={project} {...props} /> : <MyTasks {...props} />)}
      </Suspense>
    </div>
  );
}
