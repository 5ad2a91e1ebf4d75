/** Reads what several of the checks look up. */
import { normalizeTypography } from '../../../core/text';
import { messageReader } from '../messages';
import type { Row } from '../phrases';
import { stripHtmlToText } from '../values';
import type { Lookups } from './lookups';

/** The latest of a task's chat, as they are read. */
export const taskChatMessages = async (task: unknown, look: Lookups): Promise<Row[]> => {
  const messages = await look.taskChat(task);
  const read = await messageReader();
  return messages.map((one) => {
    const { said, written } = read(one);
    return { ...one, message: said, written };
  });
};

export const normalizeForCompare = (text: unknown): string =>
  normalizeTypography(stripHtmlToText(text)).toLowerCase();
