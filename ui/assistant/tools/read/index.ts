import { listReminders } from '../../reminders/tools';
import type { ToolExecutors } from '../executor';
import { attendanceReadTools } from './attendance';
import { chatReadTools } from './chats';
import { companyReadTools } from './company';
import { projectReadTools } from './projects';
import { taskReadTools } from './tasks';

/** The tools that only look. They run without being asked about. */
export const readTools = {
  ...taskReadTools,
  ...projectReadTools,
  ...attendanceReadTools,
  ...companyReadTools,
  ...chatReadTools,
  list_reminders: listReminders,
} satisfies ToolExecutors;
