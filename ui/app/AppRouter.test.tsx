/*
 * Tests where addresses, session changes and clicks on notices lead, mainly with the complete
 * router. `open` sets the address, renders the router within a made-up session and waits for the
 * screen. A test then renders `page` again with other session values, or fires one of the
 * application's events, and checks the address, the length of the history or the elements shown.
 * The test of `WorkspaceChangeRedirect` renders that component alone and gives it a fake
 * `navigate`.
 */
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fire, listen } from '../core/events';
import { PusherProvider } from '../core/realtime';
import { AuthContext } from '../core/session/context';
import { workspace } from '../core/session/fixtures';
import type { AuthContextValue } from '../core/session/types';
import { currentRoute, setRouter } from '../core/window/navigation';
import { AppRouter } from './AppRouter';
import { WorkspaceChangeRedirect } from './navigators';
// The routes load their screens on demand. Here they are ready, so that no test races their first load on a busy machine.
import '../attendance/HomePage';
import '../chat/ChatPage';
import '../shell/NotesPage';
import '../shell/NotFoundPage';
import '../shell/SettingsPage';
import '../tasks/TasksPage';
import '../sign-in/LoginPage';
import '../sign-in/WorkspaceSelectorPage';
import './Frame';

/**
 * `vi.mock` is moved above the imports, so what its factory uses has to be created by
 * `vi.hoisted`, or it would not exist yet.
 */
const { mounted } = vi.hoisted(() => ({ mounted: vi.fn() }));
vi.mock('../shell/NotesPage', async () => {
  const { useEffect } = await import('react');
  // Shows nothing, and calls `mounted` once per mount because the effect has no dependencies. The
  // number of calls is thus the number of mounts.
  const NotesPage = () => useEffect(() => mounted(), []);
  return { NotesPage };
});

const EMPLOYEE = {
  id: 101,
  name: 'Ines Halvorsen',
  email: 'ines@tarnfield.com',
  role: 'employee',
  status: 'active',
};

const SIGNED_IN = {
  token: '12|abc',
  employee: EMPLOYEE,
  workspaces: [],
  currentWorkspace: null,
  cachedProfileImageUrl: '',
  loginCompleted: false,
  loading: false,
  switchingWorkspace: false,
  workspaceVersion: 0,
} as unknown as AuthContextValue;

/**
 * Returns the same tree each time, so that rendering it again updates the router with the new
 * session and does not start it afresh.
 */
const page = (session: Partial<AuthContextValue>) => (
  <AuthContext value={{ ...SIGNED_IN, ...session }}>
    <PusherProvider user={null} token={null} loginCompleted={false}>
      <AppRouter />
    </PusherProvider>
  </AuthContext>
);

async function open(path: string, session: Partial<AuthContextValue> = {}) {
  // Comes before the rendering, as the router reads the address when it mounts. It adds one entry
  // to the history, which the tests of its length count on.
  history.pushState(null, '', path);
  const view = render(page(session));
  // The screen is loaded when its route opens.
  await act(() => vi.dynamicImportSettled());
  return view;
}

const address = () => location.pathname + location.search;

beforeEach(() => void vi.spyOn(console, 'log').mockImplementation(() => {}));
afterEach(() => {
  vi.restoreAllMocks();
  mounted.mockClear();
  // The chat test leaves its target on `window`, where the tests after it would find it.
  delete window.__pendingChatDeepLink;
});

test.each([
  ['/projects', '/tasks'],
  ['/home-2', '/'],
  ['/inbox', '/'],
])('%s leads to %s and leaves no trace', async (from, to) => {
  const before = history.length;
  await open(from);
  expect(address()).toBe(to);
  // One entry for the address typed, none for where it led.
  expect(history.length).toBe(before + 1);
});

test('a guarded screen waits for the session, then sends a stranger to the sign-in form', async () => {
  const view = await open('/settings', { loading: true, token: null });
  expect(screen.getByText('Loading...')).toBeTruthy();
  // The second session takes `loading: false` from `SIGNED_IN`, so now the missing token decides.
  view.rerender(page({ token: null }));
  expect(address()).toBe('/login');
});

test('anyone who has not chosen a workspace yet does so first', async () => {
  // There are two workspaces to choose from, while `currentWorkspace` is still null.
  await open('/settings', { workspaces: [workspace(1), workspace(2)] });
  expect(address()).toBe('/select-company');
});

