import { reminderActionTools } from '../../reminders/tools';
import type { ToolExecutor } from '../executor';
import { attendanceActionTools } from './attendance';
import { chatActionTools } from './chats';
import { meetingActionTools } from './meetings';
import { projectActionTools } from './projects';
import { taskActionTools } from './tasks';

/** The tools that change something. Each call waits for the employee's approval. */
export const actionTools: Record<string, ToolExecutor> = {
  ...taskActionTools,
  ...projectActionTools,
  ...chatActionTools,
  ...meetingActionTools,
  ...attendanceActionTools,
  ...reminderActionTools,
};
