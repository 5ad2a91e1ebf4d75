export type TaskUiStatus = 'todo' | 'inProgress' | 'done' | 'canceled';

export const statusLabels: Record<TaskUiStatus, string> = {
  todo: 'To do',
  inProgress: 'In progress',
  done: 'Done',
  canceled: 'Canceled',
};

/** A task as the employee API sends it. It may send further fields; they pass through. */
export interface Task {
  id: number;
  /** "GF-118"; a personal task has none. */
  identifier?: string;
  title?: string;
  /** "high", "moderate" or "low"; "urgent" is drawn, but never written. */
  task_priority?: string;
  /** Due: a wall-clock time of the employee's shift, unless it brings its own offset. */
  end_time?: string;
  isExpired?: boolean;
  is_overdue?: boolean;
  created_at?: string;
}

/** The employee's tasks by column. */
export interface TaskBoardResponse {
  data?: { todo?: Task[]; in_progress?: Task[]; done?: Task[] };
}

export const taskDisplayId = ({ identifier, id }: Task): string => identifier || `#${id}`;