test('an unknown address says so and offers the way home', async () => {
  // The page logs the unknown address as an error. The spy keeps that out of the output and
  // records it for the check below.
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  await open('/nowhere');
  expect(screen.getByText('Oops! Page not found')).toBeTruthy();
  expect(screen.getByText('Return to Home').getAttribute('href')).toBe('/');
  expect(logged).toHaveBeenCalledWith('404 Error: User attempted to access non-existent route:', '/nowhere');
});

test('top bar and rail stay while the screens change, and so does the focus', async () => {
  await open('/notes');
  const rail = screen.getByRole('navigation', { name: 'Main' });
  const search = screen.getByRole('combobox');
  const link = screen.getByRole('link', { name: 'Settings' });
  await userEvent.click(link);
  await screen.findByRole('heading', { name: 'Settings' });
  expect(document.activeElement).toBe(link);
  // `toBe` compares the elements themselves: a rail that was built anew would look the same and
  // still fail.
  expect(screen.getByRole('navigation', { name: 'Main' })).toBe(rail);
  expect(screen.getByRole('combobox')).toBe(search);
  // On the way back, Enter is not meant for the link that led away.
  history.back();
  // `history.back` takes effect later, so the focus has to be waited for.
  await vi.waitFor(() => expect(document.activeElement).toBe(screen.getByRole('main')));
});

// Goes through the change in its steps: while switching, the name lies over the old screen, which
// stays mounted. The new `workspaceVersion` is the key of the routes and replaces the screen, and
// the event then leads home.
test('a change of workspace mounts the screen afresh and leads home', async () => {
  const view = await open('/notes');
  const before = screen.getByRole('main');
  view.rerender(page({ switchingWorkspace: true, switchingToName: 'Godavari Rivers' }));
  expect(screen.getByText('Godavari Rivers')).toBeTruthy();
  expect(screen.getByRole('main')).toBe(before);
  view.rerender(page({ workspaceVersion: 1 }));
  expect(screen.getByRole('main')).not.toBe(before);
  act(() => fire('workspace:changed'));
  expect(address()).toBe('/');
});

test('no screen asks the next company for what the address names at the former one', async () => {
  const view = await open('/notes?id=7');
  view.rerender(page({ switchingWorkspace: true }));
  // The new version and the event fall into one `act`, as the notes must not be shown again
  // between them.
  act(() => {
    view.rerender(page({ workspaceVersion: 1 }));
    fire('workspace:changed');
  });
  expect(address()).toBe('/');
  // The one call is from opening the page. A second would mean that the notes had mounted in the
  // new workspace, still with `id=7` in the address.
  expect(mounted).toHaveBeenCalledTimes(1);
});

test.each([
  ['/chat', true],
  ['/login', false],
  ['/auth/handoff', false],
])('on %s a change of workspace leads home: %s', (path, leadsHome) => {
  const navigate = vi.fn();
  // Takes the place of the real router, so that the address stays as set and the calls alone show
  // what was asked for. On the two sign-in paths there must be none.
  setRouter({ navigate });
  history.pushState(null, '', path);
  render(<WorkspaceChangeRedirect />);
  fire('workspace:changed');
  expect(navigate.mock.calls).toEqual(leadsHome ? [['/', { replace: true }]] : []);
});

test('a click on a chat notice opens the chat and leaves word of what it is about', async () => {
  await open('/');
  const heard: unknown[] = [];
  // Notes the path at the moment of the event, which proves that the chat was already open when
  // word of the target went out.
  const end = listen('chat:deep-link', (target) => heard.push([currentRoute().pathname, target]));
  const target = { groupId: 4, isGroup: true, messageId: 9 };
  act(() => fire('app:navigate-to-chat', target));
  expect(heard).toEqual([['/chat', expect.objectContaining(target)]]);
  expect(window.__pendingChatDeepLink).toMatchObject(target);

  const before = history.length;
  // On the second click the chat is already open: the target is announced again, but no entry is
  // added to the history.
  act(() => fire('app:navigate-to-chat', target));
  expect(heard).toHaveLength(2);
  expect(history.length).toBe(before);
  end();
});

test('a click on a task notice replaces the task shown, and goes nowhere without a task', async () => {
  await open('/notes');
  // Without a `taskId` the event must leave the address alone.
  act(() => fire('app:navigate-to-task', {}));
  expect(address()).toBe('/notes');
  act(() => fire('app:navigate-to-task', { taskId: 7 }));
  expect(address()).toBe('/tasks?taskId=7');
  const before = history.length;
  // From one task to the next the entry is replaced, so that Back does not lead through every task
  // that was clicked.
  act(() => fire('app:navigate-to-task', { taskId: 8 }));
  expect(address()).toBe('/tasks?taskId=8');
  expect(history.length).toBe(before);
});
