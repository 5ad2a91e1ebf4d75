import type { ComponentType } from 'react';

type Load = () => Promise<ComponentType>;

interface ScreenRoute {
  path: string;
  /** Brings the screen when its route opens for the first time. */
  load: Load;
  /** Shown to a signed-in employee only. */
  guarded?: boolean;
  /** Lies on the sheet, with top bar and rail around it. */
  framed?: boolean;
}

const framed = (path: string, load: Load): ScreenRoute => ({ path, load, guarded: true, framed: true });

const loadTasks = async () => (await import('../tasks/TasksPage')).Tasks;

export const SCREENS: readonly ScreenRoute[] = [
  { path: '/login', load: async () => (await import('../sign-in/LoginPage')).LoginPage },
  {
    path: '/select-company',
    load: async () => (await import('../sign-in/WorkspaceSelectorPage')).WorkspaceSelectorPage,
  },
  { path: '/auth/handoff', load: async () => (await import('../sign-in/AuthHandoffPage')).AuthHandoffPage },
  // Windows of their own.
  {
    path: '/call-ring',
    load: async () => (await import('../calendar/CallRingWindowPage')).CallRingWindowPage,
  },
  {
    path: '/popout-chat',
    load: async () => (await import('../chat/PopoutChatPage')).PopoutChatPage,
    guarded: true,
  },
  framed('/', async () => (await import('../attendance/HomePage')).HomePage),
  framed('/projects/:projectId/*', loadTasks),
  framed('/tasks', loadTasks),
  framed('/chat', async () => (await import('../chat/ChatPage')).Chat),
  framed('/timesheet', async () => (await import('../attendance/TimesheetPage')).TimesheetPage),
  framed('/summary', async () => (await import('../attendance/SummariesPage')).SummariesPage),
  framed('/calendar', async () => (await import('../calendar/MeetingsCalendarPage')).MeetingsCalendarPage),
  framed('/whiteboard', async () => (await import('../shell/WhiteboardPage')).WhiteboardPage),
  framed('/settings', async () => (await import('../shell/SettingsPage')).SettingsPage),
  framed('/notes', async () => (await import('../shell/NotesPage')).NotesPage),
  framed('/gpt', async () => (await import('../assistant/AssistantPage')).AssistantPage),
  framed('/planner', async () => (await import('../calendar/PlannerPage')).PlannerPage),
  framed('/invoicing', async () => (await import('../attendance/InvoicingPage')).InvoicingPage),
  // Every control on one page, for those who build screens; a build leaves it out.
  ...(import.meta.env.DEV
    ? [
        { path: '/controls', load: async () => (await import('../core/controls/Gallery')).Gallery },
        framed('/controls/messages', async () => (await import('../chat/messages/Gallery')).Gallery),
        framed('/controls/tasks', async () => (await import('../tasks/pickers/Gallery')).Gallery),
      ]
    : []),
  { path: '*', load: async () => (await import('../shell/NotFoundPage')).NotFoundPage },
];

/** Former addresses and where they lead now. */
export const REDIRECTS = { '/projects': '/tasks', '/home-2': '/', '/inbox': '/' } as const;
