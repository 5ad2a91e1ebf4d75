import { Suspense } from 'react';
import { FailedState, Loading, Skeleton } from '../../core/controls';
import { useAnswer } from '../../core/queries';
import { loadBoard, loadProjectTasks, PROJECT_TASKS } from '../data/board/loading';
import { useTasks } from '../data/board/store';
import { priorityLabels, statusLabels, taskDisplayId, toUiStatus } from '../data/status';
import { PriorityIcon, StatusIcon } from '../glyphs';
import { useProjectNews } from '../projects/use-project-news';
import { DEFAULT_DISPLAY } from './display';
import { useOpenTask } from './open-task';
import { ProjectPage, TaskTrash } from './places';
import { showProject, useTasksRoute } from './route';
import { groupsOf, sectionsOf, totalOf } from './sections';
import { NO_FILTERS, openComposer, useView } from './view';

/** The tasks of a project are loaded for its list and for its progress. */
const projectTasks = (project: number | undefined) => ({
  queryKey: [...PROJECT_TASKS, project],
  queryFn: () => loadProjectTasks(project ?? 0).then(() => true),
  enabled: project !== undefined,
});

function Overview({ project }: { project: number }) {
  const { loading } = useAnswer(projectTasks(project));
  const tasks = useTasks((now) => now);
  const sections = sectionsOf(tasks, { project, search: '', filters: NO_FILTERS, display: DEFAULT_DISPLAY });
  const progress = {
    total: totalOf(sections),
    done: totalOf(sections, 'done'),
    inProgress: totalOf(sections, 'inProgress'),
  };
  return (
    <ProjectPage
      project={project}
      progress={loading && !progress.total ? undefined : progress}
      onOpenTasks={() => showProject(project, '/tasks')}
      onCreateTask={() => openComposer()}
    />
  );
}

function useSections() {
  const { project, search } = useTasksRoute();
  const { filters, display } = useView((view) => view);
  const state = useTasks((now) => now);
  return sectionsOf(state, { project, search, filters, display });
}

function List() {
  const { project } = useTasksRoute();
  const { tab, display } = useView((view) => view);
  const board = useTasks((now) => now.board);
  const tasks = useAnswer(projectTasks(project));
  const openTask = useOpenTask();
  const groups = groupsOf(useSections(), { tab, display });
  const isLoading = project ? tasks.loading : board === 'waiting' || board === 'loading';
  if (!project && board === 'failed')
    return <FailedState title="Couldn't load your tasks" onRetry={loadBoard} retryLabel="Try again" />;
  if (isLoading)
    return (
      <Loading>
        <Skeleton className="h-40" />
      </Loading>
    );
  return groups.map((group) => (
    <section key={group.priority} aria-label={priorityLabels[group.priority]}>
      <h2 className="flex h-9 items-center gap-2 bg-sunken px-3 text-sm font-medium">
        <PriorityIcon priority={group.priority === 'none' ? undefined : group.priority} />
        {priorityLabels[group.priority]}
      </h2>
      {group.tasks.map((task) => (
        <button
          key={task.id}
          type="button"
          onClick={() => openTask(task)}
          className="flex h-10 w-full items-center gap-2.5 px-3 text-left hover:bg-hover"
        >
          <span className="w-16 text-xs text-faint">{taskDisplayId(task)}</span>
          <span title={statusLabels[toUiStatus(task)]}>
            <StatusIcon status={toUiStatus(task)} />
          </span>
          <span className="truncate">{task.title}</span>
        </button>
      ))}
    </section>
  ));
}

export function TasksContent() {
  const { project, shows } = useTasksRoute();
  useProjectNews(project);
  if (shows === 'overview' && project)
    return (
      <Suspense>
        <Overview project={project} />
      </Suspense>
    );
  return (
    <div className="min-h-0 flex-1 scroll-y py-4 pr-4 pl-6 max-xl:pr-2 max-xl:pl-4">
      <Suspense>
        {shows === 'trash' && <TaskTrash onRestored={loadBoard} />}
        {shows === 'tasks' && <List />}
      </Suspense>
    </div>
  );
}
