/*
 * Tests the top bar as its user meets it: each test renders it with an invented session in a
 * memory router, and most work its menus by click. What counts is the text on the screen, where
 * the focus is, or which calls reach the mocked `clearAuth` and `switchWorkspace`. The attendance
 * store, the session store and `localStorage` are shared and outlive a single test, so a new test
 * should set the state that it depends on.
 */
import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { MemoryRouter } from 'react-router';
import { afterEach, expect, test, vi } from 'vitest';
import type { DesktopBridge } from '../../bridge';
import { type AttendanceSummary, attendance } from '../attendance';
import { fire } from '../core/events';
import { AuthContext } from '../core/session/context';
import { serve } from '../core/session/fixtures';
import { sessionStore } from '../core/session/session';
import type { AuthContextValue, SessionEmployee, Workspace } from '../core/session/types';
import { Toaster } from '../core/toast';
import { TopBar } from './TopBar';

/**
 * Holds just the fields set here; the cast covers whatever else the type asks for.
 */
const workspace = (id: number, name: string) =>
  ({ company: { id, name, logo: null }, workspace_logo: null, is_disabled: false }) as Workspace;

const TARNFIELD = workspace(12, 'Tarnfield');
const clearAuth = vi.fn();
const switchWorkspace = vi.fn();

/**
 * Without a `name` the employee is known by the e-mail address alone. `path` decides which screen
 * the bar believes to be open.
 */
function open(name?: string, path = '/'): void {
  const session = {
    employee: { name, email: 'ines.halvorsen@tarnfield.com' },
    workspaces: [TARNFIELD, workspace(31, 'Godavari Rivers')],
    currentWorkspace: TARNFIELD,
    cachedProfileImageUrl: '',
    clearAuth,
    switchWorkspace,
  } as unknown as AuthContextValue;
  // The `Toaster` is rendered along with the bar so that a failure can be found as text on the
  // screen.
  render(
    <MemoryRouter initialEntries={[path]}>
      <AuthContext value={session}>
        <TopBar />
        <Toaster />
      </AuthContext>
    </MemoryRouter>,
  );
}

// The tests count calls, so those of the former test have to be forgotten. Without the bridge the
// next test starts as in a browser, unless it sets one itself.
afterEach(() => {
  vi.clearAllMocks();
  delete window.rivive;
});

test('signing out is asked for, ends the session and then calls the sign-in window', async () => {
  const steps: string[] = [];
  clearAuth.mockImplementation(() => steps.push('session ended'));
  const auth = { logout: async () => steps.push('sign-in window') };
  window.rivive = { auth, tracking: { onStateChange() {}, onMiscounted() {} } } as unknown as DesktopBridge;
  open();

  for (const answer of ['Cancel', 'Sign out']) {
    await userEvent.click(screen.getByRole('button', { name: /profile menu/ }));
    await userEvent.click(screen.getByRole('menuitem', { name: 'Sign out' }));
    // Asking alone must end nothing. In the second round this also proves that `Cancel` ended
    // nothing in the first.
    expect(steps).toEqual([]);
    await userEvent.click(await screen.findByRole('button', { name: answer }));
  }
  // Comparing the whole list checks the order too: the session has to end before the sign-in
  // window is called.
  await waitFor(() => expect(steps).toEqual(['session ended', 'sign-in window']));
});

test('signing out says what it takes from this device', async () => {
  const employee = { id: 7, company_id: 12 } as SessionEmployee;
  sessionStore.setState({ employee });
  // Two texts count for employee 7 of company 12: this draft, with both ids in its key, and
  // `temp-1`, with both in its value. `temp-2` belongs to employee 8 and must not raise the number
  // to 3.
  localStorage.setItem('rivive_unsent_draft_12_7_dm_103', '{}');
  localStorage.setItem('rivive_unsent_message_temp-1', '{ "companyId": 12, "employeeId": 7 }');
  localStorage.setItem('rivive_unsent_message_temp-2', '{ "companyId": 12, "employeeId": 8 }');
  localStorage.setItem('rivive.gpt.knowledge.v1:12:7', '[{}, {}]');
  localStorage.setItem('rivive.gpt.chats.v1:12:7', '[{ "id": "c1", "updatedAt": "" }]');
  localStorage.setItem('rivive.gpt.chat.v1:12:7:c1', '[{ "id": "u-1" }]');
  // One of the two has already fired, so the dialog speaks of a single reminder.
  localStorage.setItem('rivive.gpt.reminders.v1:12:7', '[{ "fired": true }, { "fired": false }]');
  open();
  await userEvent.click(screen.getByRole('button', { name: /profile menu/ }));
  await userEvent.click(screen.getByRole('menuitem', { name: 'Sign out' }));
  const { textContent } = await screen.findByRole('alertdialog');
  expect(textContent).toContain('2 texts that you have not sent yet are removed.');
  expect(textContent).toContain('The 2 documents in the assistant');
  expect(textContent).toContain('A reminder that you asked the assistant for is removed.');
  expect(textContent).toContain(
    'A chat with the assistant could not be saved on the server yet and is removed.',
  );
  // The question is closed and the storage emptied by hand, since `afterEach` does neither.
  await userEvent.click(screen.getByRole('button', { name: 'Cancel' }));
  localStorage.clear();
});

