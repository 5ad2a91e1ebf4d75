import { assertOnline, plainRequest, reportApiError } from '../core/request';
import type { TaskBoardResponse } from './records';

interface BoardFilter {
  /** A column's key, for more of that column only. */
  status?: string;
  page?: number;
  per_page?: number;
}

/** The employee API's tasks. */
export const taskService = {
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
