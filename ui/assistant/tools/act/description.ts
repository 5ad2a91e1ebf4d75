import { fromLooseMarkdown } from '../../../tasks';
import type { ToolInput } from '../../core/types';

/** Fields of a task or project as they are sent. The card has shown the description as a text. */
export const asSent = <Fields extends ToolInput>(fields: Fields): Fields =>
  typeof fields.description === 'string'
    ? { ...fields, description: fromLooseMarkdown(fields.description) }
    : fields;

/**
 * A description is replaced as a whole. Where somebody has written in it since the card was made, their words would go: then
 * nothing is changed. `now` is the record as it is.
 */
export function keepOthers(
  { description, description_before = '' }: ToolInput,
  now: { description?: string } | undefined,
): void {
  const text = now?.description ?? '';
  if (!now || description === undefined || text === description_before || text === description) return;
  throw new Error(
    'Nothing was changed: somebody has edited the description since the user saw the card. Read it again and offer a text that keeps what they wrote.',
  );
}