// Each row holds the answer that is clicked, the expected number of calls to `clearAuth`, the
// status of the day and whether there is a desktop bridge. In the last row, during a break on the
// desktop, `Sign out` leads to the checkout popup instead of ending the session.
test.each([
  ['Sign out', 1, 'Working', false],
  ['Check out first', 0, 'Working', false],
  ['Sign out', 0, 'On Break', true],
] as const)(
  '"%s" ends the session %i times for somebody whose day is: %s',
  async (answer, ends, status, isDesktop) => {
    if (isDesktop) {
      const bridge = {
        auth: { logout: async () => {} },
        tracking: { onStateChange() {}, onMiscounted() {} },
      };
      window.rivive = bridge as unknown as DesktopBridge;
    }
    const currentSummary = { current_status: status } as AttendanceSummary;
    attendance.setState({ currentSummary, loaded: true, showCheckoutPopup: false });
    serve({ '/get-today-summary': { success: true, data: null } });
    open();
    await userEvent.click(screen.getByRole('button', { name: /profile menu/ }));
    await userEvent.click(screen.getByRole('menuitem', { name: 'Sign out' }));
    await userEvent.click(await screen.findByRole('button', { name: answer }));
    // `Number(true)` is 1, so the sum reaches 1 once either the session has ended or the popup is
    // open, and one wait serves all rows. A sum of 2 would mean both. The next check tells which
    // of them it was.
    await waitFor(() =>
      expect(clearAuth.mock.calls.length + Number(attendance.getState().showCheckoutPopup)).toBe(1),
    );
    expect(clearAuth).toHaveBeenCalledTimes(ends);
    fire('workspace:changed');
  },
);

test.each([
  ['/', 0],
  ['/tasks', 1],
])('a break shows on %s %i times in the bar, wherever it began', (path, times) => {
  attendance.setState({ currentSummary: { current_status: 'On Break' } as AttendanceSummary, loaded: true });
  open(undefined, path);
  // `queryAllByRole` returns an empty list where `getByRole` would throw, which the row with 0
  // needs.
  expect(screen.queryAllByRole('button', { name: 'Back to work' })).toHaveLength(times);
  fire('workspace:changed');
});

test('anyone who goes back to work goes on in what they were writing', async () => {
  attendance.setState({ currentSummary: { current_status: 'On Break' } as AttendanceSummary, loaded: true });
  serve({});
  open(undefined, '/tasks');
  // A second render puts the field into the same document. `BreakSign` cancels the default of the
  // mouse press, so clicking its button leaves the focus here.
  render(<textarea aria-label="Notes" />);
  await userEvent.click(screen.getByLabelText('Notes'));
  await userEvent.click(screen.getByRole('button', { name: 'Back to work' }));
  expect(document.activeElement).toBe(screen.getByLabelText('Notes'));
  fire('workspace:changed');
});

test('an employee without a name has the menu as well', () => {
  open();
  screen.getByRole('button', { name: /^ines.halvorsen@tarnfield.com, .*menu$/ });
});

test('another workspace is entered, the present one is not entered again, and a failure is told', async () => {
  switchWorkspace.mockRejectedValue(new Error('The server is taking a break.'));
  open();
  for (const name of ['Tarnfield', 'Godavari Rivers']) {
    await userEvent.click(screen.getByRole('button', { name: /Switch workspace/ }));
    await userEvent.click(screen.getByRole('menuitemradio', { name: new RegExp(name) }));
  }
  // Both names were clicked, yet there is one call, with 31: choosing the current workspace, 12,
  // does nothing.
  expect(switchWorkspace.mock.calls).toEqual([[31]]);
  expect(await screen.findByText('The server is taking a break.')).toBeTruthy();
});
