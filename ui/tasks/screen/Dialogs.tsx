import { Suspense, useEffect } from 'react';
import { whenAtRest } from '../../core/at-rest';
import { outdate } from '../../core/queries';
import { createTask, moveTaskStatus } from '../data/board/changes';
import { canEditTask } from '../data/status';
import { useOpenedTask } from './open-task';
import { EditTaskForm, NewProjectDialog, NewTaskComposer, TaskPanel } from './places';
import { useProjectLists } from './project-lists';
import { showProject, useTasksRoute } from './route';
import { changeView, useView } from './view';

/** What opens over the list. */
export function Dialogs() {
  const { project } = useTasksRoute();
  const { all, forTasks, isLoading } = useProjectLists();
  const { task, close } = useOpenedTask();
  const { composer, isEditing, isNewProjectOpen } = useView((view) => view);
  // Whoever asks for a new task goes on typing at once.
  useEffect(() => whenAtRest(() => void NewTaskComposer.load()), []);
  const edit = () => changeView({ isEditing: true });
  return (
    <Suspense>
      {task && (
        <TaskPanel
          task={task}
          onClose={close}
          onEditTask={canEditTask(task) ? edit : undefined}
          onStatusChange={(status) => void moveTaskStatus(task, status)}
          projects={forTasks}
        />
      )}
      {task && isEditing && (
        <EditTaskForm isOpen task={task} onClose={() => changeView({ isEditing: false })} projects={all} />
      )}
      {composer && (
        <NewTaskComposer
          isOpen
          onClose={() => changeView({ composer: undefined })}
          onSubmit={createTask}
          projects={isLoading ? undefined : forTasks}
          defaultProjectId={composer.projectId === undefined ? project : composer.projectId}
          defaultStatus={composer.status}
          defaultPriority={composer.priority}
        />
      )}
      {isNewProjectOpen && (
        <NewProjectDialog
          open
          onClose={() => changeView({ isNewProjectOpen: false })}
          onCreated={(created) => {
            outdate('projects');
            showProject(created);
          }}
        />
      )}
    </Suspense>
  );
}
