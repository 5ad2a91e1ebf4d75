import { isNetworkError } from './network-error';
import { shouldRetryRequest } from './retry';

/**
 * What the server has of something that is about to be replaced. It fails where nobody can say for the moment: what was written
 * there meanwhile would be replaced unseen. A refusal is left to the request that replaces it.
 */
export const beforeReplacing = <Answer>(asked: Promise<Answer>): Promise<Answer | undefined> =>
  asked.catch((failure) => {
    if (isNetworkError(failure) || shouldRetryRequest(failure, 0)) throw failure;
    return undefined;
  });
