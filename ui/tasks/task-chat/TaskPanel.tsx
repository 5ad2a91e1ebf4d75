/*
 * Hands the open task to the detail page with all props passed through, and fills its two chat
 * slots with parts for that task.
 */
import { TaskDetailPage } from '../detail/TaskDetailPage';
import type { TaskPanelProps } from '../screen/places';
import { TaskChatOptions } from './TaskChatOptions';
import { TaskChatSection } from './TaskChatSection';

/** The open task beside what is said about it. */
export function TaskPanel(props: TaskPanelProps) {
  const { task } = props;
  return (
    <TaskDetailPage
      {...props}
      chatSection={<TaskChatSection task={task} />}
      chatMenu={<TaskChatOptions task={task.id} />}
    />
  );
}
