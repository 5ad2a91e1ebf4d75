import { toast } from '../../core/toast';

/** Tells the employee why an action failed, in the server's words where it has any. */
export const notifyOnFailure = (
  action: Promise<void>,
  title: string,
  otherwise = 'Please try again.',
  duration?: number,
): Promise<void> =>
  action.catch((error: Error) => toast.error(title, error.message || otherwise, { duration }));
