import { toast } from '../../core/toast';

const DURATION = 3000;

/** Tells the employee that an action failed, in the server's words where it has any. */
export const showFailure = (title: string, error: unknown, otherwise: string): void =>
  toast.error(title, (error as Error).message || otherwise, { duration: DURATION });
