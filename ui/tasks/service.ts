import { listen } from '../core/events';
import { networkManager } from '../core/network';
import { fetchAnswer, outdate, type QueryOptions } from '../core/queries';
import { reportApiError, request } from '../core/request';
import { StaleAnswer } from '../core/workspace';
import type { CompanyEmployee, TaskBoardResponse } from './records';

interface BoardFilter {
  /** A column's key, for more of that column only. */
  status?: string;
  page?: number;
  per_page?: number;
}

const COMPANY_EMPLOYEES_TTL_MS = 30 * 60_000;

const companyEmployees: QueryOptions<{ data?: CompanyEmployee[] }> = {
  queryKey: ['company employees'],
  queryFn: () => request('/employee/company-employees'),
  staleTime: COMPANY_EMPLOYEES_TTL_MS,
};

const MEMBERSHIP_ACTIVITIES = [
  'workspace_member_joined',
  'workspace_member_removed',
  'employee_joined_workspace',
  'employee_removed_from_workspace',
];

listen('pusher:new_activity', (event) => {
  const activity = event.activity ?? event;
  if (MEMBERSHIP_ACTIVITIES.includes(activity.data?.type ?? activity.type ?? ''))
    outdate('company employees');
});

/** The employee API's tasks. */
export const taskService = {
  /** Everybody who works in this workspace. A silent caller shows nothing of a failure. */
  async getCompanyEmployees({ silent = false } = {}): Promise<{ data?: CompanyEmployee[] }> {
    try {
      return await fetchAnswer(companyEmployees);
    } catch (error) {
      const isTold = silent || error instanceof StaleAnswer || !networkManager.isOnline;
      if (!isTold) reportApiError(error, 'Failed to load company employees');
      throw error;
    }
  },

  getTaskBoard: (filter: BoardFilter = {}): Promise<TaskBoardResponse> =>
    request('/employee/tasks/board', {
      query: { ...filter },
      notice: 'Failed to load task board',
    }),
};
