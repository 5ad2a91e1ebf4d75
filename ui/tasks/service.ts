import { getCompanyEmployees } from '../core/people';
import { request } from '../core/request';
import type { TaskBoardResponse } from './records';

interface BoardFilter {
  /** A column's key, for more of that column only. */
  status?: string;
  page?: number;
  per_page?: number;
}

/** The employee API's tasks. */
export const taskService = {
  getCompanyEmployees,

  getTaskBoard: (filter: BoardFilter = {}): Promise<TaskBoardResponse> =>
    request('/employee/tasks/board', {
      query: { ...filter },
      notice: 'Failed to load task board',
    }),
};
