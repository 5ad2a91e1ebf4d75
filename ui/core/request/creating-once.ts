import { isNetworkError } from './network-error';
import { UnexpectedForm } from './request';
import { RequestTimeout } from './send';

interface Creation<Fields, Made> {
  create(fields: Fields): Promise<Made>;
  /** What the server has made of these, if anything. */
  find(sent: Fields): Promise<Made | undefined>;
  /** Gives it what was changed since it was sent. */
  change(made: Made, fields: Fields, sent: Fields): Promise<Made>;
}

/**
 * For the time in which one new thing is written: creates it once, also where the employee changes something and tries again
 * because no answer came. Then the server is asked what it has before anything is sent again. `before` is what was sent by
 * a page that ended without an answer.
 */
export function creatingOnce<Fields, Made>(
  { create, find, change }: Creation<Fields, Made>,
  before?: Fields,
) {
  let unanswered: { fields: Fields; made?: Made } | undefined = before && { fields: before };
  return async (fields: Fields): Promise<Made> => {
    const sent = unanswered;
    if (sent) sent.made ??= await find(sent.fields);
    if (sent?.made) {
      const isSame = JSON.stringify(sent.fields) === JSON.stringify(fields);
      return isSame ? sent.made : change(sent.made, fields, sent.fields);
    }
    try {
      return await create(fields);
    } catch (error) {
      // It was accepted, and the answer does not say what came of it.
      const made = error instanceof UnexpectedForm && (await find(fields).catch(() => undefined));
      if (made) return made;
      const hasNoAnswer =
        [RequestTimeout, UnexpectedForm].some((kind) => error instanceof kind) || isNetworkError(error);
      unanswered = hasNoAnswer ? { fields } : undefined;
      throw error;
    }
  };
}
