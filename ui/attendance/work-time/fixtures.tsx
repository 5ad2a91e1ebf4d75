import { act, cleanup, render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, vi } from 'vitest';
import { fire } from '../../core/events';
import { AuthContext } from '../../core/session/context';
import { type Answers, profile, serve } from '../../core/session/fixtures';
import type { AuthContextValue, OtherSettings } from '../../core/session/types';
import { Toaster } from '../../core/toast';
import type { AttendanceStatus } from '../state/records';

const TOKEN = '1|abc';
export const clearAuth = vi.fn();

interface Day {
  status?: AttendanceStatus;
  answers?: Answers;
  otherSettings?: OtherSettings;
}

/** For the top of a test file: each test is a morning of its own, with a clock that the test moves. */
export function eachOnItsOwnDay(): void {
  beforeEach(() => {
    vi.useFakeTimers({ now: new Date(2026, 2, 2, 10) });
  });
  afterEach(() => {
    cleanup();
    fire('workspace:changed');
    vi.clearAllMocks();
    vi.useRealTimers();
    sessionStorage.clear();
    localStorage.clear();
  });
}

/** Lets everything finish that takes no longer than this. */
export const pass = (ms = 0) => act(() => vi.advanceTimersByTimeAsync(ms));

/** Shows a view to an employee whose day is kept by a server in place of the network. */
export async function showTo({ status = 'Working', answers, otherSettings }: Day, view: ReactNode) {
  let now = status;
  const become = (next: AttendanceStatus) => () => {
    now = next;
    return { success: true };
  };
  const sent = serve({
    '/current-summary': () => ({
      success: true,
      data: {
        is_checkedout: now === 'Not Checked In',
        is_break: now === 'On Break',
        active_time: '2h 5m',
        check_in: '2026-03-02 09:03:12',
      },
    }),
    '/check-in': become('Working'),
    '/break/start': become('On Break'),
    '/break/end': become('Working'),
    '/check-out': become('Not Checked In'),
    ...answers,
  });
  const profileData = profile(1, {
    shifts: [{ time_zone: 'Europe/Oslo', pivot: { shift_id: 12 } }],
    otherSettings,
  });
  const session = { token: TOKEN, profileData, workspaces: [], currentWorkspace: null, clearAuth };
  localStorage.setItem('authToken', TOKEN);
  render(
    <AuthContext value={session as unknown as AuthContextValue}>
      {view}
      <Toaster />
    </AuthContext>,
  );
  await pass();
  return { sent, asked: (path: string) => sent.filter((request) => request.path === path).length };
}
