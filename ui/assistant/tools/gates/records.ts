/** Reads what several of the checks look up. */
import { normalizeTypography } from '../../../core/text';
import { messageReader } from '../messages';
import { dataOf, type Row } from '../phrases';
import { apiPath } from '../request';
import { firstArray, stripHtmlToText } from '../values';
import type { Lookups } from './lookups';

/** The latest of a task's chat, as they are read. */
export const taskChatMessages = async (task: unknown, look: Lookups): Promise<Row[]> => {
  const path = apiPath`/employee/tasks/${String(task)}/chat/messages?per_page=50&page=1`;
  const messages = firstArray<Row>(dataOf(await look.get(path)).messages);
  const read = await messageReader();
  return messages.map((one) => ({ ...one, message: read(one).said }));
};

export const normalizeForCompare = (text: unknown): string =>
  normalizeTypography(stripHtmlToText(text)).toLowerCase();
