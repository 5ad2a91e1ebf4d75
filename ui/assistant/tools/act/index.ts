import { reminderActionTools } from '../../reminders/tools';
import type { ActionTool } from '../catalogue';
import type { ToolExecutor } from '../executor';
import { attendanceActionTools } from './attendance';
import { chatActionTools } from './chats';
import { meetingActionTools } from './meetings';
import { projectActionTools } from './projects';
import { taskActionTools } from './tasks';

/** The tools that change something. Each call waits for the employee's approval. */
export const actionTools: Record<ActionTool, ToolExecutor> = {
  ...taskActionTools,
  ...projectActionTools,
  ...chatActionTools,
  ...meetingActionTools,
  ...attendanceActionTools,
  ...reminderActionTools,
};
