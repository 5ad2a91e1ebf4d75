import { DEFAULT_TOAST_OPTIONS, raiseToast, ToastCard } from '../../core/toast';

const DURATION = 3000;

/** Tells the employee that an action failed, in the server's words where it has any. */
export function showFailure(title: string, error: unknown, otherwise: string): void {
  const description = (error as Error).message || otherwise;
  raiseToast({
    ...DEFAULT_TOAST_OPTIONS,
    duration: DURATION,
    description: <ToastCard type="error" title={title} description={description} />,
  });
}
