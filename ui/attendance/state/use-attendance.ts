import { useCallback, useEffect, useMemo, useState, useSyncExternalStore } from 'react';
import { StaleAnswer } from '../../core/module-cache';
import { useOnlineStatus } from '../../core/network';
import { useAuthContext } from '../../core/session';
import * as actions from './actions';
import { type AttendanceState, attendanceCache, subscribeToAttendance, updateAttendance } from './cache';
import { cachedReports, reportLoaders } from './reports';
import { forgetSummary, loadSummary, takeAutomaticCheckout } from './summary';

/** What one view is busy with: a second view of the same actions stays usable meanwhile. */
const IDLE = { loading: false, actionLoading: false, summaryLoading: false, error: null as string | null };

type Busy = 'loading' | 'actionLoading' | 'summaryLoading';

const useShared = <K extends keyof AttendanceState>(name: K): AttendanceState[K] =>
  useSyncExternalStore(subscribeToAttendance, () => attendanceCache[name]);

const setShowCheckoutPopup = (open: boolean): void => updateAttendance({ showCheckoutPopup: open });

/** Today's attendance, shared by all views of the window, with the employee's actions and the reports. */
export function useAttendance() {
  const { token, profileData, workspaces, currentWorkspace } = useAuthContext();
  const isOnline = useOnlineStatus();
  const loaded = useShared('loaded');
  const [view, setView] = useState(IDLE);
  const [reports, setReports] = useState(cachedReports);
  const isChoosing = workspaces.length > 0 && !currentWorkspace;

  const work = useCallback(async (busy: Busy, task: () => Promise<void>) => {
    setView((was) => ({ ...was, [busy]: true }));
    try {
      await task();
    } catch (error) {
      // It was about the former workspace.
      if (!(error instanceof StaleAnswer)) throw error;
    } finally {
      setView((was) => ({ ...was, [busy]: false }));
    }
  }, []);

  const loaders = useMemo(
    () => reportLoaders(token, (change) => setReports((shown) => ({ ...shown, ...change(shown) }))),
    [token],
  );

  const byToken = useMemo(() => {
    const fail = (error: unknown, otherwise: string) =>
      setView((was) => ({ ...was, error: (error as Error).message || otherwise }));

    async function fetchCurrentSummary(force = false): Promise<void> {
      if (!token) return fail({}, 'No authentication token found');
      if (!force && attendanceCache.loaded) return;
      setView((was) => ({ ...was, error: null }));
      try {
        await work('loading', () => loadSummary(token, force));
      } catch (error) {
        fail(error, 'Failed to fetch attendance summary');
      }
    }

    const reload: actions.Reload = {
      summary: () => fetchCurrentSummary(true),
      overview: () => loaders.fetchAttendanceOverview(true),
    };

    const act = (action: typeof actions.checkIn, otherwise: string) => async () => {
      if (!token) return;
      setView((was) => ({ ...was, error: null }));
      try {
        await work('actionLoading', () => action(token, reload));
      } catch (error) {
        fail(error, otherwise);
        throw error;
      }
    };

    const checkInWithToken = act(actions.checkIn, 'Failed to check in');

    async function loadTodaySummary(): Promise<void> {
      if (token) await work('summaryLoading', () => actions.loadTodaySummary(token));
    }

    return {
      reload,
      actions: {
        fetchCurrentSummary,
        loadTodaySummary,
        async checkIn(): Promise<void> {
          if (token) return checkInWithToken();
          const error = new Error('Please log in to check in');
          fail(error, '');
          throw error;
        },
        startBreak: act(actions.startBreak, 'Failed to start break'),
        endBreak: act(actions.endBreak, 'Failed to end break'),
        async checkOut(): Promise<void> {
          await loadTodaySummary();
          setShowCheckoutPopup(true);
        },
      },
    };
  }, [token, work, loaders]);

  const { reload } = byToken;
  const submitSummary = useCallback(
    (html: string) => work('summaryLoading', () => actions.submitSummary(token, profileData, html, reload)),
    [token, profileData, work, reload],
  );

  const { fetchCurrentSummary } = byToken.actions;
  useEffect(() => {
    if (!token || isChoosing || !isOnline) return;
    const wasCheckedOut = takeAutomaticCheckout();
    if (wasCheckedOut) forgetSummary();
    if (wasCheckedOut || !loaded) void fetchCurrentSummary(wasCheckedOut);
  }, [token, isChoosing, isOnline, loaded, fetchCurrentSummary]);

  return {
    currentSummary: useShared('data'),
    showCheckoutPopup: useShared('showCheckoutPopup'),
    todaySummary: useShared('todaySummary'),
    ...view,
    ...reports,
    ...loaders,
    ...byToken.actions,
    setShowCheckoutPopup,
    submitSummary,
  };
}
