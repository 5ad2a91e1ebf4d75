import { isNetworkError } from './network-error';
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
 * because no answer came. Then the server is asked what it has before anything is sent again.
 */
export function creatingOnce<Fields, Made>({ create, find, change }: Creation<Fields, Made>) {
  let unanswered: { fields: Fields; made?: Made } | undefined;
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
      const hasNoAnswer = isNetworkError(error) || error instanceof RequestTimeout;
      unanswered = hasNoAnswer ? { fields } : undefined;
      throw error;
    }
  };
}
