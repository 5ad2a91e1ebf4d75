/** The larger parts of the screen, each loaded on its own once the screen is at rest. */
import { onDemand } from '../../core/on-demand';
import type { ProjectSummary, Task } from '../data/records';
import type { TaskChanges } from '../data/service';
import type { TaskUiStatus } from '../data/status';
import type { Progress } from '../projects/ProjectProgress';
import type { ComposerDefaults } from './view';

export interface TaskPanelProps {
  /** From the store, so that it is always the present one. */
  task: Task;
  onClose(): void;
  /** Left out when the employee may not edit the task. */
  onEditTask?(): void;
  onStatusChange(status: TaskUiStatus): void;
  /** Where the task may go. */
  projects: readonly ProjectSummary[];
}
/** Lies over the whole sheet: the task with its chat. */
export const TaskPanel = onDemand<TaskPanelProps>(
  async () => (await import('../task-chat/TaskPanel')).TaskPanel,
  { ahead: true },
);

export interface NewTaskComposerProps {
  isOpen: boolean;
  onClose(): void;
  /** Returns the id of the new task. Fails with what the server says. */
  onSubmit(task: TaskChanges & { title: string }, status: TaskUiStatus): Promise<number>;
  /** Missing while they are loading. */
  projects: readonly ProjectSummary[] | undefined;
  onRetryProjects?(): void;
  defaultProjectId?: number | null;
  defaultStatus?: ComposerDefaults['status'];
  defaultPriority?: ComposerDefaults['priority'];
}
export const NewTaskComposer = onDemand<NewTaskComposerProps>(
  async () => (await import('../composer/NewTaskComposer')).NewTaskComposer,
  { ahead: true },
);

export interface EditTaskFormProps {
  isOpen: boolean;
  onClose(): void;
  task: Task;
  projects: readonly ProjectSummary[];
}
export const EditTaskForm = onDemand<EditTaskFormProps>(
  async () => (await import('../edit-form/EditTaskForm')).EditTaskForm,
  { ahead: true },
);

export interface TaskTrashProps {
  onRestored(): void;
}
export const TaskTrash = onDemand<TaskTrashProps>(
  async () => (await import('../trash/TaskTrashView')).TaskTrashView,
  { ahead: true },
);

export interface ProjectPageProps {
  project: number;
  /** Missing while the tasks are loading. */
  progress?: Progress;
  onOpenTasks(): void;
  onCreateTask(): void;
}
export const ProjectPage = onDemand<ProjectPageProps>(
  async () => (await import('../projects/ProjectPage')).ProjectPage,
  { ahead: true },
);

export interface NewProjectDialogProps {
  open: boolean;
  onClose(): void;
  onCreated(project: number): void;
}
export const NewProjectDialog = onDemand<NewProjectDialogProps>(
  async () => (await import('../projects/NewProjectDialog')).NewProjectDialog,
  { ahead: true },
);
