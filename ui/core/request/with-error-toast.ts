import { watchWorkspace } from '../data/workspace';
import { toast } from '../toast';
import { apiErrorText } from './api-error';

/**
 * Tells the employee why something was not done, which then fails for the caller as well. `tell` is the title of the notice,
 * or a function that shows the reason together with other things; `otherwise` stands for a server that gives none.
 */
export async function withErrorToast<Outcome>(
  tell: string | ((reason: string) => void),
  work: Promise<Outcome>,
  otherwise?: string,
  duration?: number,
): Promise<Outcome> {
  const hasWorkspaceChanged = watchWorkspace();
  try {
    return await work;
  } catch (error) {
    // Anyone who asked for it has left.
    if (!hasWorkspaceChanged()) {
      const reason = apiErrorText(error, otherwise);
      if (typeof tell !== 'string') tell(reason);
      else toast.error(tell, reason, ...(duration ? [{ duration }] : []));
    }
    throw error;
  }
}

/** Returns whether it was done. Where it was not, the employee has been told why. */
export const attempt = (...given: Parameters<typeof withErrorToast>): Promise<boolean> =>
  withErrorToast(...given).then(
    () => true,
    () => false,
  );
