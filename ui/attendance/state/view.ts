import type { EmployeeProfile } from '../../core/session';
import { inThisWorkspace, StaleAnswer } from '../../core/workspace';
import * as actions from './actions';
import { attendanceCache, updateAttendance } from './cache';
import { loadSummary } from './summary';

/** What one view is busy with, and what went wrong there. Other views of the same day stay usable meanwhile. */
export interface ViewState {
  /** The summary is being loaded. */
  loading: boolean;
  /** A check-in, or the start or end of a break, is under way. */
  actionLoading: boolean;
  /** The daily summary is being loaded or submitted. */
  summaryLoading: boolean;
  error: string | null;
}

export const IDLE: ViewState = { loading: false, actionLoading: false, summaryLoading: false, error: null };

export const setShowCheckoutPopup = (open: boolean): void => updateAttendance({ showCheckoutPopup: open });

/** The loads and actions as one view calls them; `change` keeps that view's own state. */
export function attendanceActions(
  token: string | null,
  change: (changes: Partial<ViewState>) => void,
  reloadOverview: () => Promise<void>,
) {
  async function during(busy: 'loading' | 'actionLoading' | 'summaryLoading', task: () => Promise<void>) {
    change({ [busy]: true });
    try {
      await task();
    } catch (error) {
      // The action was the former workspace's, and so is all that follows from it.
      if (!(error instanceof StaleAnswer)) throw error;
    } finally {
      change({ [busy]: false });
    }
  }

  async function fetchCurrentSummary(force = false, isQuiet = false): Promise<void> {
    if (!token) {
      change({ error: 'No authentication token found' });
      return;
    }
    if (!force && attendanceCache.loaded) return;
    change({ error: null });
    try {
      await during('loading', () => loadSummary(token, force, isQuiet));
    } catch (error) {
      change({ error: (error as Error).message || 'Failed to fetch attendance summary' });
    }
  }

  const reload: actions.Reload = {
    summary: (isQuiet) => fetchCurrentSummary(true, isQuiet),
    overview: reloadOverview,
  };

  async function act(action: (token: string, reload: actions.Reload) => Promise<void>, otherwise: string) {
    if (!token) return;
    change({ error: null });
    try {
      await during('actionLoading', () => action(token, reload));
    } catch (error) {
      change({ error: (error as Error).message || otherwise });
      throw error;
    }
  }

  async function loadTodaySummary(): Promise<void> {
    if (token) await during('summaryLoading', () => actions.loadTodaySummary(token));
  }

  return {
    fetchCurrentSummary,
    loadTodaySummary,

    async checkIn(): Promise<void> {
      if (!token) {
        const error = 'Please log in to check in';
        change({ error });
        throw new Error(error);
      }
      await act(actions.checkIn, 'Failed to check in');
    },

    startBreak: () => act(actions.startBreak, 'Failed to start break'),
    endBreak: () => act(actions.endBreak, 'Failed to end break'),

    /** Opens the popup that asks for the day's summary; submitting that checks out. */
    checkOut: () =>
      during('summaryLoading', async () => {
        if (token) await inThisWorkspace(actions.loadTodaySummary(token));
        setShowCheckoutPopup(true);
      }),

    submitSummary: (profile: EmployeeProfile | null, html: string) =>
      during('summaryLoading', () => actions.submitSummary(token, profile, html, reload)),
  };
}
