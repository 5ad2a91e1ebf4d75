/** The people of tasks and projects, as they are stored and as they are chosen. */
import type { PersonOption } from '../../core/people';
import type { TaskMember } from './records';

export const personOf = ({ employee_id, name = '', profile_image = '' }: TaskMember): PersonOption => ({
  id: Number(employee_id),
  name,
  image: profile_image,
});

export const memberOf = ({ id, name, image }: PersonOption): TaskMember => ({
  employee_id: id,
  name,
  profile_image: image,
});
