import type { ComponentType } from 'react';

interface ScreenRoute {
  path: string;
  /** Brings the screen when its route opens for the first time. */
  load(): Promise<ComponentType>;
  /** Shown to a signed-in employee only. */
  guarded: boolean;
}

const open = (path: string, load: ScreenRoute['load']): ScreenRoute => ({ path, load, guarded: false });
const guarded = (path: string, load: ScreenRoute['load']): ScreenRoute => ({ path, load, guarded: true });

const loadTasks = async () => (await import('../tasks/TasksPage')).Tasks;

export const SCREENS: readonly ScreenRoute[] = [
  open('/login', async () => (await import('../sign-in/LoginPage')).LoginPage),
  open(
    '/select-company',
    async () => (await import('../sign-in/WorkspaceSelectorPage')).WorkspaceSelectorPage,
  ),
  open('/call-ring', async () => (await import('../calendar/CallRingWindowPage')).CallRingWindowPage),
  guarded('/', async () => (await import('../attendance/HomePage')).HomePage),
  guarded('/projects/:projectId/*', loadTasks),
  guarded('/tasks', loadTasks),
  guarded('/chat', async () => (await import('../chat/ChatPage')).Chat),
  guarded('/timesheet', async () => (await import('../attendance/TimesheetPage')).TimesheetPage),
  guarded('/summary', async () => (await import('../attendance/SummariesPage')).SummariesPage),
  guarded('/calendar', async () => (await import('../calendar/MeetingsCalendarPage')).MeetingsCalendarPage),
  guarded('/whiteboard', async () => (await import('../shell/WhiteboardPage')).WhiteboardPage),
  guarded('/settings', async () => (await import('../shell/SettingsPage')).SettingsPage),
  guarded('/notes', async () => (await import('../shell/NotesPage')).NotesPage),
  guarded('/gpt', async () => (await import('../assistant/AssistantPage')).AssistantPage),
  guarded('/planner', async () => (await import('../calendar/PlannerPage')).PlannerPage),
  guarded('/popout-chat', async () => (await import('../chat/PopoutChatPage')).PopoutChatPage),
  guarded('/invoicing', async () => (await import('../attendance/InvoicingPage')).InvoicingPage),
  // Every control on one page, for those who build screens; a build leaves it out.
  ...(import.meta.env.DEV
    ? [open('/controls', async () => (await import('../core/controls/Gallery')).Gallery)]
    : []),
  open('*', async () => (await import('../shell/NotFoundPage')).NotFoundPage),
];

/** Former addresses and where they lead now. */
export const REDIRECTS = { '/projects': '/tasks', '/home-2': '/', '/inbox': '/' } as const;
