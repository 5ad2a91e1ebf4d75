/** The subjects of the employee API, by who may ask. A new subject is a file beside this one and a name here. */
import type { Context, EmployeeContext, Endpoints, PersonContext } from '../server/endpoints';
import { activities } from './activities';
import { ai } from './ai';
import { announcements } from './announcements';
import { attendance } from './attendance';
import { calendar } from './calendar';
import { calls } from './calls';
import { chat } from './chat';
import { chatbot } from './chatbot';
import { connections } from './connections';
import { invoices } from './invoices';
import { meetings } from './meetings';
import { passwords } from './passwords';
import { beacon, presence } from './presence';
import { profile } from './profile';
import { projects } from './projects';
import { reports } from './reports';
import { signIn } from './sign-in';
import { summaries } from './summaries';
import { taskChat } from './task-chat';
import { tasks } from './tasks';
import { timesheet } from './timesheet';
import { tracking } from './tracking';
import { workspaces } from './workspaces';

export const open: Endpoints<Context> = { ...signIn, ...passwords, ...beacon };

/** A first-step token is enough, from before a workspace was chosen. */
export const forPersons: Endpoints<PersonContext> = workspaces;

export const forEmployees: Endpoints<EmployeeContext> = {
  ...profile,
  ...presence,
  ...attendance,
  ...reports,
  ...timesheet,
  ...summaries,
  ...announcements,
  ...invoices,
  ...tracking,
  ...tasks,
  ...projects,
  ...taskChat,
  ...calendar,
  ...meetings,
  ...connections,
  ...chat,
  ...activities,
  ...chatbot,
  ...calls,
  ...ai,
};
