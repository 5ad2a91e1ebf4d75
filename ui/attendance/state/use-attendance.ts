import { useEffect } from 'react';
import { useStore } from 'zustand';
import { useAuthContext } from '../../core/session';
import { type AttendanceState, attendance } from './attendance';
import { loadDay } from './day';
import { followAttendance } from './events';

/** Today's attendance as every view of the window shows it, loaded for anyone who has signed in. */
export function useAttendance(): AttendanceState {
  const { token, workspaces, currentWorkspace } = useAuthContext();
  const state = useStore(attendance);
  const isChoosing = workspaces.length > 0 && !currentWorkspace;
  useEffect(followAttendance, []);
  useEffect(() => {
    if (token && !isChoosing && !state.loaded) loadDay();
  }, [token, isChoosing, state.loaded]);
  return state;
}
