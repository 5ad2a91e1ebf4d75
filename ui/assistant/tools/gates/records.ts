/** Reads what several of the checks look up. */
import { normalizeTypography } from '../../../core/text';
import { messageReader } from '../messages';
import { dataOf, type Row } from '../phrases';
import { apiPath } from '../request';
import { firstArray, firstNumber, firstText, stripHtmlToText } from '../values';
import type { Look } from './lookups';

/** The projects in which the employee can make tasks. */
export const FOR_NEW_TASKS = '/employee/get-projects?for=task_create';

export const projectsIn = (reply: Row): { id: number | undefined; name: string }[] =>
  firstArray<Row>(reply.data).map(({ project_id, id, project_name, name }) => ({
    id: firstNumber(project_id, id),
    name: firstText(project_name, name),
  }));

/** The latest of a task's chat, as they are read. */
export const taskChatMessages = async (task: unknown, look: Look): Promise<Row[]> => {
  const path = apiPath`/employee/tasks/${String(task)}/chat/messages?per_page=50&page=1`;
  const messages = firstArray<Row>(dataOf(await look(path)).messages);
  const read = await messageReader();
  return messages.map((one) => ({ ...one, message: read(one) }));
};

export const normalizeForCompare = (text: unknown): string =>
  normalizeTypography(stripHtmlToText(text)).toLowerCase();
