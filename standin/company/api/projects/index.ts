/** Projects, a file for each subject. */
import type { EmployeeContext, Endpoints } from '../../server/endpoints';
import { members } from './members';
import { reading } from './reading';
import { writing } from './writing';

export const projects: Endpoints<EmployeeContext> = { ...reading, ...writing, ...members };
