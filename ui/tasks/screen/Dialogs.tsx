/*
 * Draws the task panel, the edit form, the task composer and the new project dialog from the
 * shared view and the route. Each is mounted only while it is open. Closing one writes to the
 * view, except for the panel, which goes through closeTask.
 */
import { Suspense } from 'react';
import { createTask } from '../data/board/changes';
import type { ProjectLists } from '../data/project-lists';
import type { Task } from '../data/records';
import { canEditTask } from '../data/status';
import { changeStatus } from './actions';
import { closeTask } from './open-task';
import { EditTaskForm, NewProjectDialog, NewTaskComposer, TaskPanel } from './places';
import { showProject, type TasksRoute } from './route';
import { changeView, useView } from './view';

interface DialogsProps {
  route: TasksRoute;
  /** The open one. */
  task?: Task;
  projects: ProjectLists;
}

/** What opens over the list. */
export function Dialogs({ route: { project }, task, projects }: DialogsProps) {
  const { all, forTasks, isLoading, isRefreshing, retry } = projects;
  const { composer, editing, isNewProjectOpen } = useView((view) => view);
  // Only undefined falls back to the route's project. A null in the composer is kept, which ??
  // would not do.
  const wanted = composer?.projectId === undefined ? project : composer.projectId;
  // A wanted project that the list lacks may still arrive with the refresh. If 41 is wanted and
  // forTasks has only 7 and 9, the composer gets undefined for its projects, as it does while
  // loading, until 41 appears or the refresh ends. Without a refresh it gets the list as it is.
  const isComing = isRefreshing && wanted && !forTasks.some(({ project_id }) => project_id === wanted);
  return (
    <Suspense>
      {task && (
        <TaskPanel
          task={task}
          onClose={closeTask}
          onEditTask={canEditTask(task) ? () => changeView({ editing: task.id }) : undefined}
          onStatusChange={(status) => void changeStatus(task, status)}
          projects={forTasks}
        />
      )}
      {task && editing === task.id && (
        <EditTaskForm isOpen task={task} onClose={() => changeView({ editing: undefined })} projects={all} />
      )}
      {composer && (
        <NewTaskComposer
          isOpen
          onClose={() => changeView({ composer: undefined })}
          onSubmit={createTask}
          projects={isLoading || isComing || retry ? undefined : forTasks}
          onRetryProjects={retry}
          defaultProjectId={wanted}
          defaultStatus={composer.status}
          defaultPriority={composer.priority}
        />
      )}
      {isNewProjectOpen && (
        <NewProjectDialog
          open
          onClose={() => changeView({ isNewProjectOpen: false })}
          onCreated={showProject}
        />
      )}
    </Suspense>
  );
}
