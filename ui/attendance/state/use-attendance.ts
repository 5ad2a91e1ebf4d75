import { useCallback, useEffect, useMemo, useState, useSyncExternalStore } from 'react';
import { networkManager } from '../../core/network';
import { useAuthContext } from '../../core/session';
import { type AttendanceState, attendanceCache, subscribeToAttendance } from './cache';
import { followAttendance } from './events';
import { cachedReports, reportLoaders } from './reports';
import { forgetSummary, takeAutomaticCheckout } from './summary';
import { attendanceActions, IDLE, setShowCheckoutPopup } from './view';

/** How long a first summary that could not be loaded waits for the next try. */
const TRY_AGAIN_MS = 30_000;

const useShared = <K extends keyof AttendanceState>(name: K): AttendanceState[K] =>
  useSyncExternalStore(subscribeToAttendance, () => attendanceCache[name]);

/** Today's attendance, shared by all views of the window, with the employee's actions and the reports. */
export function useAttendance() {
  const { token, profileData, workspaces, currentWorkspace } = useAuthContext();
  const loaded = useShared('loaded');
  const [view, setView] = useState(IDLE);
  const [reports, setReports] = useState(cachedReports);

  const loaders = useMemo(
    () => reportLoaders(token, (change) => setReports((shown) => ({ ...shown, ...change(shown) }))),
    [token],
  );
  const { submitSummary: submitFor, ...actions } = useMemo(() => {
    const reloadOverview = () => loaders.fetchAttendanceOverview(true);
    return attendanceActions(token, (changes) => setView((was) => ({ ...was, ...changes })), reloadOverview);
  }, [token, loaders]);
  const submitSummary = useCallback((html: string) => submitFor(profileData, html), [submitFor, profileData]);

  useEffect(followAttendance, []);

  const { fetchCurrentSummary } = actions;
  const isChoosing = workspaces.length > 0 && !currentWorkspace;
  useEffect(() => {
    if (!token || isChoosing) return;
    const begin = () => {
      const wasCheckedOut = takeAutomaticCheckout();
      if (wasCheckedOut) forgetSummary();
      if (wasCheckedOut || !loaded) void fetchCurrentSummary(wasCheckedOut);
    };
    begin();
    const ends = [networkManager.subscribe((isOnline) => isOnline && begin())];
    if (!loaded) {
      // Until it is there, whoever is at work is shown as not checked in.
      const tries = setInterval(() => fetchCurrentSummary(false, true), TRY_AGAIN_MS);
      ends.push(() => clearInterval(tries));
    }
    return () => {
      for (const end of ends) end();
    };
  }, [token, isChoosing, loaded, fetchCurrentSummary]);

  return {
    currentSummary: useShared('data'),
    showCheckoutPopup: useShared('showCheckoutPopup'),
    todaySummary: useShared('todaySummary'),
    setShowCheckoutPopup,
    submitSummary,
    ...actions,
    ...view,
    ...loaders,
    ...reports,
  };
}
