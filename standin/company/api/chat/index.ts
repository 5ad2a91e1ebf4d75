/** The chat, a file for each subject. */
import type { EmployeeContext, Endpoints } from '../../server/endpoints';
import { contacts } from './contacts';
import { editing } from './editing';
import { reactions } from './reactions';
import { readMarks } from './read-marks';
import { reading } from './reading';
import { sending } from './sending';

export { writeMessage } from './sending';

export const chat: Endpoints<EmployeeContext> = {
  ...contacts,
  ...reading,
  ...sending,
  ...editing,
  ...readMarks,
  ...reactions,
};
