import { confirmDialog } from '../../core/controls';
import { orWriteOn } from '../../core/window/leaving';
import type { AssistantMessage } from '../core/types';

const QUESTION = {
  title: 'Answer again from here?',
  text: 'All that follows will be gone, with what you have written there.',
  action: 'Answer again',
  danger: true,
};

/** Answers can be had again. What the employee has written goes only once they agree. */
export async function mayForget(messages: readonly AssistantMessage[]): Promise<boolean> {
  return !messages.some(({ role }) => role === 'user') || orWriteOn(confirmDialog(QUESTION));
}
