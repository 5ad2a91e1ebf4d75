import { listen } from '../core/events';
import { ModuleCache, StaleAnswer } from '../core/module-cache';
import { assertOnline, logApiError, plainRequest, reportApiError } from '../core/request';
import type { CompanyEmployee, TaskBoardResponse } from './records';

interface BoardFilter {
  /** A column's key, for more of that column only. */
  status?: string;
  page?: number;
  per_page?: number;
}

const COMPANY_EMPLOYEES_TTL_MS = 30 * 60_000;

const companyEmployees = new ModuleCache<'all', { data?: CompanyEmployee[] }>({
  maxAge: COMPANY_EMPLOYEES_TTL_MS,
});

const MEMBERSHIP_ACTIVITIES = [
  'workspace_member_joined',
  'workspace_member_removed',
  'employee_joined_workspace',
  'employee_removed_from_workspace',
];

listen('pusher:new_activity', (event) => {
  const activity = event.activity ?? event;
  if (MEMBERSHIP_ACTIVITIES.includes(activity.data?.type ?? activity.type ?? '')) companyEmployees.clear();
});

/** The employee API's tasks. */
export const taskService = {
  /** Everybody who works in this workspace. A silent caller shows nothing of a failure. */
  async getCompanyEmployees({ silent = false } = {}): Promise<{ data?: CompanyEmployee[] }> {
    const kept = companyEmployees.get('all');
    if (kept) return kept;
    if (!silent) assertOnline();
    try {
      return await companyEmployees.load('all', () =>
        plainRequest('/employee/company-employees', { otherwise: 'An error occurred' }),
      );
    } catch (error) {
      if (silent) logApiError(error);
      else if (!(error instanceof StaleAnswer)) reportApiError(error, 'Failed to load company employees');
      throw error;
    }
  },

  async getTaskBoard(filter: BoardFilter = {}): Promise<TaskBoardResponse> {
    assertOnline();
    try {
      return await plainRequest('/employee/tasks/board', {
        query: { ...filter },
        otherwise: 'An error occurred',
      });
    } catch (error) {
      reportApiError(error, 'Failed to load task board');
      throw error;
    }
  },
};
