/** Tasks, a file for each subject. */

import { known } from '../../records';
import type { EmployeeContext, Endpoints } from '../../server/endpoints';
import { colleaguesOf } from '../people';
import { labels } from './labels';
import { members } from './members';
import { reading } from './reading';
import { timers } from './timers';
import { trash } from './trash';
import { writing } from './writing';

/**
 * Lists the colleagues of the employee. The id and job title come from the employee record, while
 * name, email and picture come from the person behind it, so the `id` in the answer is the
 * employee's and not the person's.
 */
const people: Endpoints<EmployeeContext> = {
  'GET /company-employees': ({ records, me }) => ({
    success: true,
    data: colleaguesOf(records, me).map(({ id, person, designation }) => {
      const { name, email, picture } = known(records.people, person);
      return { id, name, email, profile_image: picture, job_title: designation };
    }),
  }),
};

/** The order counts: `/tasks/trash` is not the task of that name. */
export const tasks: Endpoints<EmployeeContext> = {
  ...people,
  ...labels,
  ...trash,
  ...members,
  ...reading,
  ...writing,
  ...timers,
};
